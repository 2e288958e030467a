import { type ReactNode, useId, useMemo, useState } from 'react';
import type { ColoredSeries } from '../../core/reports/chart-series';
import type { DrawnBars } from './bar-drawing';
import { ChartFigure, Legend } from './chart-figure';
import type { ChartPlace } from './chart-place';
import { fillOf, Hatchings } from './hatching';
import type { ChartBox } from './scale';

interface BarFigureProps {
  title?: string | undefined;
  inWords: string;
  box: ChartBox;
  place?: ChartPlace['place'];
  series: readonly ColoredSeries[];
  hasLegend: boolean;
  /** How many places there are that bars can stand at. */
  count: number;
  /** Draws all bars, or those at one place. It is to stay the same function while the chart stays the same. */
  draw: (place?: number) => DrawnBars[];
  /** The place of the bars at a distance from the left edge. */
  placeAt: (x: number) => number | null;
  readOut: (place: number) => ReactNode;
  axes: ReactNode;
  /** What lies over the bars. */
  children?: ReactNode;
}

/** A chart of bars. Under the pointer, those at one place stand out and are read out. */
export function BarFigure(props: BarFigureProps) {
  const { series, hasLegend, count, draw, placeAt, readOut, axes, children, ...figure } = props;
  const chart = useId();
  const [place, setPlace] = useState<number | null>(null);
  const all = useMemo(() => <Bars chart={chart} drawn={draw()} />, [chart, draw]);
  // An edit may have taken the bars under the pointer away.
  const hovered = place !== null && place < count ? place : null;
  return (
    <ChartFigure
      {...figure}
      legend={hasLegend && <Legend series={series} sample={({ color }) => <BarSample fill={fillOf(chart, color)} />} />}
      onHover={(x) => setPlace(x === null ? null : placeAt(x))}
      readOut={hovered !== null && readOut(hovered)}
    >
      <Hatchings chart={chart} />
      {axes}
      <g opacity={hovered === null ? undefined : 0.55}>{all}</g>
      {hovered !== null && <Bars chart={chart} drawn={draw(hovered)} />}
      {children}
    </ChartFigure>
  );
}

function Bars({ chart, drawn }: { chart: string; drawn: readonly DrawnBars[] }) {
  return drawn.map(
    ({ series: { id, color }, path }) => path && <path key={id} d={path} style={{ fill: fillOf(chart, color) }} />,
  );
}

export function BarSample({ fill }: { fill: string }) {
  return (
    <svg width={12} height={12} aria-hidden>
      <rect width={12} height={12} rx={2} style={{ fill }} />
    </svg>
  );
}
