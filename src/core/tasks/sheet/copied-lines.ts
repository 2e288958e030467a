import { groupedBy } from '../../../basics/grouping';
import type { RowRef } from '../../edits/row-places';

/** A line of a list that goes to a spreadsheet or comes from there. */
export interface SheetLine {
  /** The task ID. */
  number: string;
  name: string;
  /** What stands under each title, where anything does. */
  texts: ReadonlyMap<string, string>;
}

/** A line that the project has given out, or has taken in before. */
export interface CopiedLine extends SheetLine {
  /** The row that it is about; null where there was none. */
  row: RowRef | null;
}

/** For each line of a list the copied one that it was, and how much they are alike together. */
export interface Origins {
  origins: readonly (CopiedLine | undefined)[];
  alike: number;
}

/** The rows of a list, each with the texts that stand in its columns. */
export function sheetLines(
  titles: readonly string[],
  columns: readonly ({ key: string } | undefined)[],
  rows: readonly (readonly string[])[],
): SheetLine[] {
  const [idAt, nameAt] = ['id', 'name'].map((key) => columns.findIndex((column) => column?.key === key));
  return rows.map((cells) => ({
    number: cells[idAt]?.trim() ?? '',
    name: cells[nameAt]?.trim() ?? '',
    texts: new Map(titles.flatMap((title, at) => (cells[at]?.trim() ? [[title, cells[at].trim()]] : []))),
  }));
}

/**
 * Finds out what the lines of a list were when they were copied. In the spreadsheet, a line may have got the name or the ID of
 * another, so those find each other first that are most alike.
 */
export function originsIn(
  copied: readonly CopiedLine[],
  titles: readonly string[],
  lines: readonly SheetLine[],
): Origins {
  const untouched = groupedBy(copied, textOf);
  const origins = lines.map((line) => untouched.get(textOf(line))?.shift());
  const taken = new Set(origins);
  const left = copied.filter((line) => !taken.has(line));
  const [byNumber, byName] = [groupedBy(left, ({ number }) => number), groupedBy(left, ({ name }) => name)];
  const pairs = lines.flatMap((line, place) => {
    if (origins[place]) return [];
    const candidates = [...fewOrNone(byNumber.get(line.number)), ...fewOrNone(byName.get(line.name))];
    return candidates.map((was) => ({ place, was, ...comparison(line, was, titles) }));
  });
  for (const { place, was, isSame } of pairs.sort((one, other) => other.alike - one.alike)) {
    if (origins[place] || taken.has(was) || !(isSame || was.number === lines[place].number)) continue;
    origins[place] = was;
    taken.add(was);
  }
  const found = lines.map((line, place) => origins[place] && comparison(line, origins[place], titles));
  // A line that has no more than the ID of a copied one is that only among others that are the same. Below them, it is new.
  const isCopy = found.filter((one) => one?.isSame).length * 2 >= found.filter(Boolean).length;
  const last = isCopy ? found.findLastIndex((one) => one?.isSame) : -1;
  return {
    origins: origins.map((was, place) => (place > last ? undefined : was)),
    alike: found.slice(0, last + 1).reduce((sum, one) => sum + (one?.alike ?? 0), 0),
  };
}

/**
 * Whether a line has still the ID and the name of a copied one, or else at least half of what stood there; and how many cells are
 * alike, less those that are not. There the name counts for three: new work may well have the ID, the mode and the duration of
 * another row.
 */
function comparison(line: SheetLine, was: SheetLine, titles: readonly string[]): { isSame: boolean; alike: number } {
  const isNamesake = line.name === was.name;
  const isKnown = isNamesake && line.number === was.number;
  const told = titles.filter((title) => was.texts.has(title) && (line.texts.has(title) || !isKnown));
  const kept = told.filter((title) => line.texts.get(title) === was.texts.get(title)).length;
  return { isSame: isKnown || kept * 2 >= told.length, alike: kept * 2 - told.length + (isNamesake ? 2 : -2) };
}

const textOf = ({ texts }: SheetLine) => [...texts].join('\t');

/** What more lines than this have in common tells nothing of them. */
const few = 20;
const fewOrNone = (lines: readonly CopiedLine[] = []) => (lines.length > few ? [] : lines);
