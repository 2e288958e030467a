/*
 * Turns the chosen levelling priorities into one comparator for sorting activities. Each priority
 * becomes a reader that takes a number or a text from an activity, and the comparator asks the
 * readers in turn until two values differ. The readers are made once per comparator, so that
 * definitions of user fields and priorities of projects are not looked up again for each pair.
 */
import { textOf } from '../../basics/keyed-texts';
import { compareNatural } from '../../basics/texts';
import type { Activity } from '../schedule/activity';
import { fieldToday } from '../schedule/field-names';
import { holdsFigures, keptFigure } from '../schedule/field-values';
import { type LevelingOptions, levelingPriorities } from '../schedule/options';
import { activityMember } from '../schedule/own-project';
import type { Schedule } from '../schedule/schedule';

type Reader = (activity: Activity) => number | string;

/** Sorts after every text. */
const missing = '\uffff';

/**
 * An absent total float counts as infinite and sorts last, while an absent date counts as 0 and
 * sorts first.
 */
const readers: ReadonlyMap<string, Reader> = new Map<string, Reader>([
  ['leveling-priority', (a) => a.levelingPriority ?? 3],
  ['total-float', (a) => a.totalFloatHours ?? Number.POSITIVE_INFINITY],
  ['late-start', (a) => a.lateStart ?? a.start ?? 0],
  ['early-start', (a) => a.start ?? 0],
  ['late-finish', (a) => a.lateFinish ?? a.finish ?? 0],
  ['early-finish', (a) => a.finish ?? 0],
  ['original-duration', (a) => a.originalDurationHours ?? 0],
  ['remaining-duration', (a) => a.remainingDurationHours ?? 0],
  // Microsoft Project gives the most important task the highest number.
  ['msp-priority', (a) => 1000 - (a.priority ?? 500)],
]);

/** Compares two activities by which of them gets its resources first. */
export function levelingComparator(
  options: Partial<LevelingOptions>,
  schedule: Schedule,
): (a: Activity, b: Activity) => number {
  const keys = levelingPriorities(options).map(({ field, desc = false }) => ({
    read: readerOf(field, schedule),
    direction: desc ? -1 : 1,
  }));
  return (a, b) => {
    for (const { read, direction } of keys) {
      const difference = compareValues(read(a), read(b));
      if (difference !== 0) return difference * direction;
    }
    return compareNatural(a.code, b.code);
  };
}

function compareValues(a: number | string, b: number | string): number {
  // Needed for infinite floats too: infinity minus infinity is NaN, which the comparator would
  // take for a difference.
  if (a === b) return 0;
  return typeof a === 'number' && typeof b === 'number' ? a - b : compareNatural(String(a), String(b));
}

function readerOf(kept: string, schedule: Schedule): Reader {
  const field = fieldToday(schedule, kept);
  if (field === 'project-priority') return projectPriority(schedule);
  if (field.startsWith('code:')) {
    const name = field.slice('code:'.length);
    return ({ codes }) => textOf(codes, name) || missing;
  }
  if (field.startsWith('udf:')) {
    const name = field.slice('udf:'.length);
    // A field without a definition counts as text. A type that holds no figures is still tried as
    // a number, and the text itself is compared only where no figure comes out.
    const { type = 'text' } = schedule.udfDefs?.find((one) => one.name === name) ?? {};
    const figures = holdsFigures(type) ? type : 'number';
    return ({ userFields }) => {
      const text = textOf(userFields, name);
      return keptFigure(figures, text) ?? (text || missing);
    };
  }
  return readers.get(field) ?? (({ code }) => code);
}

/**
 * The priority of the activity's own project comes first, then that of the whole schedule, then
 * 500.
 */
function projectPriority(schedule: Schedule): Reader {
  const { projects = [], strategicPriority = 500 } = schedule;
  const priorities = new Map(projects.map(({ key, rest }) => [key, rest.strategicPriority]));
  return (activity) => priorities.get(activityMember(schedule, activity) ?? '') ?? strategicPriority;
}
