import { compareNatural, nameOrCode } from '../../../basics/texts';
import type { RowRef } from '../../edits/row-places';
import { byId } from '../../schedule/lookups';
import { sameWork } from '../../schedule/same-work';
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
  const called = rows.map((row) =>
    (row.kind === 'wbs' ? nameOrCode(byId(schedule.wbs).get(row.id)!) : row.activity.name).trim(),
  );
  const { places } = sameWork(
    named.map(([, { number, name }]) => ({ name, numbers: [number || undefined] })),
    called.map((name, place) => ({ name, numbers: [String(place + 1)] })),
  );
  const pairs = named.map(([key, { number, name }], at) => {
    const place = places[at];
    return {
      key,
      row: rows[place],
      isNamed: name === '' || name === called[place],
      isInPlace: number === `${place + 1}`,
    };
  });
  // Another name was given in the spreadsheet only if no row has moved since; else this is about one that is gone.
  const sure = pairs.filter(({ row, isNamed }) => row && isNamed);
  const haveStayed = sure.length > 0 && sure.every(({ isInPlace }) => isInPlace);
  const found = new Map(pairs.map(({ key, row, isNamed }) => [key, isNamed || haveStayed ? row : undefined]));
  return lines.map((line) => found.get(keyOf(line)));
}

function keyOf({ number, name }: NamedLine): string {
  return number || name;
}
