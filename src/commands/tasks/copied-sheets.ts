import { countedBy, groupedBy } from '../../basics/grouping';
import type { Schedule } from '../../core/schedule/schedule';
import { columnByKey } from '../../core/tasks/sheet/columns';
import { projectStore } from '../../state/project-store';
import { workIn } from '../../state/unsaved-work';

/*
 * Rows that were copied to a spreadsheet come back from there with the task IDs of then, and with most cells as they were.
 */

interface CopiedSheet {
  schedule: Schedule;
  titles: readonly string[];
  /** The texts under these, by task ID. */
  rows: ReadonlyMap<string, readonly string[]>;
  /** How many lines a task has, by its ID: in groups there may be several. */
  times: ReadonlyMap<string, number>;
}

type Lines = readonly (readonly string[])[];

/** The last ones of a session with a project, the newest first. */
let copies: { sheets: readonly CopiedSheet[]; session: number } = { sheets: [], session: 0 };
const mostCopies = 10;
/** The copies as they were when lines came back, by the work that was in the project then: undo leads there. */
const copiesBefore = new WeakMap<object, readonly CopiedSheet[]>();

/** Remembers rows of the open project that go to a spreadsheet. */
export function keepCopy(titles: readonly string[], texts: Lines): void {
  const { schedule, session } = projectStore.getState();
  const idAt = titles.indexOf(titleOf('id'));
  if (!schedule || idAt < 0) return;
  const earlier = copiesNow();
  copiesBefore.delete(workIn(schedule));
  const rows = new Map(texts.map((row) => [row[idAt], row]));
  const times = countedBy(texts, (row) => row[idAt]);
  copies = { sheets: [{ schedule, titles, rows, times }, ...earlier].slice(0, mostCopies), session };
}

/** Rows that come back, and the project from which they were copied. */
interface ReturnedLines {
  schedule: Schedule;
  lines: {
    /** The task ID that the row had then; null for one that was added in the spreadsheet. */
    id: string | null;
    /** The texts, but for those that nobody has changed there: what has changed here since stays. */
    edited: string[];
  }[];
  /** Remembers that the project has got the texts. */
  keep: () => void;
}

/** Finds the copy that rows come back from; null where less than half of their cells are as they were in any. */
export function linesSinceCopy(titles: readonly string[], lines: Lines): ReturnedLines | null {
  const { schedule, session } = projectStore.getState();
  const sheets = copiesNow();
  const fits = sheets.map((sheet) => {
    const known = lines.flatMap((line) => line.map((text, at) => ({ text, was: copiedText(sheet, titles, line, at) })));
    const cells = known.filter(({ text, was }) => text.trim() !== '' && was !== undefined);
    return { sheet, cells: cells.length, alike: cells.filter(({ text, was }) => text.trim() === was).length };
  });
  const [best] = fits.sort((one, other) => other.alike - one.alike);
  if (!best || best.alike === 0 || best.alike * 2 < best.cells) return null;
  const { sheet } = best;
  const ids = copiedIds(sheet, titles, lines);
  return {
    schedule: sheet.schedule,
    lines: lines.map((line, place) => {
      const was = textsUnder(sheet, titles, ids[place]);
      return { id: ids[place], edited: line.map((text, at) => (text.trim() === was[at] ? '' : text)) };
    }),
    keep: () => {
      const pasted = new Map(ids.map((id, place) => [id, lines[place]]));
      const rows = new Map(
        Array.from(sheet.rows, ([id, row]) => {
          const line = pasted.get(id);
          const now = (title: string, old: string) =>
            title === titleOf('id') ? old : (line?.[titles.indexOf(title)] ?? old);
          return [id, row.map((old, at) => now(sheet.titles[at], old))];
        }),
      );
      copiesBefore.set(workIn(schedule!), sheets);
      copies = { session, sheets: sheets.map((one) => (one === sheet ? { ...sheet, rows } : one)) };
    },
  };
}

function copiesNow(): readonly CopiedSheet[] {
  const { schedule, session } = projectStore.getState();
  if (!schedule || copies.session !== session) return [];
  return copiesBefore.get(workIn(schedule)) ?? copies.sheets;
}

/**
 * The copied row that each line is about. A line may have got the name of another row, and one that was inserted the ID of
 * another, so the other cells decide between the two.
 */
function copiedIds(sheet: CopiedSheet, titles: readonly string[], lines: Lines): (string | null)[] {
  const [idAt, nameAt] = [titleOf('id'), titleOf('name')].map((title) => titles.indexOf(title));
  const nameOf = (id: string) => textsUnder(sheet, titles, id)[nameAt];
  const idsByName = groupedBy([...sheet.rows.keys()], nameOf);
  const countAlike = (line: readonly string[], id: string) => {
    const was = textsUnder(sheet, titles, id);
    return line.filter((text, at) => at !== idAt && at !== nameAt && text.trim() === was[at]).length;
  };
  const claims = lines.map((line): string | null => {
    const byId = sheet.rows.has(line[idAt]?.trim() ?? '') ? line[idAt].trim() : null;
    const namesakes = (line[nameAt]?.trim() && idsByName.get(line[nameAt].trim())) || [];
    if (namesakes.length !== 1 || byId === namesakes[0]) return byId;
    return byId !== null && countAlike(line, byId) > countAlike(line, namesakes[0]) ? byId : namesakes[0];
  });
  // A line that was duplicated for new work has the ID of its original, or at least its name.
  const nearness = (line: number, id: string) =>
    (lines[line][nameAt]?.trim() === nameOf(id) ? 2 : 0) + (lines[line][idAt]?.trim() === id ? 1 : 0);
  const copied = new Set<number>();
  for (const [id, claimants] of groupedBy([...lines.keys()], (place) => claims[place])) {
    if (id === null) continue;
    const nearest = claimants.toSorted((one, other) => nearness(other, id) - nearness(one, id));
    for (const place of nearest.slice(0, sheet.times.get(id))) copied.add(place);
  }
  return claims.map((id, place) => (copied.has(place) ? id : null));
}

const titleOf = (key: string) => columnByKey(key)!.label;

/** What a row had under some titles when it was copied. */
function textsUnder({ rows, titles: copied }: CopiedSheet, titles: readonly string[], id: string | null) {
  const row = rows.get(id ?? '');
  return titles.map((title) => row?.[copied.indexOf(title)]?.trim());
}

function copiedText(sheet: CopiedSheet, titles: readonly string[], line: readonly string[], at: number) {
  const id = line[titles.indexOf(titleOf('id'))]?.trim() ?? '';
  return sheet.rows.get(id)?.[sheet.titles.indexOf(titles[at])]?.trim();
}
