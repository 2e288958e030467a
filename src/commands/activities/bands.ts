import { ChevronsDownUp, ChevronsUpDown, ListCollapse } from 'lucide-react';
import { treeRows } from '../../basics/tree';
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
  setCollapsedWbs(new Set());
  const { rows, rowOf } = tableRows();
  const place = rowOf(id);
  const closed = new Set(collapsedWbs);
  for (let above = place ?? -1, depth = rows[above]?.depth; above >= 0; above--) {
    if (rows[above].depth >= depth) continue;
    depth = rows[above].depth;
    closed.delete(rows[above].id);
  }
  setCollapsedWbs(closed);
  return place !== undefined;
}
