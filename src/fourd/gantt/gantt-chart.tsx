import { Link2, Minus, Plus } from 'lucide-react';
import { type KeyboardEvent, type ReactNode, useCallback, useEffect, useMemo, useRef, useState } from 'react';
import { matchesGanttFilter } from '../../core/schedule/gantt-filter';
import { projectHoursPerDay } from '../../core/schedule/lookups';
import { buildOutlineRows, type OutlineRow } from '../../core/schedule/outline';
import type { Schedule } from '../../core/schedule/schedule';
import { scheduleSpan } from '../../core/schedule/span';
import { formatShortDate } from '../../core/schedule/time';
import { configStore } from '../../state/config-store';
import { type GanttFilter, projectStore } from '../../state/project-store';
import { type TermSet, useTerms } from '../../state/terms';
import { rowsInView } from '../../ui/row-window';
import { useSize } from '../../ui/use-size';
import './gantt.css';
import { type ChartForm, GanttRow } from './gantt-rows';
import {
  type ColumnKey,
  columnWidths,
  headerHeight,
  makeTimescale,
  monthLabels,
  offsetOf,
  rowHeight,
  type Timescale,
} from './geometry';

/** The Gantt pane of the 4D layout: the WBS outline with its dates and bars. */
export function GanttChart() {
  const schedule = projectStore.useValue((state) => state.schedule);
  const source = projectStore.useValue((state) => state.sim.dateSource);
  const span = useMemo(() => schedule && scheduleSpan(schedule, source), [schedule, source]);
  if (!schedule || !span) return <p className="gantt-empty muted">No schedule loaded.</p>;
  return <Chart schedule={schedule} span={span} />;
}

const smallestZoom = 0.25;
const largestZoom = 60;

function Chart({ schedule, span }: { schedule: Schedule; span: { start: number; finish: number } }) {
  const terms = useTerms();
  const source = projectStore.useValue((state) => state.sim.dateSource);
  const links = projectStore.useValue((state) => state.links);
  const collapsed = projectStore.useValue((state) => state.collapsedWbs);
  const selected = projectStore.useValue((state) => state.selectedActivity);
  const filter = projectStore.useValue((state) => state.ganttFilter);
  const fontSize = configStore.useValue(({ config }) => config.fontSize);
  const font = configStore.useValue(({ config }) => config.font);

  const body = useRef<HTMLDivElement>(null);
  const filterField = useRef<HTMLInputElement>(null);
  const { width, height } = useSize(body, { width: 600, height: 400 });
  const [scrollTop, setScrollTop] = useState(0);
  const [zoom, setZoom] = useState(1);
  const zoomBy = useCallback(
    (factor: number) => setZoom((present) => Math.min(largestZoom, Math.max(smallestZoom, present * factor))),
    [],
  );

  const isFiltered = filter.text.trim() !== '' || filter.kind !== 'all';
  // A filter also finds what stands in collapsed bands.
  const outline = useMemo(
    () => buildOutlineRows(schedule, source, isFiltered ? undefined : collapsed),
    [schedule, source, collapsed, isFiltered],
  );
  const rows = useMemo(() => (isFiltered ? filtered(outline, filter) : outline), [outline, isFiltered, filter]);
  const linkCounts = useMemo(() => {
    const counts = new Map<string, number>();
    for (const { activityId } of links) counts.set(activityId, (counts.get(activityId) ?? 0) + 1);
    return counts;
  }, [links]);
  const form = useMemo((): ChartForm => {
    const columns = columnWidths(fontSize, font);
    const tableWidth = [...columns.values()].reduce((sum, column) => sum + column, 0);
    const { selectActivity, selectElements, setTime, toggleWbs } = projectStore.getState();
    return {
      columns,
      tableWidth,
      scale: makeTimescale(span, width - tableWidth, zoom),
      source,
      hoursPerDay: projectHoursPerDay(schedule),
      linkCounts,
      onToggle: toggleWbs,
      onSelect: ({ id }, withElements) => {
        selectActivity(id);
        if (!withElements) return;
        const linked = links.filter((link) => link.activityId === id);
        selectElements(new Set(linked.map((link) => link.elementId)));
      },
      onJump: ({ start }) => {
        if (start !== null) setTime(start);
      },
    };
  }, [schedule, span, source, links, linkCounts, fontSize, font, width, zoom]);

  useGanttCommands({ body, filterField, zoomBy, setZoom, rows, scale: form.scale });

  const { first, end } = rowsInView(rows.length, rowHeight, scrollTop, height);
  const onKeyDown = (event: KeyboardEvent) => {
    const step = { ArrowDown: 1, ArrowUp: -1 }[event.key];
    if (!step || !body.current) return;
    event.preventDefault();
    selectNeighbour(rows, step, body.current);
  };
  return (
    <div className="gantt">
      <div className="gantt-toolbar">
        <input
          ref={filterField}
          type="search"
          placeholder={`Filter ${terms.activities.toLowerCase()}…`}
          aria-label={`Filter ${terms.activities.toLowerCase()}`}
          value={filter.text}
          onChange={(event) => projectStore.getState().setGanttFilter({ text: event.target.value })}
        />
        <span className="muted">
          {schedule.activities.length} {terms.activities.toLowerCase()}
        </span>
        <div className="gantt-zoom">
          <ZoomButton title="Zoom out" onClick={() => zoomBy(1 / 1.5)}>
            <Minus size={14} aria-hidden />
          </ZoomButton>
          <ZoomButton title="Fit" onClick={() => setZoom(1)}>
            Fit
          </ZoomButton>
          <ZoomButton title="Zoom in" onClick={() => zoomBy(1.5)}>
            <Plus size={14} aria-hidden />
          </ZoomButton>
        </div>
      </div>
      <div
        ref={body}
        className="gantt-body"
        role="treegrid"
        aria-label={terms.activities}
        aria-rowcount={rows.length}
        tabIndex={0}
        onScroll={(event) => setScrollTop(event.currentTarget.scrollTop)}
        onKeyDown={onKeyDown}
      >
        <div
          className="gantt-grid"
          style={{ width: form.tableWidth + form.scale.width, height: rows.length * rowHeight + headerHeight }}
        >
          <Header terms={terms} form={form} />
          <DateLines schedule={schedule} terms={terms} form={form} />
          <div className="gantt-rows">
            {rows.slice(first, end).map((row, index) => (
              <GanttRow
                key={row.id}
                row={row}
                index={first + index}
                form={form}
                isSelected={row.kind === 'activity' && row.id === selected}
                isCollapsed={row.kind === 'wbs' && collapsed.has(row.id)}
              />
            ))}
          </div>
        </div>
      </div>
    </div>
  );
}

function ZoomButton({ title, onClick, children }: { title: string; onClick: () => void; children: ReactNode }) {
  return (
    <button type="button" className="tb" title={title} aria-label={title} onClick={onClick}>
      {children}
    </button>
  );
}

function Header({ terms, form }: { terms: TermSet; form: ChartForm }) {
  const labels: [ColumnKey, ReactNode, string?][] = [
    ['code', terms.activityId],
    ['name', 'Name', 'The activity name'],
    ['start', 'Start'],
    ['finish', 'Finish'],
    ['pct', '%', terms.percentComplete],
    ['tf', 'TF', `${terms.totalFloat} (days)`],
    ['links', <Link2 key="icon" size={13} aria-label="Linked elements" />, 'Linked elements'],
  ];
  const months = useMemo(() => monthLabels(form.scale), [form.scale]);
  return (
    <div className="gantt-head">
      <div className="gantt-cols" style={{ width: form.tableWidth }}>
        {labels.map(([key, label, title]) => (
          <span key={key} style={{ width: form.columns.get(key) }} title={title}>
            {label}
          </span>
        ))}
      </div>
      <div className="gantt-scale" style={{ width: form.scale.width }}>
        {months.map(({ time, text }) => (
          <span key={time} style={{ left: offsetOf(form.scale, time) }}>
            {text}
          </span>
        ))}
      </div>
    </div>
  );
}

/** Drawn apart from the rows: the playback date moves with every frame. */
function DateLines({ schedule, terms, form }: { schedule: Schedule; terms: TermSet; form: ChartForm }) {
  const time = projectStore.useValue((state) => state.time);
  const { dataDate } = schedule;
  const at = (date: number) => ({ left: form.tableWidth + offsetOf(form.scale, date) });
  return (
    <>
      <div className="gantt-now" style={at(time)} title={`${terms.playbackDate} ${formatShortDate(time)}`} />
      {dataDate !== null && (
        <div className="gantt-datadate" style={at(dataDate)} title={`${terms.dataDate} ${formatShortDate(dataDate)}`} />
      )}
    </>
  );
}

/** The activities that pass the filter, without their bands. */
function filtered(rows: readonly OutlineRow[], { text, kind }: GanttFilter): OutlineRow[] {
  const wanted = text.trim().toLowerCase();
  return rows.filter(
    (row) =>
      row.kind === 'activity' &&
      matchesGanttFilter(row.activity, kind) &&
      `${row.activity.code} ${row.activity.name}`.toLowerCase().includes(wanted),
  );
}

function selectNeighbour(rows: readonly OutlineRow[], step: number, body: HTMLElement): void {
  const { selectedActivity, selectActivity } = projectStore.getState();
  const from = rows.findIndex((row) => row.id === selectedActivity);
  let at = from < 0 && step < 0 ? rows.length : from;
  do at += step;
  while (rows[at]?.kind === 'wbs');
  if (!rows[at]) return;
  selectActivity(rows[at].id);
  const top = at * rowHeight;
  const visible = body.clientHeight - headerHeight - rowHeight;
  if (top < body.scrollTop) body.scrollTop = top;
  else if (top > body.scrollTop + visible) body.scrollTop = top - visible;
}

interface CommandTargets {
  body: React.RefObject<HTMLDivElement | null>;
  filterField: React.RefObject<HTMLInputElement | null>;
  zoomBy: (factor: number) => void;
  setZoom: (zoom: number) => void;
  rows: readonly OutlineRow[];
  scale: Timescale;
}

/** Answers the commands that other parts of the window send to whichever Gantt chart is shown. */
function useGanttCommands(targets: CommandTargets): void {
  const latest = useRef(targets);
  latest.current = targets;
  useEffect(() => {
    const answer = (event: Event) => {
      const { body, filterField, zoomBy, setZoom, rows, scale } = latest.current;
      const command = (event as CustomEvent<string>).detail;
      if (command === 'zoom-in') zoomBy(1.5);
      else if (command === 'zoom-out') zoomBy(1 / 1.5);
      else if (command === 'fit') setZoom(1);
      else if (command === 'find') filterField.current?.focus();
      else if (command === 'scroll-to-selected' && body.current) scrollToSelected(body.current, rows, scale);
    };
    window.addEventListener('vantrel:gantt', answer);
    return () => window.removeEventListener('vantrel:gantt', answer);
  }, []);
}

function scrollToSelected(body: HTMLElement, rows: readonly OutlineRow[], scale: Timescale): void {
  const { selectedActivity } = projectStore.getState();
  const at = rows.findIndex((row) => row.kind === 'activity' && row.id === selectedActivity);
  const row = rows[at];
  if (row?.kind !== 'activity') return;
  body.scrollTop = Math.max(0, at * rowHeight - body.clientHeight / 3);
  if (row.activity.start !== null) body.scrollLeft = Math.max(0, offsetOf(scale, row.activity.start) - 60);
}
