/** Asks until the condition holds; answers whether it did within a minute: a busy machine takes long. */
export async function inTime(condition: () => boolean): Promise<boolean> {
  for (const end = Date.now() + 60_000; Date.now() < end; ) {
    if (condition()) return true;
    await new Promise((done) => setTimeout(done, 100));
  }
  return condition();
}
