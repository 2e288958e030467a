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
