import { groupedBy } from '../../../basics/grouping';
import { compareNatural, nameOrCode } from '../../../basics/texts';
import { counterparts, sameElements } from '../../schedule/counterparts';
import { byId } from '../../schedule/lookups';
import type { OutlineRow } from '../../schedule/outline';
import { sameWork } from '../../schedule/same-work';
import type { Schedule } from '../../schedule/schedule';
import type { PastedRow } from '../cells/pasted-rows';
import { currentOutlineRows, rowNumberMaps } from '../outline/outline-rows';

/** What a line from a spreadsheet calls its task or summary task; either may be empty. */
interface NamedLine {
  /** The task ID. */
  number: string;
  name: string;
  /** The task ID with which it was copied; null for a line that the copy lacks. */
  copiedAs?: string | null | undefined;
}

interface NamedRows {
  /** What each line goes into. */
  rows: Into[];
  /** Whether tasks have other IDs than the lines say, also in lists of predecessors. */
  areNumberedAnew: boolean;
}

type Into = PastedRow['into'];

/**
 * Finds the rows that lines from a spreadsheet are about. Those that were copied from a known state have the IDs of then. A line
 * without a row is a new task in a plan that has none yet, and below all lines that were copied. Any other may be about a task
 * that was deleted here.
 */
export function rowsNamed(schedule: Schedule, lines: readonly NamedLine[], copied: Schedule | null): NamedRows {
  const rows = copied ? rowsAsCopied(schedule, lines, copied) : rowsByNames(schedule, lines);
  const haveMoved = copied !== null && haveRowsMoved(copied, schedule);
  return { rows, areNumberedAnew: haveMoved || haveOtherIds(schedule, lines, rows) };
}

function rowsAsCopied(schedule: Schedule, lines: readonly NamedLine[], copied: Schedule): Into[] {
  const [before, now] = [copied, schedule].map(currentOutlineRows);
  const idNow = idsNow(copied, schedule);
  const rowsThen = new Map(before.map((row, place) => [String(place + 1), row]));
  const copies = new Set(lines.map(({ copiedAs }) => copiedAs));
  const known = lines.map(({ number, name, copiedAs }) => {
    if (copiedAs != null) return rowsThen.get(copiedAs);
    // Another copy may have had the row.
    const row = copies.has(number) ? undefined : rowsThen.get(number);
    return row && nameOf(copied, row) === name ? row : undefined;
  });
  const lastKnown = known.findLastIndex((row) => row !== undefined);
  const present = byId(now);
  const idsThen = new Set(before.map(idNow));
  const addedSince = groupedBy(
    now.filter(({ id }) => !idsThen.has(id)),
    (row) => nameOf(schedule, row),
  );
  return lines.map((line, place): Into => {
    const row = known[place];
    // A new line may have come back before.
    const found = (row && present.get(idNow(row) ?? '')) ?? addedSince.get(line.name)?.shift();
    return found ?? newRow(schedule, line, place > lastKnown);
  });
}

/** Gives the id that a row of a copied state has in the project. */
function idsNow(copied: Schedule, schedule: Schedule): (row: OutlineRow) => string | undefined {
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
