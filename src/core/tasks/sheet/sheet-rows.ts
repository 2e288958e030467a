import { byId } from '../../schedule/lookups';
import type { OutlineRow } from '../../schedule/outline';
import type { Schedule } from '../../schedule/schedule';
import { sheetFigures } from './figures';
import type { MspRowOptions, MspSheetContext, MspSheetRow } from './records';

/** The rows of the task sheet, before anything is searched for. */
export function buildSheetRows(
  schedule: Schedule,
  outline: readonly OutlineRow[],
  context: MspSheetContext,
  options: MspRowOptions,
): MspSheetRow[] {
  const figures = sheetFigures(schedule, outline);
  const nodes = byId(schedule.wbs);
  const rows: MspSheetRow[] = [];
  let hidden = Number.POSITIVE_INFINITY;
  for (const row of outline) {
    const { id, depth } = row;
    if (depth > hidden) continue;
    hidden = Number.POSITIVE_INFINITY;
    if (row.kind === 'activity') {
      rows.push({ kind: 'task', key: id, depth, id, fig: figures.task(row.activity), a: row.activity });
      continue;
    }
    const { name, code } = nodes.get(id)!;
    const collapsed = options.collapsed.has(id);
    const isTaskToo = context.rowNo({ kind: 'activity', id }) !== undefined;
    const key = isTaskToo ? `wbs:${id}` : id;
    rows.push({ kind: 'wbs', key, depth, id, fig: figures.summary(id), name: name || code, collapsed });
    if (collapsed) hidden = depth;
  }
  return rows;
}
