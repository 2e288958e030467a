import { damagedFile } from './file-checks';

/* Ways through the bytes of an IFC file that know its texts and comments, in which any sign may stand. */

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

const quote = 39;
const semicolon = 59;
const slash = 47;
const star = 42;
const backslash = 92;
const closing = 41;
const hash = 35;
const capitalS = 83;
const smallA = 97;
const space = 32;

function textEnd(bytes: Uint8Array, from: number): number {
  let at = from + 1;
  for (; at < bytes.length && bytes[at] !== quote; at++) {
    if (bytes[at] === backslash) {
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
