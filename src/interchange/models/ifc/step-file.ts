import { entryOf } from '../../../basics/grouping';
import type { Steps } from '../../../basics/steps';
import { parseStepLine, type StepLine } from './step-line';
import { afterBlanks, isDigit, lineEnd, signs, statementEnd } from './step-signs';

/*
 * The numbered lines of an IFC file, read without the IFC library. That hands out each line several times slower, so
 * that names and properties would take longer than all geometry, and only after it.
 */

export interface StepFile {
  /** The line of an express id; none when the file lacks it. */
  line: (id: number) => StepLine | undefined;
  /** The express ids of a listed type, in the order of the file. */
  idsOf: (type: string) => readonly number[];
}

/** Finds where each line begins, and lists those of some types. A line is only taken apart when it is asked for. */
export function* indexStepFile(bytes: Uint8Array, listedTypes: readonly string[]): Steps<StepFile> {
  const index: Index = { pages: new Map(), lists: listedTypes.map((type) => ({ type, ids: [] })) };
  for (let at = 0; at < bytes.length; ) {
    at = indexLines(bytes, at, Math.min(bytes.length, at + bytesInStep), index);
    yield at / bytes.length;
  }
  return {
    line(id) {
      const start = index.pages.get(Math.floor(id / pageLength))?.[id % pageLength];
      return start ? parseStepLine(bytes, start) : undefined;
    },
    idsOf: (type) => index.lists.find((list) => list.type === type)?.ids ?? [],
  };
}

interface Index {
  /** Where the type of each line stands. In pages, as ids can have wide gaps, and be more than a map holds. */
  pages: Map<number, Uint32Array>;
  lists: { type: string; ids: number[] }[];
}

const pageLength = 256;
const bytesInStep = 500_000;

const newPage = () => new Uint32Array(pageLength);

/** Enters the lines that begin in a stretch of the file, and tells where the next one begins. */
function indexLines(bytes: Uint8Array, from: number, to: number, { pages, lists }: Index): number {
  let at = from;
  while (at < to) {
    at = afterBlanks(bytes, at);
    if (bytes[at] !== signs.hash) {
      at = statementEnd(bytes, at) + 1;
      continue;
    }
    let id = 0;
    while (isDigit(bytes[++at])) id = id * 10 + bytes[at] - signs.zero;
    at = afterBlanks(bytes, at);
    if (bytes[at] === signs.equals) at = afterBlanks(bytes, at + 1);
    entryOf(pages, Math.floor(id / pageLength), newPage)[id % pageLength] = at;
    for (const { type, ids } of lists) if (isWordAt(bytes, at, type)) ids.push(id);
    at = lineEnd(bytes, at) + 1;
  }
  return at;
}

/** Whether a word in capitals stands at a place, in whatever case. */
function isWordAt(bytes: Uint8Array, at: number, word: string): boolean {
  if (bytes[at + word.length] >= signs.zero) return false;
  for (let i = word.length - 1; i >= 0; i--) if ((bytes[at + i] & ~32) !== word.charCodeAt(i)) return false;
  return true;
}
