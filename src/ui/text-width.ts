/** Gives the function that tells how wide a text is, in pixels, in the letters of an element on the screen. */
export function textMeasure(selector: string, weight = ''): (text: string) => number {
  const pen = document.createElement('canvas').getContext('2d')!;
  const { fontSize, fontFamily } = getComputedStyle(document.querySelector(selector) ?? document.body);
  pen.font = `${weight} ${fontSize} ${fontFamily}`.trim();
  return (text) => pen.measureText(text).width;
}
