import { chartPalette } from '../../core/reports/chart-colors';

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
  label: '5B6673',
  /** The rule along the top edge. */
  accent: '1F5FA8',
  background: 'FFFFFF',
  line: 'D5DCE3',
  /** Behind figures and totals. */
  ground: 'F2F5F8',
  good: '2E8540',
  warning: '9A5B00',
  bad: 'C4321F',
} as const;

/** A colour of the screen as slides have it. */
export function deckColor(color: string): string {
  return color.slice(1).toUpperCase();
}

/** The colours of series, in the order in which they are given. */
export const deckPalette: readonly string[] = chartPalette.map(deckColor);
