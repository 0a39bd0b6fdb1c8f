/** Loads a file far enough to know its size or length; fails with a sentence for the person. */
export async function loadPicture(url: string, name: string): Promise<HTMLImageElement> {
  return loaded(new Image(), "load", url, `could not load ${name}`);
}

export async function loadClip(url: string, name: string): Promise<HTMLVideoElement> {
  const video = document.createElement("video");
  video.muted = true;
  video.preload = "metadata";
  const failure = `could not read ${name}`;
  await loaded(video, "loadedmetadata", url, failure);
  // Of a clip whose pictures can't be decoded, the sound still loads.
  if (!video.videoWidth) throw new Error(failure);
  return video;
}

export async function loadTrack(url: string, name: string): Promise<HTMLAudioElement> {
  const audio = new Audio();
  audio.preload = "metadata";
  return loaded(audio, "loadedmetadata", url, `could not read ${name}`);
}

function loaded<T extends HTMLImageElement | HTMLMediaElement>(element: T, event: string, url: string, failure: string): Promise<T> {
  return new Promise((resolve, reject) => {
    element.addEventListener(event, () => resolve(element), { once: true });
    element.addEventListener("error", () => reject(new Error(failure)), { once: true });
    element.src = url;
  });
}
