/*
 * Draws the projects as bars on a common time axis, with markers for the baseline finish and the
 * data date. The bands supply both the lines of the grid and, through timeScale, the range of
 * dates; that one scale then places the marks in the column's head and the shapes in each strip,
 * which is why they line up. Where no project has a date there is no scale, and a hint stands in
 * place of the grid.
 */
import { useContext, useMemo } from 'react';
import { formatDay } from '../../basics/dates';
import type { TrackingRow } from '../../core/company/tracking/summarize-project';
import { useFittedColumns } from '../../panes/fitted-columns';
import { PrintableGrid } from '../../panes/printing/printed-grid';
import { effectiveTheme } from '../../state/app-config';
import { configStore } from '../../state/config-store';
import { EmptyList } from '../../ui/controls/empty-list';
import type { GridColumn } from '../../ui/controls/grid';
import { OnPaper } from '../../ui/use-printing';
import { type TimeScale, timeMarks, timeScale, timeWidth, xOfTime } from './time-scale';
import {
  type BandsProps,
  identityColumns,
  isBandHeading,
  lineKey,
  linesWithHeadings,
  type TrackingLine,
} from './tracking-lines';
import { formatPct } from './tracking-values';

/** The projects as bars from start to finish, over one time scale. */
export function TrackingGantt({ bands, isGrouped }: BandsProps) {
  const lines = useMemo(() => linesWithHeadings({ bands, isGrouped }), [bands, isGrouped]);
  // Depends on the bands alone, so switching the grouping off or on changes the scale only if the
  // bands themselves change.
  const scale = useMemo(() => timeScale(bands), [bands]);
  const identity = useFittedColumns(identityColumns, lines, lines);
  // Has to come after the hooks above, which must run in the same order at each render, with dates
  // or without.
  if (!scale) return <EmptyList of="dates">Schedule the projects first.</EmptyList>;
  return (
    <PrintableGrid
      isOfCompany
      label="Project Gantt"
      columns={[...identity, timeColumn(scale)]}
      rows={lines}
      keyOf={lineKey}
      isHeading={isBandHeading}
      isLong
      staying={2}
      legend={<Legend />}
    />
  );
}

function Legend() {
  const isDark = configStore.useValue(({ config }) => effectiveTheme(config) === 'dark');
  const isOnPaper = useContext(OnPaper);
  // The legend names the shade of the completed part. Paper counts as light even while the screen
  // is dark, so "bright" is right only for a dark theme that is not being printed.
  const strong = isDark && !isOnPaper ? 'bright' : 'dark';
  return `Bar: start to finish, ${strong} part = performance % complete. Yellow marker: baseline finish, or the planned finish where no baseline is assigned. Dashed red line: the project's data date.`;
}

/** The last mark of the scale has its text behind it. */
const roomAtEnd = 46;

function timeColumn(scale: TimeScale): GridColumn<TrackingLine> {
  return {
    head: 'Timescale',
    scale: <Timescale scale={scale} />,
    width: timeWidth + roomAtEnd,
    // A band heading has no project, so its cell in this column stays empty.
    cell: ({ project }) => project && <ProjectStrip scale={scale} project={project} />,
  };
}

/**
 * As wide as the strips below it, without the extra room of the column, so that one x means the
 * same time in both.
 */
function Timescale({ scale }: { scale: TimeScale }) {
  return (
    <svg className="tracking-strip" width={timeWidth} height={18} role="img" aria-label="Timescale">
      {timeMarks(scale).map(({ x, text, isYear }) => (
        <g key={x} className={isYear ? 'year' : undefined}>
          <line x1={x} x2={x} y2={18} />
          <text x={x + 4} y={13}>
            {text}
          </text>
        </g>
      ))}
    </svg>
  );
}

/**
 * These must fit together: the marker under the bar starts at 4 + 9 + 1 = 14 and is 7 high, so it
 * ends at 21, just within the strip of 22.
 */
const stripHeight = 22;
const barTop = 4;
const barHeight = 9;

function ProjectStrip({ scale, project }: { scale: TimeScale; project: TrackingRow }) {
  const { start, finish, baselineFinish, dataDate, earnedPct } = project;
  const { label, tooltip } = inWords(project);
  // The zeros for missing dates here and below are never drawn, since each shape checks its own
  // dates for null first.
  const x = start === null ? 0 : xOfTime(scale, start);
  // At least 2 pixels, so that a very short project stays visible. On a scale of 90 days a day
  // takes 10 pixels: a project from day 10 to day 40 gets x = 100 and width 300, and 50 % earned
  // fills 150 of them.
  const width = finish === null ? 0 : Math.max(2, xOfTime(scale, finish) - x);
  const baseline = baselineFinish === null ? 0 : xOfTime(scale, baselineFinish);
  const date = dataDate === null ? 0 : xOfTime(scale, dataDate);
  return (
    <svg className="tracking-strip" width={timeWidth} height={stripHeight} role="img" aria-label={label}>
      <title>{tooltip}</title>
      {/* The tooltip belongs to the whole strip. */}
      <rect className="ground" width={timeWidth} height={stripHeight} />
      {start !== null && finish !== null && (
        <>
          <rect className="whole" x={x} y={barTop} width={width} height={barHeight} />
          <rect className="earned" x={x} y={barTop} width={(width * (earnedPct ?? 0)) / 100} height={barHeight} />
        </>
      )}
      {baselineFinish !== null && <path className="baseline" d={`M${baseline},${barTop + barHeight + 1}l4.5,7h-9z`} />}
      {dataDate !== null && <line className="data-date" x1={date} x2={date} y2={stripHeight} />}
    </svg>
  );
}

function inWords({ code, start, finish, baselineFinish, hasOnlyPlannedDates, earnedPct }: TrackingRow) {
  // An empty text from formatDay becomes "no date", so the label reads as a sentence even for a
  // project that lacks its start or finish.
  const [from, to] = [start, finish].map((time) => formatDay(time) || 'no date');
  // Without an assigned baseline the marker stands for the planned finish, and the tooltip must
  // not call that a baseline.
  const word = hasOnlyPlannedDates ? 'planned' : 'baseline';
  const baseline = baselineFinish === null ? '' : `, ${word} finish ${formatDay(baselineFinish)}`;
  return {
    label: `${code} ${from} to ${to}`,
    tooltip: `${code}: ${from} – ${to}${baseline}${earnedPct === null ? '' : `, ${formatPct(earnedPct)} complete`}`,
  };
}
