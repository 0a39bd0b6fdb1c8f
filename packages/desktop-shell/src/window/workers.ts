import type { Connection, Session } from "../browser/connection";

/** Runs a script in every worker of a page, and in their workers, before their own. */
export async function prepareWorkers(connection: Connection, parent: Session, script: string): Promise<void> {
  parent.on("Target.attachedToTarget", ({ sessionId, targetInfo }) => {
    const session = connection.session(sessionId);
    // Frames bring their own scripts, as parts of the page.
    const prepared = targetInfo.type === "worker" ? [prepareWorkers(connection, session, script), session.send("Runtime.evaluate", { expression: script })] : [];
    Promise.all([...prepared, session.send("Runtime.runIfWaitingForDebugger")]).catch(() => {
      // The worker has ended already.
    });
  });
  await parent.send("Target.setAutoAttach", { autoAttach: true, waitForDebuggerOnStart: true, flatten: true });
}
