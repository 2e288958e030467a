/*
 * Gathers what the text of a cell needs to look up in one schedule: row and outline numbers,
 * links, resource names, the currency and calendar names. The outline is worked out once, when the
 * context is made, and the lookups keep hold of it and of that schedule. After an edit a new
 * context has to be built, or numbers and links would still be those from before.
 */
import type { RowRef } from '../../edits/row-places';
import { crewOf, linksInto, linksOutOf } from '../../schedule/activity-records';
import { byId } from '../../schedule/lookups';
import type { Schedule } from '../../schedule/schedule';
import { outlineNumbers } from '../outline/outline-numbers';
import { currentOutlineRows, rowNumberMaps } from '../outline/outline-rows';
import { resourceNameText } from '../texts/resource-names';
import { shownUnits } from '../work/assignment-work';
import type { MspSheetContext } from './records';

/** What the texts of cells need of a project. */
export function buildSheetContext(schedule: Schedule): MspSheetContext {
  const { calendars, projectSettings } = schedule;
  const outline = currentOutlineRows(schedule);
  const rowNo = ({ kind, id }: RowRef) => rowNumberMaps(outline)[kind].get(id);
  return {
    s: schedule,
    rowNo,
    outline: (row) => {
      const number = rowNo(row);
      // Row numbers count from 1 but places in the outline from 0, so row 4 asks for place 3.
      return number === undefined ? undefined : outlineNumbers(outline)(number - 1);
    },
    preds: (taskId) => linksInto(schedule, taskId),
    succs: (taskId) => linksOutOf(schedule, taskId),
    resNames: (taskId) => resourceNames(schedule, taskId),
    cur: projectSettings?.currency ?? '',
    calName: (calendarId) => byId(calendars).get(calendarId)?.name,
  };
}

function resourceNames(schedule: Schedule, taskId: string): string {
  const resources = byId(schedule.resources);
  const texts = crewOf(schedule, taskId).flatMap((assignment) => {
    const resource = resources.get(assignment.resourceId);
    // What the cell does not name would go when somebody adds to it.
    return resource ? resourceNameText(resource, shownUnits(schedule, assignment)) : [];
  });
  return texts.join(',');
}
