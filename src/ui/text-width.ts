import { remembered } from '../basics/remembered';

/** Tells how wide a text is, in pixels. */
export type TextMeasure = (text: string) => number;

/** Gives the measure of texts in the letters of an element on the screen. */
export function textMeasure(selector: string, weight = ''): TextMeasure {
  const { fontSize, fontFamily } = getComputedStyle(document.querySelector(selector) ?? document.body);
  return measureIn(`${weight} ${fontSize} ${fontFamily}`.trim());
}

/** Gives the measure of texts in a font, as style sheets write it: "600 12px Inter". */
export function measureIn(font: string): TextMeasure {
  const pen = document.createElement('canvas').getContext('2d')!;
  pen.font = font;
  return (text) => pen.measureText(text).width;
}

/**
 * The width, in pixels, in which each of some texts has room. It takes some milliseconds for 50,000, because letters are
 * measured once and added up. What letters that fit together save, it leaves as a little air.
 */
export function widthForTexts(texts: Iterable<string>, widthOf: TextMeasure): number {
  const letters = lettersOf(widthOf);
  let widest = 0;
  for (const text of texts) {
    let width = 0;
    for (let i = 0; i < text.length; i++) {
      const code = text.charCodeAt(i);
      letters[code] ??= widthOf(text[i]);
      width += letters[code];
    }
    if (width > widest) widest = width;
  }
  return Math.ceil(widest);
}

/** The widths of letters by their codes. */
const lettersOf = remembered((_measure: TextMeasure): number[] => []);

/** Figures as they are measured where all have one width: no canvas sets them so, and some fonts widen hyphens with them. */
export function evenFigures(text: string): string {
  return text.replace(/[\d-]/g, '0');
}
