import type { App } from "../app";

/** People take their time: by the time they answer, the library's disk may have been pulled out and put back. */
export async function answerTo<Answer>(app: App, question: Promise<Answer>): Promise<Answer> {
  const answer = await question;
  app.vault.followDisk();
  return answer;
}
