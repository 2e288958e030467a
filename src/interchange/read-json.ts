import type { Steps } from '../basics/steps';

/** Bytes that are read in one step: some thousandths of a second. */
const stepLength = 500_000;

/** Each level of a long value is searched anew, so endless brackets would take very long to be refused. */
const deepestLong = 100;

const [quote, backslash, comma, openList, closeList, openRecord, closeRecord] = new TextEncoder().encode('"\\,[]{}');
const isOpening = (byte: number) => byte === openList || byte === openRecord;
const isClosing = (byte: number) => byte === closeList || byte === closeRecord;

/**
 * What `JSON.parse` makes of a text in UTF-8, in short steps: long lists and records go to it batch by batch. So a
 * file may also be longer than any text can be. Throws a `SyntaxError` when it is no JSON.
 */
export function* readJsonInSteps(bytes: Uint8Array): Steps<unknown> {
  const decoder = new TextDecoder();
  const text = (from: number, to?: number) => decoder.decode(bytes.subarray(from, to));

  /** The list or record that opens at a place, and the place after it. */
  function* readLong(start: number, depth = 0): Steps<[value: object, end: number]> {
    if (depth > deepestLong) throw new SyntaxError(`Too many brackets at byte ${start}`);
    const [open, close] = bytes[start] === openList ? '[]' : '{}';
    const batches: object[] = [];
    let at = start;
    do {
      yield at / bytes.length;
      const from = at + 1;
      at = batchEnd(bytes, from);
      if (isOpening(bytes[at])) {
        // A single entry that is long itself. With null for its value, it tells its name and whether it is sound.
        const [value, end] = yield* readLong(at, depth + 1);
        const head = text(from, at);
        at = separatorAfter(bytes, end);
        const [name] = Object.keys(JSON.parse(`${open}${head} null ${text(end, at)}${close}`));
        batches.push(open === '[' ? [value] : { [name]: value });
      } else {
        const entries = text(from, at);
        if (entries.trim() === '') throw new SyntaxError(`Expected an entry at byte ${from}`);
        batches.push(JSON.parse(open + entries + close));
      }
    } while (bytes[at] === comma);
    if (text(at, at + 1) !== close) throw new SyntaxError(`Expected ${close} at byte ${at}`);
    return [open === '[' ? batches.flat() : Object.fromEntries(batches.flatMap(Object.entries)), at + 1];
  }

  const start = bytes.length > stepLength ? bytes.findIndex(isOpening) : -1;
  if (start < 0 || text(0, start).trim() !== '') return JSON.parse(text(0));
  const [value, end] = yield* readLong(start);
  if (text(end).trim() !== '') throw new SyntaxError(`Unexpected text after byte ${end}`);
  return value;
}

/**
 * Where the entries that are read in one step end: at a comma, or at the bracket that closes them all. When the first
 * is too long for a step, it is the place of the bracket that opens it.
 */
function batchEnd(bytes: Uint8Array, from: number): number {
  let end = -1;
  let depth = 0;
  for (let at = from; at < bytes.length; at++) {
    const byte = bytes[at];
    if (byte < quote) continue;
    if (end >= 0 && at - from > stepLength) return end;
    if (byte === quote) {
      for (at++; at < bytes.length && bytes[at] !== quote; at++) if (bytes[at] === backslash) at++;
    } else if (isOpening(byte)) {
      if (depth++ === 0 && end < 0) end = at;
    } else if (isClosing(byte)) {
      if (depth-- === 0) return at;
    } else if (byte === comma && depth === 0) {
      end = at;
    }
  }
  throw new SyntaxError('Unexpected end of the text');
}

function separatorAfter(bytes: Uint8Array, from: number): number {
  let at = from;
  while (at < bytes.length && bytes[at] !== comma && !isClosing(bytes[at])) at++;
  return at;
}
