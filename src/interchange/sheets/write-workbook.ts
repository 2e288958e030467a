import { inBatches, type Steps } from '../../basics/steps';
import { dayMs } from '../../basics/time';
import { looksLikeFormula } from '../csv';
import { escapeXml } from '../xml';
import { zipTexts } from '../zip';
import { cellStyles, fixedParts, xmlHead } from './workbook-frame';

export interface SheetColumn {
  title: string;
  /** In characters. */
  width: number;
  kind: 'text' | 'number' | 'date';
}

export interface Sheet<Row> {
  name: string;
  columns: readonly SheetColumn[];
  rows: readonly Row[];
  /** One cell for each column. Dates have their wall clock in their UTC fields. */
  cellsOf: (row: Row) => readonly (string | number | Date | null)[];
}

/**
 * Writes a workbook of one sheet in short steps, each of which hands on some bytes of the file. The usual library takes
 * ten times as long for a large project, in one go, and a gigabyte of memory.
 */
export function* writeWorkbookInSteps<Row>(
  { name, columns, rows, cellsOf }: Sheet<Row>,
  onPart: (part: Uint8Array<ArrayBuffer>) => void,
): Steps {
  const archive = zipTexts(onPart);
  for (const [path, text] of fixedParts(name)) archive.add(path, text);

  const write = (text: string) => archive.add('xl/worksheets/sheet1.xml', text);
  const letters = columns.map((_, place) => columnLetters(place + 1));
  let row = 1;
  const titles = columns.map(({ title, kind }, place) =>
    textCell(`${letters[place]}1`, title, kind === 'text' ? cellStyles.title : cellStyles.rightTitle),
  );
  const lines = columns.reduce((most, column) => Math.max(most, titleLines(column)), 1);
  write(`${sheetHead(columns)}<row r="1" ht="${lines * lineHeight}" customHeight="1">${titles.join('')}</row>`);
  yield* inBatches(rows, (batch) => {
    let text = '';
    for (const item of batch) {
      row++;
      text += `<row r="${row}">`;
      for (const [place, cell] of cellsOf(item).entries()) text += cellXml(letters[place] + row, cell);
      text += '</row>';
    }
    write(text);
  });
  write(sheetEnd(`A1:${letters.at(-1)}${row}`));
  archive.end();
}

function sheetHead(columns: readonly SheetColumn[]): string {
  const widths = columns.map(({ width, kind }, index) => {
    const style = kind === 'date' ? ` style="${cellStyles.date}"` : '';
    return `<col min="${index + 1}" max="${index + 1}" width="${width}" customWidth="1"${style}/>`;
  });
  return (
    `${xmlHead}<worksheet xmlns="http://schemas.openxmlformats.org/spreadsheetml/2006/main">` +
    '<sheetViews><sheetView tabSelected="1" workbookViewId="0">' +
    '<pane ySplit="1" topLeftCell="A2" activePane="bottomLeft" state="frozen"/></sheetView></sheetViews>' +
    `<cols>${widths.join('')}</cols><sheetData>`
  );
}

const lineHeight = 15;

/** On how many lines a title fits into its column. Not every program makes room for them by itself. */
function titleLines({ title, width }: SheetColumn): number {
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

/** Excel would mark every Activity ID that is a number as a mistake. */
function sheetEnd(area: string): string {
  return `</sheetData><ignoredErrors><ignoredError sqref="${area}" numberStoredAsText="1"/></ignoredErrors></worksheet>`;
}

/** The name of a column, from 1: A to Z, then AA. */
function columnLetters(column: number): string {
  const rest = column - 1;
  return (rest < 26 ? '' : columnLetters(Math.floor(rest / 26))) + String.fromCharCode(65 + (rest % 26));
}

function cellXml(reference: string, cell: string | number | Date | null): string {
  if (cell === null) return '';
  if (typeof cell === 'number') return `<c r="${reference}"><v>${cell}</v></c>`;
  // Days are counted from the end of 1899.
  if (cell instanceof Date)
    return `<c r="${reference}" s="${cellStyles.date}"><v>${cell.getTime() / dayMs + 25_569}</v></c>`;
  return textCell(reference, cell, looksLikeFormula(cell) ? cellStyles.guarded : 0);
}

function textCell(reference: string, text: string, style: number): string {
  // What looks like the code of a character would be read as that character.
  const written = escapeXml(text.replace(/_(?=x[\da-f]{4}_)/gi, '_x005F_'));
  const look = style === 0 ? '' : ` s="${style}"`;
  return `<c r="${reference}"${look} t="inlineStr"><is><t xml:space="preserve">${written}</t></is></c>`;
}
