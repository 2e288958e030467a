import type { SlideBox } from './deck-look';

/**
 * The lines into which a text breaks at a width in inches; joined, they are the text again. It is an estimate by the
 * letters of the deck's font: nothing here can measure text, and a reader may have another font.
 */
export function brokenLines(text: string, width: number, points: number): string[] {
  const words = text.match(/\n|\S+[^\S\n]*|[^\S\n]+/g) ?? [];
  const lines: string[] = [];
  let line = '';
  for (const word of words.flatMap((word) => (textWidth(word, points) > width ? [...word] : [word]))) {
    if (line !== '' && textWidth((line + word).trimEnd(), points) > width) {
      lines.push(line);
      line = '';
    }
    line += word;
    if (word !== '\n') continue;
    lines.push(line);
    line = '';
  }
  return [...lines, line];
}

/** How many lines of a size have room in a height. */
export function linesWithin(height: number, points: number): number {
  return Math.max(1, Math.floor(height / lineHeight(points)));
}

export function lineHeight(points: number): number {
  return (1.33 * points) / 72;
}

export function textWidth(text: string, points: number): number {
  let ems = 0;
  for (const character of text) ems += widthInEms(character);
  return (otherFonts * ems * points) / 72;
}

/** Bold letters, and those of the fonts that take the place of a missing one, are wider by so much. */
const otherFonts = 1.1;

/**
 * A text in the largest size, from one down to another, in which it fits its box. One that is too long even for the
 * smallest ends in "…".
 */
export function fittedText(text: string, { w, h }: Pick<SlideBox, 'w' | 'h'>, most: number, least: number) {
  for (let fontSize = most; ; fontSize--) {
    const lines = brokenLines(text, w, fontSize);
    const room = linesWithin(h, fontSize);
    if (lines.length <= room) return { text, fontSize };
    if (fontSize > least) continue;
    return { text: lines.slice(0, room).join('').trimEnd().replace(/..$/su, '…'), fontSize };
  }
}

function widthInEms(character: string): number {
  if (/[iljtfrI.,:;'|!()[\] -]/.test(character)) return 0.32;
  if (/[mwMW%@…–—]/.test(character)) return 0.9;
  if (/[a-z0-9]/.test(character)) return 0.55;
  // Signs of eastern scripts are as wide as they are high.
  return character > '\u2e7f' ? 1 : 0.67;
}
