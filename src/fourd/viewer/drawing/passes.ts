/** In the order in which they are drawn. */
export const passes = ['solid', 'caps', 'ghost', 'veiled', 'edges'] as const;

/**
 * One sweep over the elements. What is see-through is `veiled` above half opacity, where it still hides what is drawn
 * after it and casts a shadow, and a `ghost` below. `caps` are the insides of solids that a cut has laid open.
 */
export type Pass = (typeof passes)[number];

// A little off the round figures, so that the graphics card, which computes less exactly, comes to the same answer.
const seen = 0.0005;
const half = 0.5005;
const full = 0.9995;

/** The opacities that each pass draws. */
export const opacityRanges: Record<Pass, [above: number, upTo: number]> = {
  solid: [full, 2],
  caps: [half, 2],
  ghost: [seen, half],
  veiled: [half, full],
  edges: [seen, 2],
};

export const passBit: Record<Pass, number> = { solid: 1, caps: 2, ghost: 4, veiled: 8, edges: 16 };

/** The passes in which something takes part, as bits. */
export function passesOf(opacity: number, isLaidOpen: boolean): number {
  if (opacity <= seen) return 0;
  if (opacity <= half) return passBit.ghost | passBit.edges;
  return (opacity > full ? passBit.solid : passBit.veiled) | passBit.edges | (isLaidOpen ? passBit.caps : 0);
}

/** The layer of the scene on which lies what casts a shadow. */
export const castingLayer = 1;
