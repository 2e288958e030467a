import type { Steps } from '../../../basics/steps';

/** So many bytes take some thousandths of a second. */
const stepLength = 1 << 17;

/** Hands on each line of a text that is not empty, as its first word and the others. A backslash joins two lines. */
export function* eachLine(bytes: Uint8Array, take: (keyword: string, words: string[]) => void): Steps {
  const decoder = new TextDecoder();
  let rest = '';
  for (let from = 0; from < bytes.length; from += stepLength) {
    const stream = from + stepLength < bytes.length;
    const text = rest + decoder.decode(bytes.subarray(from, from + stepLength), { stream });
    const lines = text.replace(/\\\r?\n/g, ' ').split(/\r?\n|\r(?!$)/);
    // A file without line ends is no such text, and must not be searched from its start at every step.
    rest = stream ? lines.pop()!.slice(0, 8 * stepLength) : '';
    for (const line of lines) {
      const words = line.trim().split(/\s+/);
      if (words[0]) take(words.shift()!, words);
    }
    yield Math.min(1, (from + stepLength) / bytes.length);
  }
}
