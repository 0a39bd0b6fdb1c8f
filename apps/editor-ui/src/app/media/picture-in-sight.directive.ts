import { DestroyRef, Directive, ElementRef, inject, input } from "@angular/core";
import { watchSight } from "./near-sight";

/** Photos come whole: of all those that fly past, only a few are read. */
const AT_ONCE = 6;

const near = new Map<HTMLImageElement, string>();
const loading = new Set<HTMLImageElement>();

/** Holds a stored picture only while it is in sight or near: lists show whole photos, and hundreds of them take gigabytes. */
@Directive({
  selector: "img[wenuInSight]",
  // Else scrolling waits for each photo.
  host: { decoding: "async" },
})
export class PictureInSight {
  readonly url = input.required<string>({ alias: "wenuInSight" });

  constructor() {
    const { nativeElement } = inject<ElementRef<HTMLImageElement>>(ElementRef);
    const stop = watchSight(nativeElement, (isNear) => {
      if (!isNear) return letGo(nativeElement);
      near.set(nativeElement, this.url());
      loadNext();
    });
    inject(DestroyRef).onDestroy(() => {
      stop();
      letGo(nativeElement);
    });
  }
}

function loadNext(): void {
  for (const [image, url] of near) {
    if (loading.size === AT_ONCE) return;
    if (image.hasAttribute("src")) continue;
    loading.add(image);
    image.onload = image.onerror = () => {
      loading.delete(image);
      if (!near.has(image)) letGo(image);
      loadNext();
    };
    image.src = url;
  }
}

/** One that is on its way may come: its file is being read in any case. */
function letGo(image: HTMLImageElement): void {
  near.delete(image);
  if (!loading.has(image)) image.removeAttribute("src");
}
