/** The colours of series, in the order in which they are given. */
export const chartPalette: readonly string[] = [
  '#2a78d6',
  '#eb6834',
  '#1baf7a',
  '#eda100',
  '#e87ba4',
  '#008300',
  '#6250d6',
  '#e34948',
];
/** For every series beyond the palette: a repeated colour would stand for two things. */
export const overflowSeriesColor = '#8a8f98';

export const toneColors = {
  good: '#0ca30c',
  warning: '#fab219',
  serious: '#ec835a',
  critical: '#d03b3b',
  neutral: '#8a8f98',
  info: '#2a78d6',
} as const;

/** Tones that are told by a colour. */
export type ColorTone = keyof typeof toneColors;

/** On rings grey is a slice like the others, not a mere mark. */
export const donutToneColors = { ...toneColors, neutral: '#b9bec6' } as const;

export const comboColors = { bl: '#4b4fc4', act: '#1fbf5f', rem: '#f08c5a' } as const;

/** The colour of the series at a place of the list. */
export function seriesColor(place: number): string {
  return place < chartPalette.length ? chartPalette[place] : overflowSeriesColor;
}
