import { compareNatural, nameOrCode } from '../../../basics/texts';
import type { RowRef } from '../../edits/row-places';
import { sameWork } from '../../schedule/counterparts';
import { byId } from '../../schedule/lookups';
import type { Schedule } from '../../schedule/schedule';
import { currentOutlineRows } from '../outline/outline-rows';

/** What a line from a spreadsheet calls its task or summary task; either may be empty. */
interface NamedLine {
  /** The task ID. */
  number: string;
  name: string;
}

/**
 * The row of the outline that each line is about; undefined where there is none. An inserted row has moved all IDs below it, and
 * a name may have been changed in the spreadsheet, so both are asked.
 */
export function rowsNamed(schedule: Schedule, lines: readonly NamedLine[]): (RowRef | undefined)[] {
  // In groups a task has several lines. Tasks of one name are told apart by their order, which sorting may have changed.
  const named = [...new Map(lines.map((line) => [keyOf(line), line]))].sort(([a], [b]) => compareNatural(a, b));
  const rows = currentOutlineRows(schedule);
  const { places } = sameWork(
    named.map(([, { number, name }]) => ({ name, numbers: [number || undefined] })),
    rows.map((row, place) => ({
      name: (row.kind === 'wbs' ? nameOrCode(byId(schedule.wbs).get(row.id)!) : row.activity.name).trim(),
      numbers: [String(place + 1)],
    })),
  );
  const found = new Map(named.map(([key], at) => [key, rows[places[at]]]));
  return lines.map((line) => found.get(keyOf(line)));
}

function keyOf({ number, name }: NamedLine): string {
  return number || name;
}
