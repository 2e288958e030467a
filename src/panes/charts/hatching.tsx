import { chartPalette } from '../../core/reports/chart-colors';
import { shownColor } from './chart-figure';

const rising = 'M-1,1L1,-1M0,6L6,0M5,7L7,5';
const falling = 'M-1,5L1,7M0,0L6,6M5,-1L7,1';

/** A drawing over each colour of the palette, by which bars are told apart without colours. The first is plain. */
const strokes = [
  '',
  rising,
  'M0,3h6',
  falling,
  'M1,1.5h1.5M4,4.5h1.5',
  rising + falling,
  'M0,1.5h6M0,4.5h6',
  'M0,4.5L3,1.5L6,4.5',
];

interface HatchingsProps {
  chart: string;
  /** Absent: the palette. */
  colors?: readonly string[];
}

/** The hatchings of one chart, under names that begin with its own. */
export function Hatchings({ chart, colors = chartPalette }: HatchingsProps) {
  return (
    <defs>
      {strokes.slice(0, colors.length).map((path, place) => (
        <pattern key={path} id={`${chart}-${place}`} width={6} height={6} patternUnits="userSpaceOnUse">
          <rect width={6} height={6} style={{ fill: shownColor(colors[place]) }} />
          <path className="chart-hatching" d={path} />
        </pattern>
      ))}
    </defs>
  );
}

/** What fills the bars of a colour: its hatching, or the mere colour when it has none. */
export function fillOf(chart: string, color: string, colors: readonly string[] = chartPalette): string {
  const place = colors.indexOf(color);
  return place < 0 || place >= strokes.length ? shownColor(color) : `url(#${chart}-${place})`;
}
