import { afterBlanks, isDigit, signs, textEnd } from './step-signs';
import { asciiText, stepText } from './step-text';

/** A line of an IFC file: its type in capitals, and its attributes in the order of the schema. */
export interface StepLine {
  type: string;
  values: StepValue[];
}

/** An attribute: none, a plain value, a list, the express id of another line, or a value wrapped in its type. */
export type StepValue = null | string | number | boolean | StepValue[] | { id: number } | { value: StepValue };

/** Takes apart the line that begins at a place, such as `IFCWALL('2O2Fr',#5,$,(1.,2.));`. */
export function parseStepLine(bytes: Uint8Array, start: number): StepLine {
  const cursor = { bytes, at: start };
  const type = readWord(cursor).toUpperCase();
  return { type, values: nextSign(cursor) === signs.opening ? readList(cursor, 0) : [] };
}

/** The text of an attribute; empty for none. */
export function ifcValueText(value: StepValue | undefined): string {
  if (value === null || value === undefined) return '';
  if (typeof value !== 'object') return String(value);
  if (Array.isArray(value)) return value.map(ifcValueText).join();
  return 'value' in value ? ifcValueText(value.value) : '';
}

/** The express ids in an attribute, be it one, a list of them, or a wrapped list. */
export function idsIn(value: StepValue | undefined, ids: number[] = []): number[] {
  if (typeof value !== 'object' || value === null) return ids;
  if (Array.isArray(value)) for (const member of value) idsIn(member, ids);
  else if ('id' in value) ids.push(value.id);
  else idsIn(value.value, ids);
  return ids;
}

interface Cursor {
  bytes: Uint8Array;
  at: number;
}

/** No schema nests lists this deep; a damaged file must not exhaust the stack. */
const deepestList = 20;

/** Moves on to the next sign that counts. The end of the file ends a line too. */
function nextSign(cursor: Cursor): number {
  cursor.at = afterBlanks(cursor.bytes, cursor.at);
  return cursor.bytes[cursor.at] ?? signs.semicolon;
}

function readList(cursor: Cursor, depth: number): StepValue[] {
  const values: StepValue[] = [];
  cursor.at++;
  for (let sign = nextSign(cursor); sign !== signs.semicolon && depth < deepestList; sign = nextSign(cursor)) {
    if (sign !== signs.comma && sign !== signs.closing) values.push(readValue(cursor, sign, depth + 1));
    else if (cursor.bytes[cursor.at++] === signs.closing) break;
  }
  return values;
}

function readValue(cursor: Cursor, sign: number, depth: number): StepValue {
  const { bytes, at } = cursor;
  switch (sign) {
    case signs.opening:
      return readList(cursor, depth);
    case signs.dollar:
    case signs.star:
      cursor.at++;
      return null;
    case signs.quote:
      cursor.at = textEnd(bytes, at) + 1;
      return stepText(bytes, at + 1, cursor.at - 1);
    case signs.hash: {
      let id = 0;
      while (isDigit(bytes[++cursor.at])) id = id * 10 + bytes[cursor.at] - signs.zero;
      return { id };
    }
  }
  if (sign < signs.capitalA) return plainValue(readWord(cursor));
  skipWord(cursor);
  return nextSign(cursor) === signs.opening ? { value: readList(cursor, depth)[0] ?? null } : null;
}

function readWord(cursor: Cursor): string {
  const from = cursor.at;
  skipWord(cursor);
  return asciiText(cursor.bytes, from, cursor.at);
}

/** A name, a number or a choice. Blanks and brackets come before the star in ASCII. */
function skipWord(cursor: Cursor): void {
  let byte: number;
  do byte = cursor.bytes[++cursor.at];
  while (byte > signs.star && byte !== signs.comma && byte !== signs.slash && byte !== signs.semicolon);
}

const logicals = new Map([
  ['T', true],
  ['F', false],
  ['U', null],
]);

/** A number, or a choice such as `.METRE.`. */
function plainValue(word: string): StepValue {
  const number = Number(word);
  if (!Number.isNaN(number)) return number;
  const choice = word.slice(1, -1).toUpperCase();
  return logicals.has(choice) ? logicals.get(choice)! : choice;
}
