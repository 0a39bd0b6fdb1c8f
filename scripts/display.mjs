// A virtual display with a window manager, so that windows can be tested without disturbing anybody.
import { spawn, spawnSync } from "node:child_process";

export async function startDisplay() {
  // Without -noreset, it throws everybody out when its first client leaves, the window manager that is just coming in, too.
  const server = spawn("Xvfb", ["-displayfd", "3", "-screen", "0", "1600x1000x24", "-nolisten", "tcp", "-noreset"], { stdio: ["ignore", "ignore", "ignore", "pipe"] });
  const number = await new Promise((resolve, reject) => {
    server.once("error", reject);
    server.once("exit", () => reject(new Error("The virtual display did not start.")));
    server.stdio[3].once("data", (data) => resolve(String(data).trim()));
  });
  const display = `:${number}`;
  const env = { ...process.env, DISPLAY: display };
  const manager = spawn("openbox", [], { env, stdio: "ignore" });
  // The pointer starts in the middle, where it would hover over what opens beneath it.
  spawnSync("xdotool", ["mousemove", "1599", "999"], { env });
  return {
    display,
    stop() {
      manager.kill();
      server.kill();
    },
  };
}
