import { remembered, rememberedTogether } from '../../../basics/remembered';
import type { RowRef } from '../../edits/row-places';
import type { Activity } from '../../schedule/activity';
import { findActivity, placeFinder, wbsTree } from '../../schedule/lookups';
import { buildOutlineRows, type OutlineRow } from '../../schedule/outline';
import type { Schedule, WbsNode } from '../../schedule/schedule';

/**
 * All rows of the outline in current dates, as if nothing were collapsed. The task ID that planners see and type is the
 * place of a row in this list, counted from 1.
 */
export function currentOutlineRows({ activities, wbs }: Schedule): readonly OutlineRow[] {
  return outlineOf(activities, wbs);
}

const outlineOf = rememberedTogether((activities: Activity[], wbs: WbsNode[]): readonly OutlineRow[] =>
  buildOutlineRows({ activities, wbs } as Schedule, 'current'),
);

/** The task ID of each row, by the kind and the id of its record. */
export const rowNumberMaps = remembered((rows: readonly OutlineRow[]) => {
  const numberOf = (id: string) => {
    const place = placeOfTask(rows, id);
    return place === undefined ? undefined : place + 1;
  };
  const wbs = new Map<string, number>();
  rows.forEach(({ kind, id }, place) => {
    if (kind === 'wbs') wbs.set(id, place + 1);
  });
  // Edits leave most tasks in their rows, so a map of all of them would cost more than it is asked for.
  return { activity: { get: numberOf, has: (id: string) => numberOf(id) !== undefined }, wbs };
});

const placeOfTask = placeFinder<OutlineRow>(({ kind, id }) => (kind === 'activity' ? id : null));

/** The task above a task in the outline, or below it, past summary tasks; none at either end. */
export function taskBeside(rows: readonly OutlineRow[], id: string, way: -1 | 1): string | undefined {
  const from = placeOfTask(rows, id);
  if (from === undefined) return undefined;
  let place = from + way;
  while (rows[place]?.kind === 'wbs') place += way;
  return rows[place]?.id;
}

/** Some rows without those under others of them, which go along with these. */
export function topmostRows({ activities, wbs }: Schedule, rows: readonly RowRef[]): RowRef[] {
  const summaries = idsOfKind(rows, 'wbs');
  const { parentOf } = wbsTree(wbs);
  return rows.filter(({ kind, id }) => {
    let above = kind === 'wbs' ? parentOf.get(id)?.id : findActivity(activities, id)?.wbsId;
    while (above != null && !summaries.has(above)) above = parentOf.get(above)?.id;
    return above == null;
  });
}

/** The ids of those rows that are tasks, or of those that are summary tasks. */
export function idsOfKind(rows: readonly RowRef[], kind: RowRef['kind']): Set<string> {
  return new Set(rows.filter((row) => row.kind === kind).map(({ id }) => id));
}
