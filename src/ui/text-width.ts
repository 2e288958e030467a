import { useMemo, useSyncExternalStore } from 'react';

/** Tells in which width a text has room, in pixels. */
export type TextMeasure = (text: string) => number;

/** Gives the measure of texts in the letters of an element on the screen. */
export function textMeasure(selector: string, weight = ''): TextMeasure {
  const { fontSize, fontFamily } = getComputedStyle(document.querySelector(selector) ?? document.body);
  return measureIn(`${weight} ${fontSize} ${fontFamily}`.trim());
}

/**
 * Gives the measure of texts in a font, as style sheets write it: "600 12px Inter". It takes some milliseconds for 50,000
 * texts, since letters are measured once and added up. What letters that fit together save, is left as a little air.
 */
export function measureIn(font: string): TextMeasure {
  const pen = document.createElement('canvas').getContext('2d')!;
  pen.font = font;
  /** By their codes. */
  const letters: number[] = [];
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

/** Figures as they are measured where all have one width: no canvas sets them so, and some fonts widen hyphens with them. */
export function evenFigures(text: string): string {
  return text.replace(/[\d-]/g, '0');
}

/** The measure of texts in a font, which is another one once the font has been loaded. */
export function useTextMeasure(font: string): TextMeasure {
  const isLoaded = useSyncExternalStore(onFontsLoaded, () => document.fonts.check(font));
  // biome-ignore lint/correctness/useExhaustiveDependencies: until then, another font stands in
  return useMemo(() => measureIn(font), [font, isLoaded]);
}

export function onFontsLoaded(listener: () => void): () => void {
  document.fonts.addEventListener('loadingdone', listener);
  return () => document.fonts.removeEventListener('loadingdone', listener);
}
