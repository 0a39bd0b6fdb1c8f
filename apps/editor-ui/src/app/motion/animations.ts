/** What the editor offers of the engine's animations: the name that designs store, and the one that people read. */
export interface Offer {
  id: string;
  name: string;
}

const offers = (names: Record<string, string>): readonly Offer[] => Object.entries(names).map(([id, name]) => ({ id, name }));

/** They move the letters of a text. */
export const TEXT_ANIMATIONS = offers({
  fly: "Fly", cycle: "Cycle", typewriter: "Typewriter", ascend: "Ascend", bounce: "Bounce", burst: "Burst", shift: "Shift", skate: "Skate",
});

export const ELEMENT_ANIMATIONS = offers({
  breathe: "Breathe", fade: "Fade", pan: "Pan", rise: "Rise", tumble: "Tumble", drift: "Drift",
  stomp: "Stomp", tectonic: "Tectonic", baseline: "Baseline", pop: "Pop", neon: "Neon", scrapbook: "Scrapbook",
});

export const PAGE_EFFECTS = offers({ effect1: "Effect 1", effect2: "Effect 2", effect3: "Effect 3", effect4: "Effect 4" });

export const EASINGS = offers({
  none: "Linear",
  "power1.out": "Gentle, slowing down",
  "power2.out": "Slowing down",
  "power3.out": "Strongly slowing down",
  "power1.in": "Gentle, speeding up",
  "power2.in": "Speeding up",
  "power2.inOut": "Smooth in and out",
  "back.out": "Overshoot",
  "bounce.out": "Bounce",
  "elastic.out": "Elastic",
});

/** Designs from elsewhere may hold others, which go by the name that is stored. */
export const nameOf = (offered: readonly Offer[], id: string): string => offered.find((offer) => offer.id === id)?.name ?? id;
