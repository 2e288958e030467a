import { sum } from '../../basics/numbers';
import { plainText } from '../../basics/texts';
import type { SlideBox } from './deck-look';

/** A text in a size in which it fits its box, which is smaller for a long one. One that is far too long ends in "…". */
export function fittedText(text: string, box: Pick<SlideBox, 'w' | 'h'>, most: number, bold = false) {
  const plain = plainText(text);
  let fontSize = most;
  const hasRoom = (shown: string) =>
    countLines(shown, box.w, fontSize, bold) * lineHeight(fontSize) <= box.h + rounding || shown.length < 2;
  while (fontSize > smallest && !hasRoom(plain)) fontSize--;
  return { text: cutToFit(plain, hasRoom), fontSize };
}

/** A text as it fits into one line of a width: a longer one ends in "…". */
export function fittedLine(text: string, width: number, fontSize: number, bold = false): string {
  return cutToFit(text, (shown) => textWidth(shown, fontSize, bold) <= width + rounding || shown.length < 2);
}

/** In inches, with the room between lines. */
export function lineHeight(fontSize: number): number {
  return (1.35 * fontSize) / 72;
}

/** How many lines a text takes in a width. */
export function countLines(text: string, width: number, fontSize: number, bold = false): number {
  const room = width + rounding;
  return sum(
    text.split('\n').map((line) => {
      let lines = 1;
      let used = 0;
      for (const word of line.match(/\S+\s*|\s+/g) ?? []) {
        const length = textWidth(word, fontSize, bold);
        if (used > 0 && used + textWidth(word.trimEnd(), fontSize, bold) > room) {
          lines++;
          used = 0;
        }
        // What is longer than a line goes on in the next ones.
        lines += Math.floor(length / room);
        used += length % room;
      }
      return lines;
    }),
  );
}

/** About how wide a line is, in inches: nothing here can measure text, and a reader may have another font. */
export function textWidth(text: string, fontSize: number, bold = false): number {
  let width = 0;
  for (let i = 0; i < text.length; i++) width += letterWidth(text.charCodeAt(i));
  return (width * fontSize * (bold ? 1.08 : 1)) / 72;
}

const smallest = 7;
/** A text may fill its box exactly. */
const rounding = 0.001;

function cutToFit(text: string, hasRoom: (shown: string) => boolean): string {
  let shown = text;
  while (!hasRoom(shown === text ? text : `${shown}…`)) shown = shown.slice(0, 0.95 * shown.length);
  return shown === text ? text : plainText(`${shown}…`);
}

/** As a share of the font size. */
function letterWidth(code: number): number {
  return letterWidths[code] ?? (code < 0x1100 ? 0.62 : code >= 0x2000 && code < 0x2100 ? 0.6 : 1);
}

const letterWidths = Array.from({ length: 128 }, (_, code) => {
  const letter = String.fromCharCode(code);
  if (/[\s.,:;'|!iljI]/.test(letter)) return 0.28;
  if (/[-frt()[\]"/]/.test(letter)) return 0.4;
  if (/[mwMW%@&]/.test(letter)) return 0.9;
  return /[A-Z]/.test(letter) ? 0.66 : 0.57;
});
