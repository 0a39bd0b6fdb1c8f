const TIME_LIMIT_MS = 10_000;
const MOMENT_MS = 100;
const LONG_MOMENT_MS = 2_000;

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
/** When one of them last came a step further: on a busy computer, each waits for the others. */
let lastStep = 0;
const noteStep = () => void (lastStep = performance.now());

const agentHas = (name: string) => navigator.userAgent.toLowerCase().includes(name);

export const isFireFox = (): boolean => agentHas("firefox");

export const isSafari = (): boolean => agentHas("safari") && !agentHas("chrome");

/** A paused video element that stands at its start time. A clip that doesn't load answers an empty element. */
export async function loadVideo(video: VideoRequest): Promise<HTMLVideoElement> {
  const { url, currentTime = 0 } = video;
  const known = clips.get(url);
  if (!known) {
    const opening = openVideo(video, () => clips.delete(url));
    clips.set(url, opening);
    return opening;
  }
  const element = await known;
  element.pause();
  // A preview may have played it on: until the seek ends it has no picture to draw.
  if (element.readyState > 0 && element.currentTime !== currentTime) await seek(element, currentTime);
  return element;
}

/** Ends in any case: the clip's file may have gone since it was loaded. */
async function seek(element: HTMLVideoElement, time: number): Promise<void> {
  await new Promise<void>((resolve) => {
    element.addEventListener("seeked", () => resolve(), { once: true });
    setTimeout(resolve, TIME_LIMIT_MS);
    element.currentTime = time;
  });
  await pictureAt(element, time);
}

/** The browser says that it has found a place in a clip, or loaded it, before it has the picture to draw: a busy one long before. */
async function pictureAt(element: HTMLVideoElement, time: number): Promise<void> {
  // It has sound only.
  if (!element.videoWidth) return;
  const start = performance.now();
  const isLate = (limit: number) => performance.now() - start > limit;
  for (;;) {
    const shown = shows(element, time);
    // Also once it is there: a canvas gets it a moment later.
    await new Promise((resolve) => setTimeout(resolve, 5));
    if (shown || isLate(shown === null ? LONG_MOMENT_MS : MOMENT_MS)) return;
  }
}

/** Null while it shows nothing at all. */
function shows(element: HTMLVideoElement, time: number): boolean | null {
  try {
    const picture = new VideoFrame(element);
    const { timestamp, duration } = picture;
    picture.close();
    const microseconds = Math.round(time * 1e6);
    return timestamp <= microseconds && microseconds < timestamp + (duration ?? 0);
  } catch {
    return null;
  }
}

/** An element that nobody else is given; else as `loadVideo`. */
export async function openVideo(video: VideoRequest, whenLost = () => {}): Promise<HTMLVideoElement> {
  const element = makeElement(video);
  try {
    await reachStart(element, video.currentTime ?? 0);
  } catch {
    whenLost();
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
    noteStep();
    const timer = setInterval(() => performance.now() - lastStep > TIME_LIMIT_MS && fail(), MOMENT_MS);
    const fail = () => {
      clearInterval(timer);
      reject();
    };
    const succeed = () => {
      clearInterval(timer);
      resolve();
    };
    for (const step of ["loadedmetadata", "loadeddata"]) element.addEventListener(step, noteStep, { once: true });
    element.addEventListener("error", fail, { once: true });
    element.firstElementChild?.addEventListener("error", fail, { once: true });
    element.addEventListener(
      "loadeddata",
      () => {
        // Where it may play by itself, it has begun to.
        element.pause();
        const isThere = element.currentTime === currentTime;
        void (isThere ? pictureAt(element, currentTime) : seek(element, currentTime)).then(succeed);
      },
      { once: true },
    );
  });
}
