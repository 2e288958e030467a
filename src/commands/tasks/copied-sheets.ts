import type { Schedule } from '../../core/schedule/schedule';
import { columnByKey } from '../../core/tasks/sheet/columns';
import { projectStore } from '../../state/project-store';

/** What a spreadsheet has got: the task IDs there are those of then, and most cells come back as they were. */
export interface CopiedSheet {
  schedule: Schedule;
  titles: readonly string[];
  /** The texts under these, by task ID. */
  rows: ReadonlyMap<string, readonly string[]>;
}

/** The last ones of a session with a project, the newest first. */
let copies: { sheets: readonly CopiedSheet[]; session: number } = { sheets: [], session: 0 };
const mostCopies = 10;

const idPlace = (titles: readonly string[]) => titles.indexOf(columnByKey('id')!.label);

/** Remembers rows of the open project that go to a spreadsheet. */
export function keepCopy(titles: readonly string[], texts: readonly (readonly string[])[]): void {
  const { schedule, session } = projectStore.getState();
  const idAt = idPlace(titles);
  if (!schedule || idAt < 0) return;
  const earlier = copies.session === session ? copies.sheets : [];
  const rows = new Map(texts.map((row) => [row[idAt], row]));
  copies = { sheets: [{ schedule, titles, rows }, ...earlier].slice(0, mostCopies), session };
}

/** The copy that rows come back from: at least half of their cells are as they were in it. */
export function sheetAsCopied(titles: readonly string[], rows: readonly (readonly string[])[]): CopiedSheet | null {
  if (copies.session !== projectStore.getState().session) return null;
  const idAt = idPlace(titles);
  const cells = rows
    .flatMap((row) => row.map((text, at) => ({ id: row[idAt]?.trim() ?? '', title: titles[at], text: text.trim() })))
    .filter(({ text }) => text !== '');
  const counted = copies.sheets.map((sheet) => {
    return { sheet, alike: cells.filter(({ id, title, text }) => copiedText(sheet, id, title) === text).length };
  });
  const [best] = counted.sort((one, other) => other.alike - one.alike);
  return best && best.alike * 2 >= cells.length ? best.sheet : null;
}

/** What a task had in a column when it was copied. */
export function copiedText({ rows, titles }: CopiedSheet, id: string, title: string): string | undefined {
  return rows.get(id)?.[titles.indexOf(title)]?.trim();
}
