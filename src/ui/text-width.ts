import { useMemo, useSyncExternalStore } from 'react';

/** Tells in which width a text has room, in pixels. */
export type TextMeasure = (text: string) => number;

/** Gives the measure of texts in the letters of an element on the screen. */
export function textMeasure(selector: string, weight?: string): TextMeasure {
  const { fontWeight, fontSize, fontFamily } = getComputedStyle(document.querySelector(selector) ?? document.body);
  return measureIn(`${weight ?? fontWeight} ${fontSize} ${fontFamily}`);
}

/**
 * Gives the measure of texts in a font, as style sheets write it: "600 12px Inter". It takes some milliseconds for 50,000
 * texts, since letters are measured once and added up. What letters that fit together save, is left as a little air.
 */
export function measureIn(font: string): TextMeasure {
  return measureWith(font, []);
}

/** The same where all figures have one width, as in columns. */
export function measureFiguresIn(font: string): TextMeasure {
  return measureWith(font, evenFigures(font));
}

/** Some letters may have been measured already, and are found by their codes. */
function measureWith(font: string, letters: number[]): TextMeasure {
  const pen = document.createElement('canvas').getContext('2d')!;
  pen.font = font;
  return (text) => {
    let width = 0;
    for (let i = 0; i < text.length; i++) {
      const code = text.charCodeAt(i);
      letters[code] ??= pen.measureText(text[i]).width;
      width += letters[code];
    }
    return width;
  };
}

/** The width, in whole pixels, in which each of some texts has room. */
export function widthForTexts(texts: Iterable<string>, widthOf: TextMeasure): number {
  let widest = 0;
  for (const text of texts) widest = Math.max(widest, widthOf(text));
  return Math.ceil(widest);
}

/** No canvas sets figures of one width, so the page has to. Some fonts widen hyphens with them. */
function evenFigures(font: string): number[] {
  const element = document.createElement('span');
  element.style.cssText = `position: absolute; font: ${font}; font-variant-numeric: tabular-nums`;
  document.body.append(element);
  const widths: number[] = [];
  for (const letter of '0123456789-') {
    element.textContent = letter;
    widths[letter.charCodeAt(0)] = element.getBoundingClientRect().width;
  }
  element.remove();
  return widths;
}

/** A measure in a font, which is another one once the font has been loaded. */
export function useTextMeasure(font: string, measure = measureIn): TextMeasure {
  const isLoaded = useSyncExternalStore(onFontsLoaded, () => document.fonts.check(font));
  // biome-ignore lint/correctness/useExhaustiveDependencies: until then, another font stands in
  return useMemo(() => measure(font), [font, isLoaded]);
}

export function onFontsLoaded(listener: () => void): () => void {
  document.fonts.addEventListener('loadingdone', listener);
  return () => document.fonts.removeEventListener('loadingdone', listener);
}
