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

/** A stick or a network folder went meanwhile, and may be back already. */
const WAS_AWAY = "Once the disk is back, try again.";

export function inWords(error: unknown): Error {
  const code = (error as NodeJS.ErrnoException | null)?.code ?? "";
  const sentence = SENTENCES[code] ?? (code.startsWith("SQLITE_IOERR") ? WAS_AWAY : null);
  if (sentence) return new Error(sentence, { cause: error });
  return error instanceof Error ? error : new Error(String(error));
}
