/** The share reached by a quantity that starts slowly, grows fastest at `middle` and flattens out towards 1. */
export function logistic(at: number, middle: number, steepness: number): number {
  return 1 / (1 + Math.exp(-steepness * (at - middle)));
}

/** What a curve gives at 0, at 1 and at equal steps between them. */
export function sampled<T>(steps: number, curve: (at: number) => T): T[] {
  return Array.from({ length: steps + 1 }, (_, step) => curve(step / steps));
}

/** The height at a place of a curve that runs straight from point to point, and level before and after them. */
export function along(points: [x: number, y: number][], at: number): number {
  const next = points.findIndex(([x]) => x > at);
  if (next === 0) return points[0][1];
  if (next < 0) return points[points.length - 1][1];
  const [x1, y1] = points[next - 1];
  const [x2, y2] = points[next];
  return y1 + ((at - x1) * (y2 - y1)) / (x2 - x1);
}
