/** What the system reports by a code, said so that a person knows what to do. */
const SENTENCES: Record<string, string> = {
  ENOSPC: "The disk is full. Free some space, then try again.",
  SQLITE_FULL: "The disk is full. Free some space, then try again.",
  // A library that is being opened needs some room, too.
  SQLITE_IOERR_SHMSIZE: "The disk is full. Free some space, then try again.",
  EISDIR: "This is a folder. Choose the files in it instead.",
  EACCES: "That file or folder is protected against changes.",
  EPERM: "That file or folder is protected against changes.",
  EROFS: "That folder can only be read.",
};

export function inWords(error: unknown): Error {
  const sentence = SENTENCES[(error as NodeJS.ErrnoException | null)?.code ?? ""];
  if (sentence) return new Error(sentence, { cause: error });
  return error instanceof Error ? error : new Error(String(error));
}
