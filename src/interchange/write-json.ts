import { makeId } from '../basics/ids';
import { inBatches, type Steps, stages } from '../basics/steps';

/** Lists and records with more entries than this are written batch by batch. */
const longLength = 200;

/** The text that `JSON.stringify` gives, indented by two spaces or compact, handed on part by part in short steps. */
export function* writeJsonInSteps(value: object, onPart: (text: string) => void, { compact = false } = {}): Steps {
  // First the frame, with a mark in the place of all that is long.
  const mark = makeId('long');
  const longs: object[] = [];
  const marked = (_key: string, inner: unknown) => {
    if (typeof inner !== 'object' || inner === null || lengthOf(inner) <= longLength) return inner;
    longs.push(inner);
    return mark;
  };
  const frame = JSON.stringify(value, marked, compact ? 0 : 2).split(`"${mark}"`);

  const writing = stages(longs.map(sizeOf));
  for (const [index, long] of longs.entries()) {
    const before = frame[index];
    const indent = compact ? null : before.slice(before.lastIndexOf('\n') + 1).match(/^ */)![0];
    onPart(before);
    yield* writing[index](writeLong(long, indent, onPart));
  }
  onPart(frame[longs.length]);
}

function* writeLong(long: object, indent: string | null, onPart: (text: string) => void): Steps {
  const [open, close] = Array.isArray(long) ? '[]' : '{}';
  const lineBreak = indent === null ? '' : `\n${indent}`;
  let separator = open;
  const write = (batch: object) => {
    const entries = lineBreak
      ? JSON.stringify(batch, null, 2).slice(1, -2).replaceAll('\n', lineBreak)
      : JSON.stringify(batch).slice(1, -1);
    if (entries === '') return;
    onPart(separator + entries);
    separator = ',';
  };
  const withValues = (keys: string[]) => Object.fromEntries(keys.map((key) => [key, long[key as keyof object]]));
  yield* Array.isArray(long) ? inBatches(long, write) : inBatches(Object.keys(long), (keys) => write(withValues(keys)));
  onPart(separator === open ? open + close : lineBreak + close);
}

function lengthOf(value: object): number {
  return Array.isArray(value) ? value.length : Object.keys(value).length;
}

/** About how many values there are to write; the records of a list are much like its first. */
function sizeOf(long: object): number {
  return lengthOf(long) * (1 + (Array.isArray(long) ? lengthOf(Object(long[0])) : 0));
}
