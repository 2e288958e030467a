import type { ChartMarker } from '../../core/reports/chart-series';
import { inkOf } from './chart-figure';
import { type AxisLabel, type ChartBox, type ChartScale, gridValues, markerName, xOf, yOf } from './scale';

interface ValueGridProps {
  scale: Pick<ChartScale, 'box' | 'min' | 'max' | 'lines'>;
  format: (value: number) => string;
  /** Into how many the lines divide the plot. */
  parts?: number;
}

export function ValueGrid({ scale, format, parts }: ValueGridProps) {
  const { left, right } = scale.box;
  const { max, lines = gridValues(max, parts) } = scale;
  return lines.map((value) => {
    const y = yOf(scale, value);
    return (
      <g key={value} className="chart-grid">
        <line x1={left} x2={right} y1={y} y2={y} />
        <text x={left - 6} y={y + 4} textAnchor="end">
          {withoutEndingZeros(format(value))}
        </text>
      </g>
    );
  });
}

/** "200.00M" as "200M", "1.50k" as "1.5k": beside the plot there is little room. */
function withoutEndingZeros(text: string): string {
  return text.replace(/(\.\d*?)0+(?!\d)/, (_, decimals) => (decimals === '.' ? '' : decimals));
}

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
