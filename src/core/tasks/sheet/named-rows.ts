import { compareNatural, nameOrCode } from '../../../basics/texts';
import type { RowRef } from '../../edits/row-places';
import { counterparts, sameElements } from '../../schedule/counterparts';
import { byId } from '../../schedule/lookups';
import type { OutlineRow } from '../../schedule/outline';
import { sameWork } from '../../schedule/same-work';
import type { Schedule } from '../../schedule/schedule';
import { currentOutlineRows } from '../outline/outline-rows';

/** What a line from a spreadsheet calls its task or summary task; either may be empty. */
interface NamedLine {
  /** The task ID. */
  number: string;
  name: string;
}

interface NamedRows {
  /** The row of the outline that each line is about; undefined where there is none. */
  rows: (RowRef | undefined)[];
  /** Whether task IDs have passed on since the lines were copied. */
  areNumberedAnew: boolean;
}

/** Finds the rows that lines from a spreadsheet are about. Those that were copied from a known state have the IDs of then. */
export function rowsNamed(schedule: Schedule, lines: readonly NamedLine[], copied: Schedule | null): NamedRows {
  return copied ? rowsAsCopied(schedule, lines, copied) : rowsByNames(schedule, lines);
}

function rowsAsCopied(schedule: Schedule, lines: readonly NamedLine[], copied: Schedule): NamedRows {
  const [before, now] = [copied, schedule].map(currentOutlineRows);
  const idNow = ({ kind, id }: OutlineRow) => {
    if (copied.updatedAt === schedule.updatedAt) return id;
    return kind === 'wbs' ? sameElements(copied, schedule).get(id) : counterparts(copied, schedule).get(id)?.id;
  };
  const rowsThen = new Map(before.map((row, place) => [String(place + 1), row]));
  const present = byId(now);
  return {
    rows: lines.map(({ number }) => {
      const row = rowsThen.get(number);
      return row && present.get(idNow(row) ?? '');
    }),
    areNumberedAnew: before.some((row, place) => present.has(idNow(row) ?? '') && now[place]?.id !== idNow(row)),
  };
}

/** An inserted row has moved all IDs below it, and a name may have been changed in the spreadsheet, so both are asked. */
function rowsByNames(schedule: Schedule, lines: readonly NamedLine[]): NamedRows {
  // In groups a task has several lines. Tasks of one name are told apart by their order, which sorting may have changed.
  const named = [...new Map(lines.map((line) => [keyOf(line), line]))].sort(([a], [b]) => compareNatural(a, b));
  const rows = currentOutlineRows(schedule);
  const names = rows.map((row) => nameOf(schedule, row));
  const { places } = sameWork(
    named.map(([, { number, name }]) => ({ name, numbers: [number || undefined] })),
    names.map((name, place) => ({ name, numbers: [String(place + 1)] })),
  );
  const pairs = named.map(([key, { number, name }], at) => {
    const place = places[at];
    const isNamed = place >= 0 && (name === '' || name === names[place]);
    return { key, row: rows[place], isNamed, hasMoved: isNamed && number !== '' && number !== String(place + 1) };
  });
  // Another name was given in the spreadsheet only if no row has moved since; else the line is about one that is gone.
  const areNumberedAnew = pairs.some(({ hasMoved }) => hasMoved);
  const haveStayed = !areNumberedAnew && pairs.some(({ isNamed }) => isNamed);
  const found = new Map(pairs.map(({ key, row, isNamed }) => [key, isNamed || haveStayed ? row : undefined]));
  return { rows: lines.map((line) => found.get(keyOf(line))), areNumberedAnew };
}

function nameOf(schedule: Schedule, row: OutlineRow): string {
  return (row.kind === 'wbs' ? nameOrCode(byId(schedule.wbs).get(row.id)!) : row.activity.name).trim();
}

function keyOf({ number, name }: NamedLine): string {
  return number || name;
}
