import type PptxGenJS from 'pptxgenjs';
import type { Widget, WidgetKind } from '../../core/reports/widget';
import type { Schedule } from '../../core/schedule/schedule';

/** The kinds of widget that become a chart on a slide. */
export const deckChartKinds: ReadonlySet<WidgetKind> = new Set([
  'scurve',
  'pscurve',
  'combo',
  'phasecurves',
  'histogram',
  'groupbars',
  'donut',
]);

/**
 * Puts the chart of a widget on its slide, of one of `deckChartKinds`. A sentence comes back when there is nothing to draw:
 * a chart without series would end the export.
 */
export function addDeckChart(_slide: PptxGenJS.Slide, _widget: Widget, _schedule: Schedule): string | null {
  return null;
}
