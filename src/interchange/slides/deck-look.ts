/** Inches from the slide's top left corner, on slides of 13.333 × 7.5. */
export interface SlideBox {
  x: number;
  y: number;
  w: number;
  h: number;
}

/** Where the chart, table, text or image of a slide stands. */
export const contentBox: Readonly<SlideBox> = { x: 0.4, y: 1.2, w: 12.533, h: 5.7 };

export const deckFont = 'Segoe UI';

export const deckColors = {
  title: '1F2B38',
  text: '1D2733',
  muted: '6B7682',
  /** The rule along the top edge. */
  accent: '1F5FA8',
  background: 'FFFFFF',
} as const;

/** The colours of series, in the order in which they are given. */
export const deckPalette: readonly string[] = [
  '2F6FBF',
  'E07B39',
  '2E8540',
  '8E44AD',
  'C49A00',
  '16A2B8',
  'C4321F',
  '6B7682',
];
