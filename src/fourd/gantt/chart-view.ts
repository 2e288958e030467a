import { type RefObject, useCallback, useEffect, useLayoutEffect, useRef, useState } from 'react';
import { clamp } from '../../basics/numbers';
import type { Time } from '../../basics/time';
import { pathTo } from '../../basics/tree';
import { closeFocusBand, openNearestBand } from '../../commands/activities/bands';
import { findActivity, wbsTree } from '../../core/schedule/lookups';
import type { OutlineRow } from '../../core/schedule/outline';
import { isHeightInSight, useSidewaysView } from '../../panes/gantt/sideways-view';
import { offsetOf, type Timescale, timeAt } from '../../panes/gantt/timescale';
import { projectStore } from '../../state/project-store';
import { useWindowEvent } from '../../state/window-events';
import { takeFreeFocus } from '../../ui/focus';
import { headerHeight, rowHeight } from './geometry';

const smallestZoom = 0.25;
const largestZoom = 60;

/** Where the chart stands in a project. It outlives the chart, so that a look at another tab does not lose the place. */
interface Place {
  project: number;
  zoom: number;
  top: number;
  /** The date at the left edge of the bars; null until they have been scrolled. */
  left: Time | null;
}

let lastPlace: Place = { project: 0, zoom: 1, top: 0, left: null };

function placeIn(project: number): Place {
  if (lastPlace.project !== project) lastPlace = { project, zoom: 1, top: 0, left: null };
  return lastPlace;
}

export interface ChartView {
  zoom: number;
  zoomBy: (factor: number) => void;
  fit: () => void;
  scrollTop: number;
  setScrollTop: (top: number) => void;
}

/** The zoom and the vertical place of the chart. */
export function useChartView(project: number): ChartView {
  const place = placeIn(project);
  const [zoom, setZoom] = useState(place.zoom);
  const [scrollTop, setScrollTop] = useState(place.top);
  useEffect(() => {
    Object.assign(placeIn(project), { zoom, top: scrollTop });
  }, [project, zoom, scrollTop]);
  const zoomBy = useCallback(
    (factor: number) => setZoom((present) => clamp(present * factor, smallestZoom, largestZoom)),
    [],
  );
  return { zoom, zoomBy, fit: () => setZoom(1), scrollTop, setScrollTop };
}

interface Bars {
  project: number;
  rows: readonly OutlineRow[];
  dataDate: Time | null;
  scale: Timescale;
  /** Of what the table leaves them. */
  width: number;
}

/** Keeps what the planner looks at in place when the scale changes; the result takes note of a scroll. */
export function useSteadyBars(body: RefObject<HTMLElement | null>, { project, rows, dataDate, scale, width }: Bars) {
  useSidewaysView(body, scale, width, {
    opensAt: () => placeIn(project).left,
    steadyDates: () => [selectedStartInSight(body.current!, rows), dataDate],
  });
  return (scrollLeft: number) => {
    placeIn(project).left = timeAt(scale, scrollLeft);
  };
}

function selectedStartInSight(body: HTMLElement, rows: readonly OutlineRow[]): Time | null {
  const at = selectedRow(rows);
  const row = rows[at];
  const isInSight = row?.kind === 'activity' && isHeightInSight(body, (at + 0.5) * rowHeight, headerHeight);
  return isInSight ? row.activity.start : null;
}

/** Scrolls along when the playback date leaves the bars that are in sight. */
export function useFollowDate(
  body: RefObject<HTMLElement | null>,
  { scale, width }: Pick<Bars, 'scale' | 'width'>,
): void {
  useEffect(
    () =>
      projectStore.subscribe(({ time }, previous) => {
        if (time === previous.time || !body.current) return;
        const offset = offsetOf(scale, time) - body.current.scrollLeft;
        if (offset < 0 || offset > width) body.current.scrollLeft += offset - width / 2;
      }),
    [body, scale, width],
  );
}

/**
 * When the chart opens, and when its filter comes or goes, it goes back to its place, or to the
 * selected activity if that is not in sight there.
 */
export function useReturnToPlace(
  body: RefObject<HTMLElement | null>,
  project: number,
  rows: readonly OutlineRow[],
  isFiltered: boolean,
) {
  const latest = useRef({ project, rows });
  latest.current = { project, rows };
  // biome-ignore lint/correctness/useExhaustiveDependencies: the filter is not read here, but its change moves the rows
  useLayoutEffect(() => {
    const element = body.current;
    if (!element) return;
    element.scrollTop = placeIn(latest.current.project).top;
    const selected = selectedRow(latest.current.rows);
    const top = selected * rowHeight - element.scrollTop;
    if (selected >= 0 && (top < 0 || top > element.clientHeight - headerHeight - rowHeight)) {
      element.scrollTop = selected * rowHeight - element.clientHeight / 3;
    }
    takeFreeFocus(element);
  }, [body, isFiltered]);
}

/** Selects the activity before or after the selected one and brings it into sight. */
export function selectNeighbour(rows: readonly OutlineRow[], step: number, body: HTMLElement): void {
  const selected = selectedRow(rows);
  // Without a selection in the rows, the first one in sight is next.
  let at = selected < 0 ? Math.ceil(body.scrollTop / rowHeight) - step : selected;
  do at += step;
  while (rows[at]?.kind === 'wbs');
  if (!rows[at]) return;
  projectStore.getState().selectActivity(rows[at].id);
  body.focus({ preventScroll: true });
  showRow(at, body);
}

/** Closes the band around the selected activity, or opens one, and brings that into sight. */
export function foldBand(rows: readonly OutlineRow[], way: 'close' | 'open', body: HTMLElement): void {
  const banded = { rows, focus: selectedRowOrBand(rows) };
  const place = way === 'close' ? closeFocusBand(banded) : openNearestBand(banded);
  if (place !== undefined) showRow(place, body);
}

function showRow(place: number, body: HTMLElement): void {
  const top = place * rowHeight;
  const visible = body.clientHeight - headerHeight - rowHeight;
  if (top < body.scrollTop) body.scrollTop = top;
  else if (top > body.scrollTop + visible) body.scrollTop = top - visible;
}

interface CommandTargets {
  body: RefObject<HTMLElement | null>;
  filterField: RefObject<HTMLElement | null>;
  view: ChartView;
  rows: readonly OutlineRow[];
  scale: Timescale;
}

/** Answers the commands that other parts of the window send to whichever Gantt chart is shown. */
export function useGanttCommands({ body, filterField, view, rows, scale }: CommandTargets): void {
  useWindowEvent('vantrel:gantt', (command) => {
    if (command === 'zoom-in') view.zoomBy(1.5);
    else if (command === 'zoom-out') view.zoomBy(1 / 1.5);
    else if (command === 'fit') view.fit();
    else if (command === 'find') filterField.current?.focus();
    else if (command === 'scroll-to-selected' && body.current) scrollToSelected(body.current, rows, scale);
  });
}

function scrollToSelected(body: HTMLElement, rows: readonly OutlineRow[], scale: Timescale): void {
  const at = selectedRow(rows);
  const row = rows[at];
  if (row?.kind !== 'activity') return;
  body.scrollTop = Math.max(0, at * rowHeight - body.clientHeight / 3);
  if (row.activity.start !== null) body.scrollLeft = Math.max(0, offsetOf(scale, row.activity.start) - 60);
}

/** The place of the selected activity among the rows; -1 when they do not show it. */
function selectedRow(rows: readonly OutlineRow[]): number {
  const { selectedActivity } = projectStore.getState();
  return selectedActivity === null
    ? -1
    : rows.findIndex((row) => row.kind === 'activity' && row.id === selectedActivity);
}

/** The same, but for an activity in a closed band the place of that band. */
function selectedRowOrBand(rows: readonly OutlineRow[]): number | undefined {
  const { schedule, selectedActivity } = projectStore.getState();
  const wbsId = schedule && selectedActivity && findActivity(schedule.activities, selectedActivity)?.wbsId;
  const above = new Set(schedule && wbsId ? pathTo(wbsTree(schedule.wbs), wbsId).map(({ id }) => id) : []);
  const at = selectedRow(rows);
  const place = at < 0 ? rows.findLastIndex(({ kind, id }) => kind === 'wbs' && above.has(id)) : at;
  return place < 0 ? undefined : place;
}
