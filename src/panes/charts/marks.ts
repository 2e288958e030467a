/** Shapes around a point, by which lines are told apart without colours. */
const shapes = [
  'm-3,0a3,3 0 1 0 6,0a3,3 0 1 0 -6,0z',
  'm-2.7,-2.7h5.4v5.4h-5.4z',
  'm0,-3.6l3.4,6.2h-6.8z',
  'm0,-3.9l3.9,3.9l-3.9,3.9l-3.9,-3.9z',
  'm0,3.6l3.4,-6.2h-6.8z',
  'm-3.2,-3.2h6.4l-6.4,6.4h6.4z',
  'm-3.2,-3.2v6.4l6.4,-6.4v6.4z',
  'm-1.2,-3.6h2.4v2.4h2.4v2.4h-2.4v2.4h-2.4v-2.4h-2.4v-2.4h2.4z',
] as const;

/** The path of the mark that belongs to the series at a place of the list. */
export function markAt(place: number, x: number, y: number): string {
  return `M${x.toFixed(1)},${y.toFixed(1)}${shapes[place % shapes.length]}`;
}
