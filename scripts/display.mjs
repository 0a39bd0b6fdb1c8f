// A virtual display with a window manager, so that windows can be tested without disturbing anybody.
import { spawn } from "node:child_process";

export async function startDisplay() {
  const server = spawn("Xvfb", ["-displayfd", "3", "-screen", "0", "1600x1000x24", "-nolisten", "tcp"], { stdio: ["ignore", "ignore", "ignore", "pipe"] });
  const number = await new Promise((resolve, reject) => {
    server.once("error", reject);
    server.once("exit", () => reject(new Error("The virtual display did not start.")));
    server.stdio[3].once("data", (data) => resolve(String(data).trim()));
  });
  const display = `:${number}`;
  const manager = spawn("openbox", [], { env: { ...process.env, DISPLAY: display }, stdio: "ignore" });
  return {
    display,
    stop() {
      manager.kill();
      server.kill();
    },
  };
}
