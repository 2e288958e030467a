/*
 * Draws two tables about one task: its assignments with their units and work, and the
 * relationships that lead into it. Both take the whole schedule and a task id, look up their rows
 * at each drawing, and hand Grid the columns, whose cell functions make the texts. Nothing is
 * edited or kept here; the text of an empty table points to Task Information.
 */
import { nameOrCode } from '../../basics/texts';
import type { Relationship } from '../../core/schedule/activity';
import { crewOf, linksInto } from '../../core/schedule/activity-records';
import { assigneeOf, byId, findActivity } from '../../core/schedule/lookups';
import type { Assignment } from '../../core/schedule/resources';
import type { Schedule } from '../../core/schedule/schedule';
import { lagHoursPerDay } from '../../core/tasks/cells/predecessors';
import { currentOutlineRows, rowNumberMaps } from '../../core/tasks/outline/outline-rows';
import { formatWorkHours } from '../../core/tasks/sheet/cell-texts';
import { formatDurationText } from '../../core/tasks/texts/duration-text';
import { isMaterial } from '../../core/tasks/texts/resource-names';
import { unitsText } from '../../core/tasks/work/assignment-work';
import { noneYet } from '../../ui/controls/empty-list';
import { Grid, type GridColumn } from '../../ui/controls/grid';

interface TaskTableProps {
  schedule: Schedule;
  taskId: string;
}

/** Who works on a task, and how much. */
export function ResourceTable({ schedule, taskId }: TaskTableProps) {
  const { resources } = schedule;
  // The ID is the place in the table, counted from 1. The id of the assignment serves only as the
  // key of its row.
  const columns: GridColumn<Assignment>[] = [
    { head: 'ID', width: 46, cell: (_assignment, place) => place + 1 },
    {
      head: 'Resource Name',
      cell: (assignment) => nameOrCode(assigneeOf(schedule, assignment)),
    },
    { head: 'Units', width: 130, align: 'right', cell: (assignment) => unitsText(schedule, assignment) },
    {
      head: 'Work',
      width: 130,
      align: 'right',
      // Done and remaining work add up to the total: 12 hours done and 28 left make 40. A quantity
      // of material is not time, so its cell repeats the units.
      cell: (assignment) => {
        const resource = byId(resources).get(assignment.resourceId);
        return isMaterial(resource)
          ? unitsText(schedule, assignment)
          : formatWorkHours(assignment.actualQty + assignment.remainingQty);
      },
    },
  ];
  return (
    <Grid
      label="Resources"
      columns={columns}
      rows={crewOf(schedule, taskId)}
      keyOf={({ id }) => id}
      isLong
      empty={noneYet('resources on this task', 'Task Information assigns them.')}
    />
  );
}

/** What has to come before a task. */
export function PredecessorTable({ schedule, taskId }: TaskTableProps) {
  const hpd = lagHoursPerDay(schedule, taskId);
  // A predecessor is shown by its row number in the current outline, not by its id. One without a
  // row there gets an empty cell.
  const numbers = rowNumberMaps(currentOutlineRows(schedule)).activity;
  const columns: GridColumn<Relationship>[] = [
    { head: 'ID', width: 60, cell: ({ predecessorId }) => numbers.get(predecessorId) },
    {
      head: 'Predecessor Name',
      cell: ({ predecessorId }) => findActivity(schedule.activities, predecessorId)?.name,
    },
    { head: 'Type', width: 54, cell: ({ type }) => type },
    {
      head: 'Lag',
      width: 84,
      align: 'right',
      // Lags are kept in hours. The hours per day come from the task of this table, so they are
      // the same for all its rows.
      cell: ({ lagHours, elapsedLag }) => formatDurationText(lagHours, hpd, { elapsed: elapsedLag }),
    },
  ];
  return (
    <Grid
      label="Predecessors"
      columns={columns}
      rows={linksInto(schedule, taskId)}
      keyOf={({ id }) => id}
      isLong
      empty={noneYet('predecessors', 'Task Information adds them.')}
    />
  );
}
