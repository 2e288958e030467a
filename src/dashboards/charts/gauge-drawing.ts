import { clamp } from '../../basics/numbers';
import type { BandTone, ToneLimits } from '../../core/reports/tones';
import { textWidth } from '../../panes/charts/scale';

/** The room of a dial, with some at its sides for the label of a marker. */
export const gaugeBox = { width: 236, height: 126 };
const center = { x: gaugeBox.width / 2, y: 104 };
export const dialRadius = 80;
const bandRadius = 91;

/** What a dial reaches from and to. */
interface DialRange {
  min: number;
  max: number;
}

/** How far along the dial a value lies, from 0 at the left to 1 at the right. */
export function dialShare(value: number, { min, max }: DialRange): number {
  return clamp((value - min) / Math.max(1e-9, max - min), 0, 1);
}

/** The place of a share of the dial at a distance from its centre. */
export function dialSpot(share: number, radius: number): { x: number; y: number } {
  return { x: center.x - radius * Math.cos(Math.PI * share), y: center.y - radius * Math.sin(Math.PI * share) };
}

/** Where the text below an end of the dial has its middle: a long one stays within the room. */
export function endSpot(share: 0 | 1, text: string): { x: number; y: number } {
  const { x, y } = dialSpot(share, dialRadius);
  const half = textWidth(text) / 2;
  return { x: clamp(x, half, gaugeBox.width - half), y: y + 16 };
}

export function dialArc(from: number, to: number, radius: number): string {
  return `M${spotText(from, radius)}A${radius},${radius} 0 0 1 ${spotText(to, radius)}`;
}

/** A line along a share of the dial, between two distances from its centre. */
export function dialLine(share: number, inner: number, outer: number): string {
  return `M${spotText(share, inner)}L${spotText(share, outer)}`;
}

function spotText(share: number, radius: number): string {
  const { x, y } = dialSpot(share, radius);
  return `${x.toFixed(2)},${y.toFixed(2)}`;
}

interface DialBand {
  tone: BandTone;
  from: number;
  to: number;
  path: string;
}

/** The bands around a dial that tell where its value is good; none unless both limits are given. */
export function dialBands(range: DialRange, { good, bad }: ToneLimits): DialBand[] {
  if (good === undefined || bad === undefined) return [];
  const low = dialShare(Math.min(good, bad), range);
  const high = dialShare(Math.max(good, bad), range);
  const [first, last]: BandTone[] = good >= bad ? ['critical', 'good'] : ['good', 'critical'];
  const bands = [
    { tone: first, from: 0, to: low },
    { tone: 'warning' as const, from: low, to: high },
    { tone: last, from: high, to: 1 },
  ];
  return bands
    .filter(({ from, to }) => to > from)
    .map((band) => ({ ...band, path: dialArc(band.from, band.to, bandRadius) }));
}
