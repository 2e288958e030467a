import { chartPalette } from '../../core/reports/charts';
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

/** The hatchings of one chart, under names that begin with its own. */
export function Hatchings({ chart }: { chart: string }) {
  return (
    <defs>
      {strokes.map((path, place) => (
        <pattern key={path} id={`${chart}-${place}`} width={6} height={6} patternUnits="userSpaceOnUse">
          <rect width={6} height={6} style={{ fill: shownColor(chartPalette[place]) }} />
          <path className="chart-hatching" d={path} />
        </pattern>
      ))}
    </defs>
  );
}

/** What fills the bars of a colour: its hatching, or the mere colour when it is none of the palette. */
export function fillOf(chart: string, color: string): string {
  const place = chartPalette.indexOf(color);
  return place < 0 ? shownColor(color) : `url(#${chart}-${place})`;
}
