/**
 * What a card shows of a project: its texts, rows, series and tones, ready for any screen, sheet or slide. Each kind of
 * widget has one builder of it, which shares file and name with what draws the card: `gaugeContent` in `gauge.ts` is for
 * `GaugeWidget` in `gauge.tsx`. Banners, notes and pictures show just their own texts (see `fillPlaceholders`), and
 * slicers the values of their dimension (see `dimensionValues`).
 */
export interface WidgetContent {
  /** Says what is missing, in place of all else. */
  missing?: string | undefined;
}
