import { ChevronsDownUp, ChevronsUpDown, ListCollapse } from 'lucide-react';
import { pathTo, treeRows } from '../../basics/tree';
import { wbsTree } from '../../core/schedule/lookups';
import type { Schedule } from '../../core/schedule/schedule';
import { projectStore } from '../../state/project-store';
import { isShownNow, shownActivities, tableRows } from '../../state/table-rows';
import { type Command, hasProject } from '../command';

export const expandAllWbs: Command = {
  label: 'Expand All',
  icon: ChevronsUpDown,
  enabled: hasProject,
  action: 'Expanding',
  run: () => projectStore.getState().setCollapsedWbs(new Set()),
};

/** Closes every WBS band, and the bands of columns too, which are all there are when the table is grouped by a code. */
export const collapseAllWbs: Command = {
  label: 'Collapse All',
  icon: ChevronsDownUp,
  enabled: hasProject,
  action: 'Collapsing',
  run: () => {
    const { schedule, collapsedWbs, setCollapsedWbs } = projectStore.getState();
    const bands = [...(schedule?.wbs ?? []), ...tableRows().rows.filter(({ kind }) => kind === 'band')];
    setCollapsedWbs(new Set([...collapsedWbs, ...bands.map(({ id }) => id)]));
  },
};

/** The command that closes the WBS bands of a level and all below it; the top is level 1. */
export function collapseToLevel(level: number): Command {
  return {
    label: `Collapse to WBS Level ${level}`,
    icon: ListCollapse,
    enabled: hasProject,
    action: 'Collapsing',
    run: () => {
      const { schedule, setCollapsedWbs } = projectStore.getState();
      if (!schedule) return;
      const closed = treeRows(wbsTree(schedule.wbs)).filter(({ depth }) => depth >= level - 1);
      setCollapsedWbs(new Set(closed.map(({ node }) => node.id)));
    },
  };
}

/** Opens a WBS band and those above it. */
export function openBands({ wbs }: Schedule, wbsId: string | null): void {
  const { collapsedWbs, setCollapsedWbs } = projectStore.getState();
  const opened = new Set(pathTo(wbsTree(wbs), wbsId).map(({ id }) => id));
  const left = [...collapsedWbs].filter((id) => !opened.has(id));
  if (left.length < collapsedWbs.size) setCollapsedWbs(new Set(left));
}

/** Opens the closed bands above an activity; tells whether it then has a row. */
export function revealActivity(id: string): boolean {
  const { rows, rowOrBandOf } = tableRows();
  const place = rowOrBandOf(id);
  if (place === undefined) return false;
  if (rows[place].kind === 'activity') return true;
  projectStore.getState().toggleWbs(rows[place].id);
  return revealActivity(id);
}

/**
 * Has the focus on an activity that is listed: where the row with the focus is filtered out, the first one takes it, and is
 * then all that is selected.
 */
export function focusListed(): void {
  const { selectedActivity, selectActivity, collapsedWbs, toggleWbs } = projectStore.getState();
  if (selectedActivity !== null && (isShownNow()(selectedActivity) || revealActivity(selectedActivity))) return;
  const [first] = shownActivities();
  const closed = tableRows().rows.find(({ id }) => collapsedWbs.has(id));
  if (first !== undefined) selectActivity(first);
  else if (closed) {
    toggleWbs(closed.id);
    focusListed();
  }
}

/** Rows with their bands, and the place of the focus row, or of the closed band that hides it. */
interface BandedRows {
  rows: readonly { kind: string; id: string; depth: number }[];
  focus: number | undefined;
}

const inTable = (): BandedRows => ({ rows: tableRows().rows, focus: focusPlace() });

/** Closes the innermost open band that holds the focus row, and gives its place. */
export function closeFocusBand({ rows, focus } = inTable()): number | undefined {
  if (focus === undefined) return undefined;
  const place = rows.findLastIndex(({ depth }, above) => above < focus && depth < rows[focus].depth);
  if (place < 0) return undefined;
  projectStore.getState().toggleWbs(rows[place].id);
  return place;
}

/**
 * Opens the closed band that hides the focus row, or else the nearest one, since the focus never rests on a band, and gives
 * its place.
 */
export function openNearestBand({ rows, focus = 0 } = inTable()): number | undefined {
  const { collapsedWbs, toggleWbs } = projectStore.getState();
  const isClosed = (place: number) => rows[place]?.kind !== 'activity' && collapsedWbs.has(rows[place]?.id);
  for (let distance = 0; distance < rows.length; distance++) {
    const place = [focus + distance, focus - distance].find(isClosed);
    if (place === undefined) continue;
    toggleWbs(rows[place].id);
    return place;
  }
  return undefined;
}

/** The place of the focus row, or of the closed band that hides it. */
export function focusPlace(): number | undefined {
  const { selectedActivity } = projectStore.getState();
  return selectedActivity === null ? undefined : tableRows().rowOrBandOf(selectedActivity);
}
