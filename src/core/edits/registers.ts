import { rowMember } from '../portfolio/members';
import type { RegisterKind, RegisterRow, Schedule } from '../schedule/schedule';

/** The schedule with a new, empty row at the end of a register. It is linked to the selected activity, if one is. */
export function addRegisterRow(
  schedule: Schedule,
  kind: RegisterKind,
  id: string,
  selectedId: string | null,
): Schedule {
  const values: Record<string, string> = {};
  // Of several projects that are open as one, the row stays with this one when it is taken off the activity.
  const key = rowMember(schedule, { id, activityId: selectedId, values });
  const member = schedule.projects?.find((one) => one.key === key);
  if (member) values.Project = member.code;
  // A threshold watches many activities.
  const activityId = kind === 'thresholds' ? null : selectedId;
  return withRows(schedule, kind, [...(schedule.registers?.[kind] ?? []), { id, activityId, values }]);
}

export function removeRegisterRow(schedule: Schedule, kind: RegisterKind, id: string): Schedule {
  const rows = schedule.registers?.[kind] ?? [];
  const others = rows.filter((row) => row.id !== id);
  return others.length === rows.length ? schedule : withRows(schedule, kind, others);
}

/** The schedule with one row of a register changed; the very same schedule when the change gives the row back. */
export function changeRegisterRow(
  schedule: Schedule,
  kind: RegisterKind,
  id: string,
  change: (row: RegisterRow) => RegisterRow,
): Schedule {
  const rows = schedule.registers?.[kind] ?? [];
  const place = rows.findIndex((row) => row.id === id);
  const changed = place < 0 ? undefined : change(rows[place]);
  if (!changed || changed === rows[place]) return schedule;
  return withRows(schedule, kind, rows.with(place, changed));
}

function withRows(schedule: Schedule, kind: RegisterKind, rows: RegisterRow[]): Schedule {
  return { ...schedule, registers: { ...schedule.registers, [kind]: rows } };
}
