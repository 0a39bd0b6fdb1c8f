export interface UpdateState {
  /** "available": a newer version exists that this build can't install itself; "ready": installs on restart or quit. */
  status: "idle" | "available" | "downloading" | "ready";
  current: string;
  version?: string;
  canInstall?: boolean;
  downloadUrl?: string;
  /** Whole percent. */
  progress?: number;
  /** Why the last check failed; absent after one that worked. */
  error?: string;
}
