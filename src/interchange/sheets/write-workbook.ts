import { sum } from '../../basics/numbers';
import { type Steps, stages } from '../../basics/steps';
import { dayMs } from '../../basics/time';
import { longestText } from '../../core/fields/sheet-values';
import { looksLikeFormula } from '../csv';
import { escapeXml } from '../xml';
import { zipTexts } from '../zip';
import { type CellKind, type CellLook, styleOf } from './cell-styles';
import { fixedParts, sheetPath, xmlHead } from './workbook-frame';

export interface SheetColumn {
  title: string;
  /** In characters. */
  width: number;
  kind: CellKind;
}

/** Dates have their wall clock in their UTC fields. */
export type Cell = string | number | Date | null;

export interface Sheet {
  name: string;
  columns: readonly SheetColumn[];
  rowCount: number;
  /** The cells of a row, from 0 on, one for each column. They are asked for when the row is written. */
  cellsAt: (row: number) => readonly Cell[];
  /** Those of a report are white on a dark ground; those of a filter have a button each to choose rows by. */
  titles?: 'title' | 'reportTitle' | 'filterTitle';
  /** The last row is the sum of the others, and stands out. */
  hasTotal?: true;
}

/**
 * Writes a workbook in short steps, each of which hands on some bytes of the file. The usual library takes ten times as
 * long for a large project, in one go, and a gigabyte of memory.
 */
export function* writeWorkbookInSteps(
  sheets: readonly Sheet[],
  onPart: (part: Uint8Array<ArrayBuffer>) => void,
): Steps {
  const archive = zipTexts(onPart);
  const entries = sheets.map((sheet) => ({ name: sheet.name, filter: filterOf(sheet) }));
  for (const [path, text] of fixedParts(entries)) archive.add(path, text);
  const stageOf = stages(sheets.map(({ rowCount, columns }) => (rowCount + 1) * columns.length));
  for (const [place, sheet] of sheets.entries()) {
    yield* stageOf[place](writeSheet(sheet, place === 0, (text) => archive.add(sheetPath(place), text)));
  }
  archive.end();
}

/** Widths are counted in digits, which are wider than most letters, but not than capitals. */
export const letterWidths = { names: 0.9, ids: 1.2 };

/** The width of a column that shows the texts of some rows whole, within limits. */
export function widthOfTexts<Row>(
  texts: keyof typeof letterWidths,
  rows: readonly Row[],
  textOf: (row: Row) => string,
): number {
  const longest = rows.reduce((most, row) => Math.max(most, textOf(row).length), 0);
  return Math.min(70, Math.floor(letterWidths[texts] * longest));
}

/** So many cells take some thousandths of a second. */
const cellsInStep = 10_000;

function* writeSheet(sheet: Sheet, isFirst: boolean, write: (text: string) => void): Steps {
  const { columns, rowCount, cellsAt, hasTotal } = sheet;
  const letters = columns.map((_, place) => columnLetters(place + 1));
  write(sheetHead(columns, isFirst) + titleRow(sheet, letters));
  const rowsInStep = Math.ceil(cellsInStep / columns.length);
  for (let from = 0; from < rowCount; from += rowsInStep) {
    const end = Math.min(from + rowsInStep, rowCount);
    let text = '';
    for (let row = from; row < end; row++) {
      const look = hasTotal && row === rowCount - 1 ? 'total' : 'plain';
      text += `<row r="${row + 2}">`;
      for (const [place, cell] of cellsAt(row).entries()) {
        text += cellXml(letters[place] + (row + 2), cell, look, columns[place].kind);
      }
      text += '</row>';
    }
    write(text);
    yield end / rowCount;
  }
  write(sheetEnd(sheet));
}

function sheetHead(columns: readonly SheetColumn[], isFirst: boolean): string {
  const widths = columns.map(({ width, kind }, index) => {
    const place = `min="${index + 1}" max="${index + 1}"`;
    return `<col ${place} width="${width}" customWidth="1" style="${styleOf('plain', kind)}"/>`;
  });
  return (
    `${xmlHead}<worksheet xmlns="http://schemas.openxmlformats.org/spreadsheetml/2006/main">` +
    '<sheetPr><pageSetUpPr fitToPage="1"/></sheetPr>' +
    `<sheetViews><sheetView${isFirst ? ' tabSelected="1"' : ''} workbookViewId="0">` +
    '<pane ySplit="1" topLeftCell="A2" activePane="bottomLeft" state="frozen"/></sheetView></sheetViews>' +
    `<cols>${widths.join('')}</cols><sheetData>`
  );
}

const lineHeight = 15;
/** Excel takes no higher row. */
const mostHeight = 409;

function titleRow({ columns, titles = 'title' }: Sheet, letters: readonly string[]): string {
  const cells = columns.map(({ title, kind }, place) => textCell(`${letters[place]}1`, title, titles, kind));
  const buttonWidth = titles === 'filterTitle' ? 3 : 0;
  const lines = columns.reduce((most, { title, width }) => Math.max(most, titleLines(title, width - buttonWidth)), 1);
  return `<row r="1" ht="${Math.min(lines * lineHeight, mostHeight)}" customHeight="1">${cells.join('')}</row>`;
}

/** On how many lines a title fits into its column. Not every program makes room for them by itself. */
function titleLines(title: string, width: number): number {
  let lines = 1;
  let length = 0;
  for (const word of title.split(' ')) {
    // Bold letters are wider than the digits that widths are counted in.
    if (length > 0 && length + 1 + word.length >= width) {
      lines++;
      length = word.length;
    } else {
      length += word.length + (length > 0 ? 1 : 0);
    }
  }
  return lines;
}

function sheetEnd(sheet: Sheet): string {
  const filter = filterOf(sheet);
  return (
    `</sheetData>${filter ? `<autoFilter ref="${filter}"/>` : ''}${paperXml(sheet)}` +
    // Excel would mark every Activity ID that is a number as a mistake.
    `<ignoredErrors><ignoredError sqref="${areaOf(sheet)}" numberStoredAsText="1"/></ignoredErrors></worksheet>`
  );
}

/** So many characters fit beside each other on upright paper. */
const uprightWidth = 95;

/** On paper, a sheet is one page wide and as many high as it needs, each with the name of the sheet. */
function paperXml({ columns }: Sheet): string {
  const orientation = sum(columns.map(({ width }) => width)) > uprightWidth ? 'landscape' : 'portrait';
  return (
    '<pageMargins left="0.4" right="0.4" top="0.5" bottom="0.6" header="0.3" footer="0.3"/>' +
    `<pageSetup paperSize="9" orientation="${orientation}" fitToHeight="0"/>` +
    '<headerFooter><oddFooter>&amp;L&amp;A&amp;R&amp;P / &amp;N</oddFooter></headerFooter>'
  );
}

/** The cells that a filter works on. Not every program finds the rows by itself below the titles. */
function filterOf(sheet: Sheet): string | undefined {
  return sheet.titles === 'filterTitle' ? areaOf(sheet) : undefined;
}

/** All cells of a sheet, its titles too. */
function areaOf({ columns, rowCount }: Sheet): string {
  return `A1:${columnLetters(columns.length)}${rowCount + 1}`;
}

/** The name of a column, from 1: A to Z, then AA. */
function columnLetters(column: number): string {
  const rest = column - 1;
  return (rest < 26 ? '' : columnLetters(Math.floor(rest / 26))) + String.fromCharCode(65 + (rest % 26));
}

function cellXml(reference: string, cell: Cell, look: CellLook, kind: CellKind): string {
  if (cell === null) return '';
  if (typeof cell === 'string') return textCell(reference, cell, look, kind);
  // Days are counted from the end of 1899.
  const value = typeof cell === 'number' ? cell : cell.getTime() / dayMs + 25_569;
  // Anything but a number would make the whole workbook unreadable.
  if (!Number.isFinite(value)) return '';
  return `<c r="${reference}" s="${styleOf(look, kind)}"><v>${value}</v></c>`;
}

function textCell(reference: string, text: string, look: CellLook, kind: CellKind): string {
  // What looks like the code of a character would be read as that character.
  const written = escapeXml(text.slice(0, longestText).replace(/_(?=x[\da-f]{4}_)/gi, '_x005F_'));
  const style = styleOf(look, kind, looksLikeFormula(text));
  return `<c r="${reference}" s="${style}" t="inlineStr"><is><t xml:space="preserve">${written}</t></is></c>`;
}
