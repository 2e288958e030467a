/*
 * Turns a schedule and a widget's settings into the parts of a ring: slices, caption, text for the
 * middle and a formatter for the values. Splits other than by weight count activities through
 * donutSplits. The split by weight takes its rows from groupProgress, so its values are shares.
 */
import type { Schedule } from '../../schedule/schedule';
import { donutToneColors, seriesColor } from '../chart-colors';
import type { DonutSlice } from '../chart-series';
import { donutSplits } from '../lists/donut-splits';
import { groupProgress } from '../progress/group-progress';
import { formatPercent } from '../texts';
import type { Widget } from '../widget';
import { widgetBasis } from './widget-basis';

export interface DonutFigures {
  slices: readonly DonutSlice[];
  caption: string;
  /** Stands in the middle; absent: the sum. */
  total?: string;
  fmtValue: (value: number) => string;
}

/** The slices of a ring: what each group weighs, or numbers of activities. */
export function donutFigures(schedule: Schedule, widget: Widget): DonutFigures {
  const { split = 'status', dimension = 'wbs1', weightage } = widget;
  // Counts leave `dimension` and `weightage` unused and set no `total`, so the sum stands in the
  // middle.
  if (split !== 'weight') {
    return {
      slices: donutSplits(schedule, split).map((slice) => ({ ...slice, color: donutToneColors[slice.tone] })),
      caption: split === 'status' ? 'activities' : 'open',
      fmtValue: String,
    };
  }
  const { rows } = groupProgress(schedule, { dimension, basis: widgetBasis(widget), weightage });
  // Here `weightage` is the weight of one row, hiding the widget's setting of that name. Colours
  // go by place, so reordered rows change colour.
  return {
    slices: rows.map(({ key, label, weightage }, place) => ({
      id: key,
      label,
      value: weightage,
      color: seriesColor(place),
    })),
    caption: 'weight %',
    total: '100%',
    fmtValue: (share) => formatPercent(share, 2),
  };
}
