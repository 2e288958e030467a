import { groupedBy } from '../../../basics/grouping';
import { remembered } from '../../../basics/remembered';
import type { Relationship } from '../../schedule/activity';
import { assignmentsByActivity, byId, projectHoursPerDay } from '../../schedule/lookups';
import type { OutlineRow } from '../../schedule/outline';
import type { Assignment, Resource } from '../../schedule/resources';
import type { Schedule } from '../../schedule/schedule';
import { type RowRef, rowNumberMaps } from '../outline/outline-rows';
import { outlineNumbers } from './outline-numbers';
import type { MspSheetContext } from './records';

/** What the texts of cells need of a project; the currency is for one without a symbol of its own. */
export function buildSheetContext(
  schedule: Schedule,
  outline: readonly OutlineRow[],
  defaultCurrency: string,
): MspSheetContext {
  const { relationships, assignments, resources, calendars, projectSettings } = schedule;
  const rowNo = ({ kind, id }: RowRef) => rowNumberMaps(outline)[kind].get(id);
  return {
    s: schedule,
    hpd: projectHoursPerDay(schedule),
    rowNo,
    outline: (row) => {
      const number = rowNo(row);
      return number === undefined ? undefined : outlineNumbers(outline)[number - 1];
    },
    preds: (taskId) => linksByEnd(relationships).into.get(taskId) ?? [],
    succs: (taskId) => linksByEnd(relationships).outOf.get(taskId) ?? [],
    resNames: (taskId) => resourceNamesText(assignmentsByActivity(assignments).get(taskId) ?? [], resources),
    cur: projectSettings?.currency ?? defaultCurrency,
    calName: (calendarId) => byId(calendars).get(calendarId)?.name,
  };
}

const linksByEnd = remembered((relationships: readonly Relationship[]) => ({
  into: groupedBy(relationships, ({ successorId }) => successorId),
  outOf: groupedBy(relationships, ({ predecessorId }) => predecessorId),
}));

function resourceNamesText(assignments: readonly Assignment[], resources: readonly Resource[]): string {
  const known = byId(resources);
  return assignments
    .flatMap(({ resourceId, units = 1 }) => {
      const resource = known.get(resourceId);
      if (!resource) return [];
      return Math.abs(units - 1) > 1e-9 ? `${resource.name}[${Math.round(units * 100)}%]` : resource.name;
    })
    .join(',');
}
