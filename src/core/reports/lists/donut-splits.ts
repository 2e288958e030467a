/*
 * Counts the weighted activities of a schedule into the slices of a donut. For each split, a
 * function names the slice of an activity, or gives null to leave it out, and a fixed table says
 * which slices there are, in what order, with what label and tone. The result is remembered, hence
 * the read-only list.
 */
import { countedBy } from '../../../basics/grouping';
import type { Activity } from '../../schedule/activity';
import { dayHours } from '../../schedule/lookups';
import type { Schedule } from '../../schedule/schedule';
import type { ColorTone } from '../chart-colors';
import { rememberedFigures } from '../remembered-figures';
import { statusTexts } from '../texts';
import type { Widget } from '../widget';
import { isOpen, isWeightedActivity } from './activity-tests';

/** By what activities are counted. */
export type DonutSplit = Exclude<NonNullable<Widget['split']>, 'weight'>;

interface SplitSlice {
  id: string;
  label: string;
  /** The number of activities. */
  value: number;
  tone: ColorTone;
}

/** The number of activities by their status, or of the open ones by their float or by whether they are critical. */
export const donutSplits = rememberedFigures((schedule: Schedule, split: DonutSplit): readonly SplitSlice[] => {
  if (split === 'status') return countSlices(schedule, statusSlices, ({ status }) => status);
  if (split === 'critical') {
    return countSlices(schedule, criticalSlices, (activity) => {
      if (!isOpen(activity)) return null;
      return activity.critical ? 'critical' : 'other';
    });
  }
  return countSlices(schedule, floatSlices, (activity) => {
    const { totalFloatHours } = activity;
    // Missing float must be ruled out before the division: null divided by the hours of a day is 0
    // in JavaScript and would land in the zero band.
    return isOpen(activity) && totalFloatHours !== null
      ? floatBand(totalFloatHours / dayHours(schedule, activity))
      : null;
  });
});

type Slices = readonly (readonly [id: string, label: string, tone: SplitSlice['tone']])[];

/**
 * The ids have to match what the slice functions return; a value without an entry in its table
 * goes uncounted.
 */
const statusSlices: Slices = [
  ['complete', statusTexts.complete, 'good'],
  ['in-progress', statusTexts['in-progress'], 'info'],
  ['not-started', statusTexts['not-started'], 'neutral'],
];
const criticalSlices: Slices = [
  ['critical', 'Critical', 'critical'],
  ['other', 'Not critical', 'neutral'],
];
const floatSlices: Slices = [
  ['negative', 'Negative float', 'critical'],
  ['zero', 'Zero float', 'serious'],
  ['low', '1–10 days', 'warning'],
  ['healthy', 'Over 10 days', 'good'],
];

/**
 * Takes unrounded days, so 7 of 8 hours (0.875) is zero and 81 of 8 hours (10.125) is already
 * healthy.
 */
function floatBand(days: number): string {
  if (days < 0) return 'negative';
  if (days < 1) return 'zero';
  return days <= 10 ? 'low' : 'healthy';
}

function countSlices(
  { activities }: Schedule,
  slices: Slices,
  sliceOf: (activity: Activity) => string | null,
): SplitSlice[] {
  const counts = countedBy(activities.filter(isWeightedActivity), sliceOf);
  // Going through the table rather than the counts keeps the order fixed and gives a slice of 0
  // where nothing was counted.
  return slices.map(([id, label, tone]) => ({ id, label, value: counts.get(id) ?? 0, tone }));
}
