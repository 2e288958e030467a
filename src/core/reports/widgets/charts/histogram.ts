import { sum } from '../../../../basics/numbers';
import type { Schedule } from '../../../schedule/schedule';
import { noAssignments, type ResourceProfile, resourceProfile } from '../../analysis/resource-profile';
import { overflowSeriesColor } from '../../chart-colors';
import type { ChartMarker, ColoredSeries } from '../../chart-series';
import { rememberedFigures } from '../../remembered-figures';
import type { WidgetContent } from '../widget-content';
import { dataDateColors, dataDateMarkers } from './chart-parts';

interface HistogramContent extends WidgetContent, ResourceProfile {
  unit: string;
  marker: ChartMarker | undefined;
}

/**
 * The hours of labour and equipment by week, or another number of days: as used up to the data date, then as forecast.
 * Resources for which no colour is left are drawn as one.
 */
export function histogramContent(schedule: Schedule, stepDays?: number): HistogramContent {
  return contentOf(schedule, { stepDays });
}

const contentOf = rememberedFigures((schedule, options: { stepDays: number | undefined }): HistogramContent => {
  const profile = withOthersAsOne(resourceProfile(schedule, options));
  return {
    ...profile,
    missing: profile.bars.length === 0 ? noAssignments : undefined,
    unit: 'h',
    marker: dataDateMarkers(schedule, dataDateColors.amounts)[0],
  };
});

function withOthersAsOne({ bars, series }: ResourceProfile): ResourceProfile {
  const others = series.filter(({ color }) => color === overflowSeriesColor);
  if (others.length < 2) return { bars, series };
  const id = 'others';
  return {
    bars: bars.map(({ t, values }) => ({
      t,
      values: new Map([...values, [id, sum(others.map((one) => values.get(one.id) ?? 0))]]),
    })),
    series: [
      ...series.filter((one) => !others.includes(one)),
      { id, label: nameOf(others), color: overflowSeriesColor },
    ],
  };
}

/** A slicer can leave just a few of those without a colour: they are named then. */
function nameOf(others: readonly ColoredSeries[]): string {
  return others.length > 3 ? `${others.length} others` : others.map(({ label }) => label).join(', ');
}
