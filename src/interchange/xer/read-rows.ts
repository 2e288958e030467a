import type { XerRow } from '../../core/schedule/schedule';

/** Makes a row of the values between two places of a text, which tabs part. */
type ReadRow = (text: string, from: number, to: number) => XerRow;

/** Gives the text between two places of another. */
type TakeText = (text: string, from: number, to: number) => string;

/** Reads the rows of a table with some fields. What a row lacks is empty in it, and what it has more is passed over. */
export function rowReader(fields: readonly string[], take: TakeText): ReadRow {
  // Every row is a copy of one form, whose names are its own whatever they are. Copies of what JSON made are smaller.
  const form: XerRow = JSON.parse(JSON.stringify(Object.fromEntries(fields.map((field) => [field, '']))));
  // A name that is a key already is found faster than its equal, which was cut out of the file.
  const names = fields.map((field) => Object.keys({ [field]: '' })[0]);
  let copy = copiers[0];
  let count = 0;
  return (text, from, to) => {
    if (++count === manyRows) copy = copiers[1 + (fields.length % (copiers.length - 1))];
    const row = copy(form);
    let start = from;
    for (let place = 0; place < fields.length && start < to; place++) {
      const tab = text.indexOf('\t', start);
      const end = tab < 0 || tab > to ? to : tab;
      if (end > start) row[names[place]] = take(text, start, end);
      start = end + 1;
    }
    return row;
  };
}

/**
 * The engine copies a form several times faster at a place in the code that has seen few forms. So the small tables share
 * one place, and the large ones the others.
 */
const copiers: ((form: XerRow) => XerRow)[] = [
  (form) => ({ ...form }),
  (form) => ({ ...form }),
  (form) => ({ ...form }),
  (form) => ({ ...form }),
  (form) => ({ ...form }),
  (form) => ({ ...form }),
  (form) => ({ ...form }),
  (form) => ({ ...form }),
];
const manyRows = 200;

/**
 * Files repeat most of their dates, codes and ids. Each is kept once, as far as a table remembers it whose size goes by that
 * of the file: memory costs more time than the looking up.
 */
export function sharedTexts(fileLength: number): TakeText {
  const bits = Math.min(16, Math.ceil(Math.log2(fileLength / 64 + 1)));
  const known = new Array<string>(2 ** bits).fill('');
  return (text, from, to) => {
    const taken = text.slice(from, to);
    const length = to - from;
    // Single letters are shared by the language, and long ones seldom return.
    if (length < 2 || length > 16) return taken;
    const middle = from + (length >> 1);
    const ends = text.charCodeAt(to - 1) + (text.charCodeAt(to - 2) << 5) + (text.charCodeAt(to - 3) << 10);
    const key = ends + (text.charCodeAt(middle) << 15) + (text.charCodeAt(middle + 1) << 20);
    const place = Math.imul(key, 0x9e3779b1) >>> (32 - bits);
    if (known[place] !== taken) known[place] = taken;
    return known[place];
  };
}
