/**
 * What a card shows of a project: its texts, rows, series and tones, ready for any screen, sheet or slide. Each kind of
 * widget has one builder of it that shares file and name with what draws the card: `gaugeContent` in `gauge.ts` is drawn
 * by `GaugeWidget` in `gauge.tsx`. Banners, notes, pictures and slicers show only what they are told.
 */
export interface WidgetContent {
  /** Says what is missing, in place of all else. */
  missing?: string | undefined;
}
