import { sum } from '../../basics/numbers';
import type { DonutSlice } from '../../core/reports/chart-series';

/** A square room with the ring in its middle. */
export const donutBox = { width: 120, height: 120 };
export const donutCenter = 60;
const outerRadius = 52;
const innerRadius = 34;
/** Between the ends of neighbours, at each of both, in radians. */
const gap = 0.02;

interface DrawnSlice {
  slice: DonutSlice;
  path: string;
}

/** The parts of a ring, clockwise from the top; slices without a value have none. */
export function drawRing(slices: readonly DonutSlice[]): DrawnSlice[] {
  const whole = sum(slices.map(({ value }) => value));
  const shown = slices.filter(({ value }) => value > 0);
  if (shown.length === 1) return [{ slice: shown[0], path: circle(outerRadius) + circle(innerRadius) }];
  let end = -Math.PI / 2;
  return shown.map((slice) => {
    const start = end;
    end += (2 * Math.PI * slice.value) / whole;
    // A sliver narrower than the gaps would be drawn backwards.
    const room = Math.min(gap, (end - start) / 4);
    return { slice, path: part(start + room, end - room) };
  });
}

function part(from: number, to: number): string {
  const large = to - from > Math.PI ? 1 : 0;
  const outer = `M${spot(from, outerRadius)}A${outerRadius},${outerRadius} 0 ${large} 1 ${spot(to, outerRadius)}`;
  return `${outer}L${spot(to, innerRadius)}A${innerRadius},${innerRadius} 0 ${large} 0 ${spot(from, innerRadius)}Z`;
}

function spot(angle: number, radius: number): string {
  return `${(donutCenter + radius * Math.cos(angle)).toFixed(2)},${(donutCenter + radius * Math.sin(angle)).toFixed(2)}`;
}

function circle(radius: number): string {
  const half = (x: number) => `A${radius},${radius} 0 1 1 ${x},${donutCenter}`;
  return `M${donutCenter - radius},${donutCenter}${half(donutCenter + radius)}${half(donutCenter - radius)}Z`;
}

/** The size of letters with which a number stands clear of the ring around it. */
export function sizeInRing(text: string): number {
  return Math.min(17, 90 / text.length);
}

/** What a slice is of all, in whole per cent. */
export function sliceShare({ value }: DonutSlice, slices: readonly DonutSlice[]): string {
  return `${Math.round((100 * value) / sum(slices.map((slice) => slice.value)))}%`;
}
