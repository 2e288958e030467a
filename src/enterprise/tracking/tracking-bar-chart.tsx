/*
 * Draws one chosen metric as a horizontal bar per project, beside its written value. The bands are
 * flattened to lines without headings, one value scale is computed over all of these lines, and
 * the same scale goes to each bar, so lengths compare across groups. With grouping on, an extra
 * first column names the band instead of a heading line.
 */
import { useMemo } from 'react';
import { type TrackingMetricKey, trackingMetric, trackingRules } from '../../core/company/tracking/tracking-metrics';
import { useFittedColumns } from '../../panes/fitted-columns';
import { PrintableGrid } from '../../panes/printing/printed-grid';
import type { GridColumn } from '../../ui/controls/grid';
import {
  type BandsProps,
  identityColumns,
  lineKey,
  projectColumn,
  projectLines,
  type TrackingLine,
} from './tracking-lines';
import { formatTrackingValue } from './tracking-values';
import { barOf, barWidth, type ValueScale, valueScale } from './value-scale';

interface TrackingBarChartProps extends BandsProps {
  metric: TrackingMetricKey;
}

/** One figure of all projects, as bars on one scale. */
export function TrackingBarChart({ bands, isGrouped, metric }: TrackingBarChartProps) {
  const lines = useMemo(() => projectLines(bands), [bands]);
  const { key, label, format } = trackingMetric(metric);
  // The assertion holds because projectLines gives each line a project. Nulls may go in:
  // valueScale counts them as 0, which is on the scale anyway.
  const scale = valueScale(lines.map(({ project }) => project![key]));
  // The hook is called whether or not there is a group column, which keeps the order of hooks the
  // same between renders.
  const columns = [
    ...(isGrouped ? [groupColumn] : []),
    ...useFittedColumns(identityColumns, lines, lines),
    { ...projectColumn(label, 190, (project) => formatTrackingValue(project[key], format)), align: 'right' as const },
    {
      head: '',
      cell: ({ project }: TrackingLine) =>
        project && (
          <ValueBar
            scale={scale}
            value={project[key]}
            label={`${project.code} ${formatTrackingValue(project[key], format)}`}
          />
        ),
    },
  ];
  return (
    <PrintableGrid
      isOfCompany
      label="Project Bar Chart"
      columns={columns}
      rows={lines}
      keyOf={lineKey}
      isLong
      staying={isGrouped ? 3 : 2}
      legend={trackingRules(metric)}
    />
  );
}

const groupColumn: GridColumn<TrackingLine> = {
  head: 'Group',
  width: 150,
  // Compares by identity, so the label stands only on the first line of its band.
  cell: ({ band, project }) => project === band.projects[0] && <b>{band.label}</b>,
};

const stripHeight = 22;

/** In a narrow window the scale shrinks: of two bars that are cut, neither would be the longer one. */
function ValueBar({ scale, value, label }: { scale: ValueScale; value: number | null; label: string }) {
  // For values from -10 to 30, zero is at 130: a value of -10 fills 0 to 130, and 30 fills 130 to
  // 520.
  const { zero, hasNegative } = scale;
  const size = {
    className: 'tracking-strip tracking-value',
    viewBox: `0 0 ${barWidth} ${stripHeight}`,
    preserveAspectRatio: 'none',
    width: '100%',
    height: stripHeight,
    style: { maxWidth: barWidth },
  };
  const zeroLine = hasNegative && <line x1={zero} x2={zero} y2={stripHeight} />;
  // A missing value leaves the strip without a bar and hidden from screen readers, whereas 0 gets
  // a bar 1 unit wide and a label.
  if (value === null) {
    return (
      <svg {...size} aria-hidden>
        {zeroLine}
      </svg>
    );
  }
  return (
    <svg {...size} role="img" aria-label={label}>
      <rect className={value < 0 ? 'negative' : 'earned'} {...barOf(scale, value)} y={5} height={12} />
      {zeroLine}
    </svg>
  );
}
