/*
 * Holds two sets of colors and text sizes for bands, listed from the outermost level inwards, and
 * picks the style for a given depth.
 */
import type { BandStyle } from './layout';

export const p6BandStyles: readonly BandStyle[] = [
  { bg: '#0000ff', fg: '#ffff00', size: 13 },
  { bg: '#80ff80', fg: '#000000', size: 12 },
  { bg: '#ffff00', fg: '#0000ff', size: 12 },
  { bg: '#0000ff', fg: '#ffffff', size: 11 },
  { bg: '#ff0000', fg: '#ffffff', size: 11 },
  { bg: '#80ffff', fg: '#000000', size: 11 },
  { bg: '#ff80ff', fg: '#000000', size: 11 },
  { bg: '#ffff80', fg: '#000000', size: 11 },
  { bg: '#000000', fg: '#ffffff', size: 11 },
  { bg: '#c0c0c0', fg: '#ffffff', size: 11 },
  { bg: '#008000', fg: '#ffffff', size: 11 },
  { bg: '#000080', fg: '#ffffff', size: 11 },
  { bg: '#804000', fg: '#ffffff', size: 11 },
  { bg: '#800080', fg: '#ffffff', size: 11 },
  { bg: '#ff8040', fg: '#ffffff', size: 11 },
];

/**
 * Only the backgrounds differ by level; text color and size are the same for all.
 */
const pastels = ['#fff8b8', '#d8f0cf', '#d7e8fb', '#f1ddf6', '#ffe2c7', '#e4e7eb'];

export const pastelBandStyles: readonly BandStyle[] = pastels.map((bg) => ({ bg, fg: '#1d2433', size: 12 }));

/** The style of a band; the last one serves all that lie deeper. */
export function bandStyleAt(styles: readonly BandStyle[], depth: number): BandStyle {
  // With the six pastels, depth 7 becomes index 5, the last. The list must not be empty, or the
  // index would be -1 and the result undefined.
  return styles[Math.min(depth, styles.length - 1)];
}
