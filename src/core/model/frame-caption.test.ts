/*
 * Checks where the caption of a frame is painted, and in which fonts, without a real canvas. Each
 * test hands a caption to a pen that only notes its calls, and compares the noted boxes and texts
 * with lengths worked out by hand. The pen's simple letter widths make these sums possible.
 */
import { expect, test } from 'vitest';
import { drawFrameCaption, type FrameCaption } from './frame-caption';

const legend = [
  { label: 'Install', color: '#00aa00' },
  { label: 'Remove', color: '#aa0000' },
];

test('the caption has the date at the top and the legend at the foot, in proportion to the picture', () => {
  const full = painted(1920, 1080, { title: 'North', date: '05-Mar-26', items: legend });
  expect(full.boxes).toEqual([
    // Nine letters, and the padding.
    [28, 28, 9 * 15 + 36, 100],
    [28, 1080 - 28 - 88, 7 * 11 + 74, 88],
  ]);
  expect(full.texts).toEqual([
    ['North', 46, 57, '500 22px Inter, Arial, sans-serif'],
    ['05-Mar-26', 46, 99, '700 30px Inter, Arial, sans-serif'],
    ['Install', 82, 991, '500 22px Inter, Arial, sans-serif'],
    ['Remove', 82, 1025, '500 22px Inter, Arial, sans-serif'],
  ]);
  const small = painted(1280, 720, { title: 'North', date: '05-Mar-26', items: legend });
  // 1280 by 720 is two thirds of the full picture, so each length times 1.5 must give the full
  // one, but for rounding.
  expect(small.boxes.flat().map((length) => length * 1.5)).toEqual(full.boxes.flat().map((n) => expect.closeTo(n)));
});

test('only what is given is painted, and nothing beyond the picture', () => {
  // A title alone paints nothing, not even an empty box.
  expect(painted(1920, 1080, { title: 'North', date: null, items: [] })).toEqual({ boxes: [], texts: [] });
  expect(painted(1920, 1080, { title: null, date: '05-Mar-26', items: null }).texts).toHaveLength(1);
  // At 11 a letter the title would take 5500, so the box stops at the margin of 28 on both sides.
  const wide = painted(1920, 1080, { title: 'n'.repeat(500), date: '05-Mar-26', items: null });
  expect(wide.boxes).toEqual([[28, 28, 1920 - 56, 100]]);
});

/** What a pen was asked for that takes every letter for half as wide as it is high. */
function painted(width: number, height: number, caption: FrameCaption) {
  const boxes: number[][] = [];
  const texts: unknown[][] = [];
  const pen = {
    font: '',
    // Reads the size from the font set at that moment: at 22px a letter is 11 wide, at 30px 15.
    measureText: (text: string) => ({ width: (text.length * Number(/([\d.]+)px/.exec(pen.font)?.[1])) / 2 }),
    // Only position and size are kept; the corner radius is cut off.
    roundRect: (...box: number[]) => boxes.push(box.slice(0, 4)),
    fillText: (text: string, x: number, y: number) => texts.push([text, x, y, pen.font]),
    ...Object.fromEntries(['save', 'restore', 'beginPath', 'fill', 'fillRect'].map((name) => [name, () => {}])),
  };
  drawFrameCaption(pen as unknown as CanvasRenderingContext2D, width, height, caption);
  return { boxes, texts };
}
