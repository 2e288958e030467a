import type { Steps } from '../../basics/steps';
import { textRows } from '../../basics/tab-text';
import { withoutGuard } from '../csv';
import { decodeXerBytes } from '../xer/tables';

interface TextTable {
  rows: string[][];
  hasDecimalCommas: boolean;
}

/** The cells of a text as spreadsheets save it, for each row that holds any. */
export function* readTextTableInSteps(bytes: Uint8Array): Steps<TextTable> {
  const text = decoded(bytes);
  const separator = separatorOf(text);
  const rows: string[][] = [];
  for (const [row, share] of textRows(text, separator)) {
    if (row.some((cell) => cell.trim() !== '')) rows.push(row.map(withoutGuard));
    if (rows.length % 500 === 0) yield share;
  }
  // Where numbers have decimal commas, cells are separated by something else.
  return { rows, hasDecimalCommas: separator === ';' };
}

/** Excel saves its "Unicode text" in UTF-16 and a plain CSV file in Windows-1252. */
function decoded(bytes: Uint8Array): string {
  const [first, second] = bytes;
  if (first === 0xff && second === 0xfe) return new TextDecoder('utf-16le').decode(bytes);
  if (first === 0xfe && second === 0xff) return new TextDecoder('utf-16be').decode(bytes);
  return decodeXerBytes(bytes);
}

function separatorOf(text: string): ',' | ';' | '\t' {
  // What stands above the titles, such as the name of a report, may hold any character.
  const titles = /^.*(?:activity id|task_code).*$/im.exec(text.slice(0, 10_000)) ?? /^.*/.exec(text)!;
  if (titles[0].split(';').length > titles[0].split(/[,\t]/).length) return ';';
  return text.includes('\t') ? '\t' : ',';
}
