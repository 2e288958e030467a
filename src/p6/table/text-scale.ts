import type { AppConfig } from '../../state/app-config';

/** By how much the table is drawn wider than its layout says, so that a larger text size cuts off no date. */
export function tableScale({ fontSize }: AppConfig): number {
  // The table's text is a pixel smaller than the window's, and a layout's widths are meant for 12 pixels.
  return Math.max(1, (fontSize - 1) / 12);
}
