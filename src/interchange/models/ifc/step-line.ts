/** A line of an IFC file: its type in capitals, and its attributes in the order of the schema. */
export interface StepLine {
  type: string;
  values: StepValue[];
}

/** An attribute: none, a plain value, a list, the express id of another line, or a value wrapped in its type. */
export type StepValue = null | string | number | boolean | StepValue[] | { id: number } | { value: StepValue };

/** Takes apart a line such as `IFCWALL('2O2Fr',#5,$,(1.,2.))`. */
export function parseStepLine(text: string): StepLine {
  const outer: StepValue[][] = [];
  let values: StepValue[] = [];
  let type = '';
  token.lastIndex = 0;
  for (let start = 0; token.test(text); start = token.lastIndex) {
    const end = token.lastIndex;
    const first = text[start];
    if (first === ',' || first === '/' || first <= ' ') continue;
    if (first === "'") values.push(unescaped(text.slice(start + 1, end - 1)));
    else if (first === '#') values.push({ id: Number(text.slice(start + 1, end)) });
    else if (first === '$' || first === '*') values.push(null);
    else if (first === '(') {
      outer.push(values);
      values = [];
    } else if (first === ')') {
      if (outer.length <= 1) break;
      const inner = values;
      values = outer.pop()!;
      if (values.at(-1) === wrapping) values[values.length - 1] = { value: inner[0] ?? null };
      else values.push(inner);
    } else if (first < 'A') values.push(plainValue(text.slice(start, end)));
    else if (outer.length > 0) values.push(wrapping);
    else type = text.slice(start, end).toUpperCase();
  }
  return { type, values };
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

/** A text, a comment, a word or number, or a single sign. */
const token = /'[^'\\]*(?:(?:''|\\\\|\\S\\.|\\)[^'\\]*)*'|\/\*.*?\*\/|[\w#.+"-]+|./sy;

/** Holds the place of a value of which only the type has been read so far. */
const wrapping = { value: null };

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

const escapes = /''|\\\\|\\X([24])\\([\dA-F]*)\\X0\\|\\X\\([\dA-F]{2})|\\S\\(''|.)|\\P([A-I])\\|[\r\n]/gi;

/** A text with the letters that its escapes stand for. */
function unescaped(text: string): string {
  if (!/['\\\r\n]/.test(text)) return text;
  let alphabet = 1;
  return text.replace(escapes, (whole, width?: string, codes?: string, byte?: string, low?: string, page?: string) => {
    if (codes) return (codes.match(width === '2' ? /.{4}/g : /.{8}/g) ?? []).map(letterOf).join('');
    if (byte) return letterOf(byte);
    if (low) return new TextDecoder(`iso-8859-${alphabet}`).decode(Uint8Array.of(low.charCodeAt(0) + 128));
    if (page) alphabet = page.toUpperCase().charCodeAt(0) - 64;
    return whole === "''" || whole === '\\\\' ? whole[0] : '';
  });
}

function letterOf(hexadecimal: string): string {
  const code = Number.parseInt(hexadecimal, 16);
  return code <= 0x10ffff ? String.fromCodePoint(code) : '\ufffd';
}
