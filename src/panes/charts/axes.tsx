import type { ChartMarker } from '../../core/reports/chart-series';
import { inkOf } from './chart-figure';
import { type AxisLabel, type ChartBox, type ChartScale, markerName, xOf, yOf } from './scale';

interface ValueGridProps {
  scale: Pick<ChartScale, 'box' | 'max'>;
  format: (value: number) => string;
}

export function ValueGrid({ scale, format }: ValueGridProps) {
  const { left, right } = scale.box;
  return fifths.map((share) => {
    const y = yOf(scale, share * scale.max);
    return (
      <g key={share} className="chart-grid">
        <line x1={left} x2={right} y1={y} y2={y} />
        <text x={left - 6} y={y + 4} textAnchor="end">
          {withoutEndingZeros(format(share * scale.max))}
        </text>
      </g>
    );
  });
}

/** "200.00M" as "200M", "1.50k" as "1.5k": beside the plot there is little room. */
function withoutEndingZeros(text: string): string {
  return text.replace(/(\.\d*?)0+(?!\d)/, (_, decimals) => (decimals === '.' ? '' : decimals));
}

/** Of a nice number they are round; quarters would be named by rounded values that seem to lie unevenly. */
const fifths = [0, 0.2, 0.4, 0.6, 0.8, 1];

export function TimeAxis({ labels, box }: { labels: readonly AxisLabel[]; box: ChartBox }) {
  return labels.map(({ x, text }) => (
    <text key={x} x={x} y={box.height - 8} textAnchor="middle">
      {text}
    </text>
  ));
}

/** A line at a time, unless it lies beside the plot. Its label changes sides rather than leave the plot. */
export function MarkerLine({ marker, scale }: { marker: ChartMarker; scale: ChartScale }) {
  const { t, label, color } = marker;
  if (t < scale.from || t > scale.to) return null;
  const { top, bottom } = scale.box;
  const line = xOf(scale, t);
  const { x, y, isAtEnd } = markerName(marker, scale);
  return (
    <g className="chart-marker" style={inkOf(color)}>
      <line x1={line} x2={line} y1={top} y2={bottom} />
      <text className="chart-label" x={x} y={y} textAnchor={isAtEnd ? 'end' : 'start'}>
        {label}
      </text>
    </g>
  );
}
