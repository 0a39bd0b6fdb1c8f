/** Media types by extension, as the lists offer them and the open dialogs take them; each other request takes something else. */
export const PICTURE_EXT: Record<string, string> = {
  png: "image/png",
  jpg: "image/jpeg",
  jpeg: "image/jpeg",
  webp: "image/webp",
  svg: "image/svg+xml",
};

export const CLIP_EXT: Record<string, string> = {
  mp4: "video/mp4",
  webm: "video/webm",
  mov: "video/quicktime",
  m4v: "video/mp4",
  gif: "image/gif",
};

export const AUDIO_MIME_BY_EXT: Record<string, string> = {
  mp3: "audio/mpeg",
  m4a: "audio/mp4",
  aac: "audio/aac",
  wav: "audio/wav",
  ogg: "audio/ogg",
};

/** What a stored file is called when a person saves it, and the name of its kind. */
const SAVE_WORDS: Record<string, [word: string, label: string]> = {
  mp4: ["clip", "MP4 video"],
  webm: ["clip", "WebM video"],
  mov: ["clip", "QuickTime video"],
  m4v: ["clip", "MP4 video"],
  gif: ["GIF", "GIF image"],
  mp3: ["track", "MP3 audio"],
  wav: ["track", "WAV audio"],
  m4a: ["track", "AAC audio"],
  ogg: ["track", "Ogg audio"],
  aac: ["track", "AAC audio"],
  flac: ["track", "FLAC audio"],
};

export const saveWords = (ext: string): [word: string, label: string] => SAVE_WORDS[ext] ?? ["picture", `${ext.toUpperCase()} image`];
