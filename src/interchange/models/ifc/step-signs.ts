import { damagedFile } from './file-checks';

/* Ways through the bytes of an IFC file that know its texts and comments, in which any sign may stand. */

export const signs = {
  space: 32,
  hash: 35,
  dollar: 36,
  quote: 39,
  opening: 40,
  closing: 41,
  star: 42,
  comma: 44,
  slash: 47,
  zero: 48,
  semicolon: 59,
  equals: 61,
  capitalA: 65,
  capitalS: 83,
  backslash: 92,
  smallA: 97,
} as const;
const { space, hash, quote, closing, star, slash, semicolon, capitalS, backslash, smallA } = signs;

/** The place of the semicolon that ends a statement; the end of the file when there is none. */
export function statementEnd(bytes: Uint8Array, from: number): number {
  let at = from;
  for (; at < bytes.length; at++) {
    const byte = bytes[at];
    if (byte === semicolon) break;
    if (byte === quote) at = textEnd(bytes, at);
    else if (byte === slash && bytes[at + 1] === star) at = commentEnd(bytes, at);
  }
  return at;
}

/** As `statementEnd`, for a numbered line; throws when that has lost its end. */
export function lineEnd(bytes: Uint8Array, from: number): number {
  const end = statementEnd(bytes, from);
  let last = end - 1;
  while (bytes[last] <= space) last--;
  if (end >= bytes.length || (bytes[last] !== closing && bytes[last] !== slash)) throw new Error(damagedFile);
  return end;
}

/** The place of the next sign that is neither blank nor in a comment. */
export function afterBlanks(bytes: Uint8Array, from: number): number {
  for (let at = from; ; at++) {
    if (bytes[at] === slash && bytes[at + 1] === star) at = commentEnd(bytes, at);
    else if (at >= bytes.length || bytes[at] > space) return at;
  }
}

/** Turns all letters outside texts into capitals, in place. */
export function capitalise(bytes: Uint8Array): void {
  for (let at = 0; at < bytes.length; at++) {
    const byte = bytes[at];
    if (byte === quote) at = textEnd(bytes, at);
    else if (byte === slash && bytes[at + 1] === star) at = commentEnd(bytes, at);
    else if (byte >= smallA && byte < smallA + 26) bytes[at] -= 32;
  }
}

export const isDigit = (byte: number) => byte >= signs.zero && byte < signs.zero + 10;

/** The place of the quotation mark that ends a text. Two of them in a row stand for one in the text. */
export function textEnd(bytes: Uint8Array, from: number): number {
  let at = from + 1;
  for (; at < bytes.length; at++) {
    if (bytes[at] === quote) {
      if (bytes[at + 1] !== quote) break;
      at++;
    } else if (bytes[at] === backslash) {
      if (bytes[at + 1] === backslash) at++;
      else if (bytes[at + 1] === capitalS && bytes[at + 2] === backslash) at += 3;
    }
    // After a stray quotation mark, whole lines pass for a text, and their products would be missing without a word.
    else if (bytes[at] === semicolon && isBetweenLines(bytes, at)) throw new Error(damagedFile);
  }
  return at;
}

function isBetweenLines(bytes: Uint8Array, at: number): boolean {
  return bytes[at - 1] === closing && bytes[at + 1] < space && bytes[afterBlanks(bytes, at + 1)] === hash;
}

function commentEnd(bytes: Uint8Array, from: number): number {
  let at = from + 3;
  while (at < bytes.length && (bytes[at] !== slash || bytes[at - 1] !== star)) at++;
  return at;
}
