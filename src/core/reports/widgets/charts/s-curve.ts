/*
 * Prepares the earned-value curves of a project. The basis is settled by projectMeasure before
 * contentOf runs, so widgets that come to the same basis and the same hidden lines hand it equal
 * options. The figures come from earnedValueFigures; what is added here is the choice of lines,
 * the unit, the markers and the message for an empty chart.
 */
import type { EvBasis } from '../../../cost/earned-value';
import type { Schedule } from '../../../schedule/schedule';
import { earnedValueFigures } from '../../analysis/earned-value-figures';
import type { ChartMarker, ChartSeries } from '../../chart-series';
import { projectMeasure } from '../../metrics/project-figures';
import { rememberedFigures } from '../../remembered-figures';
import type { Widget } from '../../widget';
import type { WidgetContent } from '../widget-content';
import { allSeriesHidden, dataDateColors, dataDateMarkers } from './chart-parts';
import { hiddenSeries } from './hidden-series';

interface SCurveContent extends WidgetContent {
  unit: string;
  series: readonly ChartSeries[];
  markers: readonly ChartMarker[];
}

/** The lines of the earned-value view that a widget shows; in hours where nothing has a cost. */
export function sCurveContent(schedule: Schedule, widget: Widget): SCurveContent {
  return contentOf(schedule, { basis: projectMeasure(schedule, widget.measure), hidden: hiddenSeries(widget) });
}

interface SCurveOptions {
  basis: EvBasis;
  hidden: readonly string[];
}

const contentOf = rememberedFigures((schedule, { basis, hidden }: SCurveOptions): SCurveContent => {
  const { curve, series: all } = earnedValueFigures(schedule, basis);
  // The forecast has the id 'forecast' here but 'fc' among the ids that can be hidden. Without
  // this translation, hiding 'fc' would leave its line in place.
  const series = all.filter(({ id }) => !hidden.includes(id === 'forecast' ? 'fc' : id));
  const isEmpty = series.length === 0;
  return {
    missing: curve.length === 0 ? 'No cost or labour data in this project.' : isEmpty ? allSeriesHidden : undefined,
    unit: basis === 'hours' ? 'h' : '',
    series,
    markers: dataDateMarkers(schedule, dataDateColors.amounts),
  };
});
