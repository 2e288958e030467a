/** The share reached by a quantity that starts slowly, grows fastest at `middle` and flattens out towards 1. */
export function logistic(at: number, middle: number, steepness: number): number {
  return 1 / (1 + Math.exp(-steepness * (at - middle)));
}

/** What a curve gives at 0, at 1 and at equal steps between them. */
export function sampled<T>(steps: number, curve: (at: number) => T): T[] {
  return Array.from({ length: steps + 1 }, (_, step) => curve(step / steps));
}
