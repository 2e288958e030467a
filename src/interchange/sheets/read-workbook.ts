import type { Steps } from '../../basics/steps';
import { openWorkbook, readPartInSteps, relationsInSteps, type WorkbookParts } from './workbook-parts';

/** What its sheets say only by number, and where they lie. */
export interface Workbook {
  parts: WorkbookParts;
  sheets: readonly WorkbookSheet[];
  /** The texts of cells, most of which several cells share. */
  texts: readonly string[];
  numberStyles: readonly NumberStyle[];
  /** The program or the person that made it first. Whoever saves it again leaves that as it is. */
  creator: string;
  /** Days are counted from the beginning of 1904, as they once were on the Macintosh. */
  countsFrom1904: boolean;
}

export interface WorkbookSheet {
  name: string;
  path: string;
}

/** How the number in a cell is meant, or the unit that stands behind it; null for a plain one. */
type NumberStyle = 'date' | 'percent' | 'd' | 'h' | '%' | null;

/** Reads all of a workbook but its cells. Throws a sentence for the planner when the file is none or is damaged. */
export function* readWorkbookInSteps(bytes: Uint8Array): Steps<Workbook> {
  const parts = openWorkbook(bytes);
  const ofFile = yield* relationsInSteps(parts, '');
  const [book = ''] = ofFile.flatMap(({ type, path }) =>
    type === 'officeDocument' && path.endsWith('.xml') ? path : [],
  );
  const relations = book === '' ? [] : yield* relationsInSteps(parts, book);
  const pathOf = (wanted: string) => relations.find(({ type }) => type === wanted)?.path ?? '';
  const sheets: WorkbookSheet[] = [];
  let countsFrom1904 = false;
  yield* readPartInSteps(parts, book, {
    open(name, attributes) {
      if (name === 'workbookPr') countsFrom1904 = /^(1|true)$/.test(attributes.date1904);
      if (name !== 'sheet') return;
      const reference = Object.keys(attributes).find((key) => key.endsWith(':id')) ?? '';
      const sheet = relations.find(({ id }) => id === attributes[reference]);
      // A chart, too, can take a whole sheet.
      if (sheet?.type === 'worksheet') sheets.push({ name: attributes.name, path: sheet.path });
    },
  });
  if (sheets.length === 0) throw new Error(notWorkbook);
  const numberStyles = yield* readNumberStyles(parts, pathOf('styles'));
  const texts = yield* readSharedTexts(parts, pathOf('sharedStrings'));
  const creator = yield* readCreator(parts, ofFile.find(({ type }) => type === 'core-properties')?.path ?? '');
  return { parts, sheets, texts, numberStyles, creator, countsFrom1904 };
}

export const notWorkbook = 'It is no Excel workbook (.xlsx). Open it in a spreadsheet program and save it as one.';

function* readCreator(parts: WorkbookParts, path: string): Steps<string> {
  let creator = '';
  let isOpen = false;
  yield* readPartInSteps(parts, path, {
    open: (name) => {
      isOpen = name === 'creator';
    },
    text: (more) => {
      if (isOpen) creator += more;
    },
    close: () => {
      isOpen = false;
    },
  });
  return creator;
}

function* readSharedTexts(parts: WorkbookParts, path: string): Steps<string[]> {
  const texts: string[] = [];
  const text = new TextCollector();
  yield* readPartInSteps(parts, path, {
    open: (name) => text.open(name),
    text: (more) => text.add(more),
    close(name) {
      text.close(name);
      if (name === 'si') texts.push(text.take() ?? '');
    },
  });
  return texts;
}

/** Joins the runs of a text, which may differ in their look, without the readings that stand above Japanese words. */
export class TextCollector {
  #text: string | null = null;
  #isOpen = false;
  #isReading = false;

  open(name: string): void {
    if (name === 'rPh') this.#isReading = true;
    this.#isOpen = !this.#isReading && (name === 't' || name === 'v');
    if (this.#isOpen) this.#text ??= '';
  }

  add(more: string): void {
    if (this.#isOpen) this.#text += more;
  }

  close(name: string): void {
    if (name === 'rPh') this.#isReading = false;
    this.#isOpen = false;
  }

  /** The text since the last call; null when there was none, not even an empty one. */
  take(): string | null {
    // Characters that XML cannot hold are written by their code.
    const text = this.#text?.replace(/_x([\da-f]{4})_/gi, (_, code) => String.fromCharCode(Number.parseInt(code, 16)));
    this.#text = null;
    return text ?? null;
  }
}

function* readNumberStyles(parts: WorkbookParts, path: string): Steps<NumberStyle[]> {
  const formats = new Map<string, string>();
  const styles: NumberStyle[] = [];
  let isOfCells = false;
  yield* readPartInSteps(parts, path, {
    open(name, { numFmtId, formatCode }) {
      if (name === 'numFmt') formats.set(numFmtId, formatCode);
      if (name === 'cellXfs') isOfCells = true;
      if (name === 'xf' && isOfCells) styles.push(numberStyle(Number(numFmtId), formats.get(numFmtId)));
    },
    close(name) {
      if (name === 'cellXfs') isOfCells = false;
    },
  });
  return styles;
}

function numberStyle(id: number, format = ''): NumberStyle {
  const unit = /^General(?:"([dh%])"|\\([dh%]))$/.exec(format);
  if (unit) return (unit[1] ?? unit[2]) as NumberStyle;
  // Quoted words, single letters behind a sign, colours and currencies say nothing of the kind of number.
  const signs = format.replace(/"[^"]*"|\\.|_.|\*.|\[[^[\]]*\]/g, '');
  if (id === 9 || id === 10 || signs.includes('%')) return 'percent';
  return isBuiltInDate(id) || /[dmyhs]/i.test(signs) ? 'date' : null;
}

/** These formats stand in no file. */
function isBuiltInDate(id: number): boolean {
  return (id >= 14 && id <= 22) || (id >= 27 && id <= 36) || (id >= 45 && id <= 47) || (id >= 50 && id <= 58);
}
