const TIME_LIMIT_MS = 10_000;

export interface VideoRequest {
  id?: string;
  /** With the start time as its fragment: one clip at two start times is two elements. */
  url: string;
  width?: number;
  height?: number;
  currentTime?: number;
}

/** Clips that have loaded, or are about to. */
const clips = new Map<string, Promise<HTMLVideoElement>>();

export const isFireFox = (): boolean => navigator.userAgent.toLowerCase().includes("firefox");

/** A paused video element that stands at its start time. A clip that doesn't load answers an empty element. */
export async function loadVideo(video: VideoRequest): Promise<HTMLVideoElement> {
  const { url, currentTime = 0 } = video;
  const known = clips.get(url);
  if (!known) return load(video);
  const element = await known;
  element.pause();
  element.currentTime = currentTime;
  return element;
}

async function load(video: VideoRequest): Promise<HTMLVideoElement> {
  const element = makeElement(video);
  const loading = reachStart(element, video.currentTime ?? 0).then(() => element);
  clips.set(video.url, loading.catch(() => element));
  try {
    await loading;
  } catch {
    clips.delete(video.url);
    console.warn("video did not load, drawing without it:", video.url);
  }
  element.pause();
  return element;
}

function makeElement({ id, url, width, height }: VideoRequest): HTMLVideoElement {
  const element = document.createElement("video");
  if (id) element.id = id;
  if (width) element.width = width;
  if (height) element.height = height;
  element.muted = true;
  element.autoplay = !isFireFox();
  element.controls = false;
  element.loop = true;
  element.setAttribute("playsinline", "playsinline");
  element.setAttribute("webkit-playsinline", "webkit-playsinline");
  element.preload = "metadata";
  element.crossOrigin = "anonymous";
  const source = document.createElement("source");
  source.src = url;
  source.type = "video/mp4";
  element.append(source);
  return element;
}

function reachStart(element: HTMLVideoElement, currentTime: number): Promise<void> {
  return new Promise((resolve, reject) => {
    const timer = setTimeout(reject, TIME_LIMIT_MS);
    const fail = () => {
      clearTimeout(timer);
      reject();
    };
    const succeed = () => {
      clearTimeout(timer);
      resolve();
    };
    element.addEventListener("error", fail, { once: true });
    element.firstElementChild?.addEventListener("error", fail, { once: true });
    element.addEventListener(
      "loadeddata",
      () => {
        // The first frame takes a moment to be there to draw.
        if (element.currentTime >= currentTime) return setTimeout(succeed, 100);
        element.addEventListener("seeked", succeed, { once: true });
        element.currentTime = currentTime;
      },
      { once: true },
    );
  });
}
