import { compareNatural, nameOrCode } from '../../../basics/texts';
import type { RowRef } from '../../edits/row-places';
import { counterparts, sameElements } from '../../schedule/counterparts';
import { byId } from '../../schedule/lookups';
import type { OutlineRow } from '../../schedule/outline';
import { sameWork } from '../../schedule/same-work';
import type { Schedule } from '../../schedule/schedule';
import type { PastedRow } from '../cells/pasted-rows';
import { currentOutlineRows, rowNumberMaps } from '../outline/outline-rows';
import type { CopiedLine, SheetLine } from './copied-lines';

/** What a line from a spreadsheet calls its task or summary task; either may be empty. */
type NamedLine = Pick<SheetLine, 'number' | 'name'>;

/** A known list that lines come back from. */
interface Copy {
  /** The project as it was then. */
  schedule: Schedule;
  hasOtherIds?: boolean;
  /** What each line was; none for one that the copy lacks. */
  origins: readonly (Pick<CopiedLine, 'row'> | undefined)[];
}

interface NamedRows {
  /** What each line goes into. */
  rows: Into[];
  /** Whether tasks have other IDs than the lines say, also in lists of predecessors. */
  areNumberedAnew: boolean;
}

type Into = PastedRow['into'];

/**
 * Finds the rows that lines from a spreadsheet are about. A line without a row is a new task in a plan that has none yet, and
 * below all lines that were copied. Any other may be about a task that was deleted here.
 */
export function rowsNamed(schedule: Schedule, lines: readonly NamedLine[], copy: Copy | null): NamedRows {
  const rows = copy ? rowsAsCopied(schedule, lines, copy) : rowsByNames(schedule, lines);
  const haveMoved = copy !== null && (copy.hasOtherIds || haveRowsMoved(copy.schedule, schedule));
  return { rows, areNumberedAnew: haveMoved || haveOtherIds(schedule, lines, rows) };
}

function rowsAsCopied(schedule: Schedule, lines: readonly NamedLine[], { schedule: copied, origins }: Copy): Into[] {
  const rowsThen = currentOutlineRows(copied);
  const found = new Set(origins.map((was) => was?.row?.id));
  const known = lines.map(({ number, name }, place) => {
    const was = origins[place];
    if (was) return was.row;
    // Another copy may have had the row.
    const row = rowsThen[Number(number) - 1];
    return row && !found.has(row.id) && nameOf(copied, row) === name ? row : undefined;
  });
  const lastKnown = known.findLastIndex((row) => row !== undefined);
  const rows = currentOutlineRows(schedule);
  const present = byId(rows);
  const idNow = idsNow(copied, schedule);
  return lines.map((line, place): Into => {
    const row = known[place];
    // A task that has become a summary task has another id.
    const atNumber = rows[Number(line.number) - 1];
    const renewed = atNumber && nameOf(schedule, atNumber) === line.name ? atNumber : undefined;
    return (row && (present.get(idNow(row) ?? '') ?? renewed)) ?? newRow(schedule, line, place > lastKnown);
  });
}

/** Gives the id that a row of a copied state has in the project. */
export function idsNow(copied: Schedule, schedule: Schedule): (row: RowRef) => string | undefined {
  return ({ kind, id }) => {
    if (copied.updatedAt === schedule.updatedAt) return id;
    return kind === 'wbs' ? sameElements(copied, schedule).get(id) : counterparts(copied, schedule).get(id)?.id;
  };
}

function haveRowsMoved(copied: Schedule, schedule: Schedule): boolean {
  const now = currentOutlineRows(schedule);
  const present = byId(now);
  const idNow = idsNow(copied, schedule);
  return currentOutlineRows(copied).some((row, place) => {
    const id = idNow(row);
    return present.has(id ?? '') && now[place]?.id !== id;
  });
}

/** New tasks come below all others. */
function haveOtherIds(schedule: Schedule, lines: readonly NamedLine[], rows: readonly Into[]): boolean {
  const outline = currentOutlineRows(schedule);
  const numbers = rowNumberMaps(outline);
  let last = outline.length;
  return lines.some(({ number }, place) => {
    const row = rows[place];
    const id = row === 'a new task' ? ++last : row && numbers[row.kind].get(row.id);
    return id !== null && number !== '' && number !== String(id);
  });
}

/** An inserted row has moved all IDs below it, and a name may have been changed in the spreadsheet, so both are asked. */
function rowsByNames(schedule: Schedule, lines: readonly NamedLine[]): Into[] {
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
  const haveStayed = !pairs.some(({ hasMoved }) => hasMoved) && pairs.some(({ isNamed }) => isNamed);
  const found = new Map(pairs.map(({ key, row, isNamed }) => [key, isNamed || haveStayed ? row : undefined]));
  return lines.map((line) => found.get(keyOf(line)) ?? newRow(schedule, line));
}

function newRow({ activities }: Schedule, { name }: NamedLine, isBelowCopied = false): Into {
  return name !== '' && (isBelowCopied || activities.length === 0) ? 'a new task' : null;
}

function nameOf(schedule: Schedule, row: OutlineRow): string {
  return (row.kind === 'wbs' ? nameOrCode(byId(schedule.wbs).get(row.id)!) : row.activity.name).trim();
}

function keyOf({ number, name }: NamedLine): string {
  return number || name;
}
