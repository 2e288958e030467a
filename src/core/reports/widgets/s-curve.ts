/*
 * Prepares the earned-value chart of a widget. The basis is settled first, then the remembered
 * step takes the series for it, drops the hidden ones and adds the data date markers.
 */
import type { EvBasis } from '../../cost/earned-value';
import type { Schedule } from '../../schedule/schedule';
import { earnedValueFigures } from '../analysis/earned-value-figures';
import type { ChartMarker, ChartSeries } from '../chart-series';
import { hasMeasure } from '../metrics/project-figures';
import { rememberedFigures } from '../remembered-figures';
import type { Widget } from '../widget';
import { allHidden, dataDateColors, dataDateMarkers } from './chart-texts';
import { hiddenSeries } from './widget-kinds';

export interface SCurveFigures {
  /** What to say in place of the chart. */
  missing?: string;
  unit: string;
  series: readonly ChartSeries[];
  markers: readonly ChartMarker[];
}

/** The lines of the earned-value view that a widget shows; in hours where nothing has a cost. */
export function sCurveFigures(schedule: Schedule, widget: Widget): SCurveFigures {
  // Hours are used when the widget asks for them, and also when the schedule has no cost, whatever
  // the widget asks for.
  const basis = widget.measure === 'hours' || !hasMeasure(schedule, 'cost') ? 'hours' : 'cost';
  return shownLines(schedule, { basis, hidden: hiddenSeries(widget) });
}

interface SCurveOptions {
  basis: EvBasis;
  hidden: readonly string[];
}

/**
 * It gets only the settled basis and the hidden ids, so no other setting of the widget can change
 * the result. An empty curve is reported before hidden lines are.
 */
const shownLines = rememberedFigures((schedule, { basis, hidden }: SCurveOptions): SCurveFigures => {
  const { curve, series } = earnedValueFigures(schedule, basis);
  // Widgets hide the forecast as "fc" while its series has the id "forecast", so a hidden "fc"
  // must be matched to that series.
  const shown = series.filter(({ id }) => !hidden.includes(id === 'forecast' ? 'fc' : id));
  return {
    ...(curve.length === 0
      ? { missing: 'No cost or labour data in this project.' }
      : shown.length === 0 && { missing: allHidden }),
    unit: basis === 'hours' ? 'h' : '',
    series: shown,
    markers: dataDateMarkers(schedule, dataDateColors.amounts),
  };
});
