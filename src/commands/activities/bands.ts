import { ChevronsDownUp, ChevronsUpDown, ListCollapse } from 'lucide-react';
import { treeRows } from '../../basics/tree';
import type { TableRow } from '../../core/fields/activity-bands';
import { wbsTree } from '../../core/schedule/lookups';
import { projectStore } from '../../state/project-store';
import { tableRows } from '../../state/table-rows';
import { type Command, hasProject } from '../command';

export const expandAllWbs: Command = {
  label: 'Expand All',
  icon: ChevronsUpDown,
  enabled: hasProject,
  action: 'Expanding',
  run: () => projectStore.getState().setCollapsedWbs(new Set()),
};

export const collapseAllWbs: Command = { ...collapseToLevel(1), label: 'Collapse All', icon: ChevronsDownUp };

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

/** Opens the closed bands above an activity; tells whether it then has a row. */
export function revealActivity(id: string): boolean {
  if (tableRows().rowOf(id) !== undefined) return true;
  const { collapsedWbs, setCollapsedWbs } = projectStore.getState();
  // Where it lies only shows with all bands open; nothing is drawn before the others are closed again.
  setCollapsedWbs(new Set());
  const { rows, rowOf } = tableRows();
  const place = rowOf(id);
  const closed = new Set(collapsedWbs);
  if (place !== undefined) for (const band of bandsAbove(rows, place)) closed.delete(band);
  setCollapsedWbs(closed);
  return place !== undefined;
}

/** The ids of the bands that hold a row, from the inside out. */
function bandsAbove(rows: readonly TableRow[], place: number): string[] {
  const ids: string[] = [];
  let { depth } = rows[place];
  for (let above = place - 1; above >= 0 && depth > 0; above--) {
    if (rows[above].depth >= depth) continue;
    depth = rows[above].depth;
    ids.push(rows[above].id);
  }
  return ids;
}
