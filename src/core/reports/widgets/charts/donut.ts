/*
 * Turns a schedule into the slices of a ring chart. A widget split by 'weight' takes its slices
 * from the weighted groups of groupProgress; any other split takes counts of activities from
 * donutSplits. Both ways return the same shape, and donutContent then adds the message for a ring
 * with nothing to draw.
 */
import type { Schedule } from '../../../schedule/schedule';
import { donutToneColors, seriesColor } from '../../chart-colors';
import type { DonutSlice } from '../../chart-series';
import { type DonutSplit, donutSplits } from '../../lists/donut-splits';
import { groupProgress } from '../../progress/group-progress';
import { formatPercent } from '../../texts';
import type { Widget } from '../../widget';
import { widgetGrouping } from '../widget-basis';
import type { WidgetContent } from '../widget-content';

interface DonutContent extends WidgetContent {
  slices: readonly DonutSlice[];
  caption: string;
  /** Stands in the middle; absent: the sum. */
  total?: string;
  fmtValue: (value: number) => string;
}

/** The slices of a ring: what each group weighs, or numbers of activities. */
export function donutContent(schedule: Schedule, widget: Widget): DonutContent {
  const content = widget.split === 'weight' ? weights(schedule, widget) : counts(schedule, widget.split);
  // Slices that are all zero count as nothing, just like an empty list: `some` is false for both.
  return { ...content, missing: content.slices.some(({ value }) => value > 0) ? undefined : 'Nothing to show.' };
}

/**
 * An unset split becomes 'status' here, so the caption can compare against that name and need not
 * handle undefined.
 */
function counts(schedule: Schedule, split: DonutSplit = 'status'): DonutContent {
  return {
    slices: donutSplits(schedule, split).map((slice) => ({ ...slice, color: donutToneColors[slice.tone] })),
    caption: split === 'status' ? 'activities' : 'open',
    fmtValue: String,
  };
}

function weights(schedule: Schedule, widget: Widget): DonutContent {
  const { rows, total } = groupProgress(schedule, widgetGrouping(widget));
  return {
    slices: rows.map(({ key, label, weightage }, place) => ({
      id: key,
      label,
      value: weightage,
      color: seriesColor(place),
    })),
    caption: 'weight %',
    // Of typed weights, a filter can leave less than all.
    total: formatPercent(total.weightage, 0),
    fmtValue: (share) => formatPercent(share, 2),
  };
}
