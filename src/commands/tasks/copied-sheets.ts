import type { RowRef } from '../../core/edits/row-places';
import type { Schedule } from '../../core/schedule/schedule';
import { type CopiedLine, type Origins, originsIn, type SheetLine } from '../../core/tasks/sheet/copied-lines';
import { idsNow } from '../../core/tasks/sheet/named-rows';
import { projectStore } from '../../state/project-store';
import { workIn } from '../../state/unsaved-work';

/*
 * Rows that were copied to a spreadsheet come back from there with most cells as they were. Once a list has been pasted, it is
 * like a copy that was made at that moment.
 */

interface CopiedSheet {
  schedule: Schedule;
  lines: readonly CopiedLine[];
  /** The rows had other IDs than the lines say even then. */
  hasOtherIds?: boolean;
  /** For a list that was pasted, the copy that it has replaced, and the work in all states before: undo leads back there. */
  pasted?: { copy: WeakRef<CopiedSheet> | null; before: readonly object[] };
}

type ReturnedSheet = CopiedSheet & Origins & { copy: CopiedSheet };

/** The last ones of a session with a project, the newest first. */
let copies: { sheets: readonly CopiedSheet[]; session: number } = { sheets: [], session: 0 };
const mostCopies = 10;

/** Remembers rows of the open project that go to a spreadsheet. */
export function keepCopy(sheet: Omit<CopiedSheet, 'schedule'>): void {
  const { schedule, session } = projectStore.getState();
  if (!schedule) return;
  const earlier = copies.session === session ? copies.sheets : [];
  copies = { sheets: [{ ...sheet, schedule }, ...earlier].slice(0, mostCopies), session };
}

/** Remembers a list that the open project has just taken in. Where it was a part of a copy, the rest stays as it was there. */
export function keepPasted(list: readonly CopiedLine[], hasOtherIds: boolean, returned: ReturnedSheet | null): void {
  const before = projectStore.getState().past.map(({ work }) => work);
  // Titles that the list lacks by now may come back as well.
  const lines = list.map((line, place) => {
    const was = returned?.origins[place];
    return was ? { ...line, texts: new Map([...was.texts, ...line.texts]) } : line;
  });
  const others = returned ? linesLeftOut(returned) : [];
  keepCopy({
    lines: [...lines, ...others],
    hasOtherIds,
    pasted: { copy: returned && new WeakRef(returned.copy), before },
  });
}

/** The lines of a copy that have not come back, with their rows as these are known now. */
function linesLeftOut({ copy, origins }: ReturnedSheet): CopiedLine[] {
  const back = new Set(origins);
  const idNow = idsNow(copy.schedule, projectStore.getState().schedule!);
  const rowNow = (row: RowRef) => ({ ...row, id: idNow(row) ?? '' });
  return copy.lines.filter((line) => !back.has(line)).map((line) => ({ ...line, row: line.row && rowNow(line.row) }));
}

/** Finds the copy that a list comes back from: the one that is most like it, of several the one with the fewest other lines. */
export function copyBehind(titles: readonly string[], lines: readonly SheetLine[]): ReturnedSheet | null {
  const found = copiesNow().map((copy) => ({ ...copy, copy, ...originsIn(copy.lines, titles, lines) }));
  const [best] = found
    .filter(({ origins }) => origins.some(Boolean))
    .sort((one, other) => other.alike - one.alike || one.lines.length - other.lines.length);
  return best ?? null;
}

function copiesNow(): readonly CopiedSheet[] {
  const { schedule, past, session } = projectStore.getState();
  if (!schedule || copies.session !== session) return [];
  const states = new Set([workIn(schedule), ...past.map(({ work }) => work)]);
  const sheets = copies.sheets.filter(
    (sheet) => states.has(workIn(sheet.schedule)) || !sheet.pasted?.before.some((work) => states.has(work)),
  );
  const replaced = new Set(sheets.map(({ pasted }) => pasted?.copy?.deref()));
  return sheets.filter((sheet) => !replaced.has(sheet));
}
