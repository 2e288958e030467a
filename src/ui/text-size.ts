export const standardTextSize = 13;

/** A width in CSS that has the given pixels at the standard text size or a smaller one, and grows with a larger one. */
export function grownWithText(pixels: number): string {
  return `max(${pixels}px, ${pixels / standardTextSize}em)`;
}

/** The same in pixels, for the text of an element. */
export function pixelsWithText(pixels: number, element: Element): number {
  return Math.max(pixels, (pixels / standardTextSize) * Number.parseFloat(getComputedStyle(element).fontSize));
}
