import { changedFields } from '../../basics/unchanged';
import type { RegisterKind, RegisterRow, Schedule } from '../schedule/schedule';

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
  return { ...schedule, registers: { ...schedule.registers, [kind]: rows.with(place, changed) } };
}

/** Whether two states of a project differ in their registers alone. Issues, documents and the like move no date. */
export function onlyRegistersDiffer(before: Schedule, after: Schedule): boolean {
  const fields = changedFields(before, after);
  return fields.length === 1 && fields[0] === 'registers';
}
