import { parseDateText } from '../../basics/dates';
import { entryOf } from '../../basics/grouping';
import { makeId } from '../../basics/ids';
import { decimalsBeside, roundTo } from '../../basics/numbers';
import { remembered } from '../../basics/remembered';
import { daysBetween, type Time, timeToDateInput, utcDayStart, wallClockNow } from '../../basics/time';
import { memberCode, rowMember, withProjectOfActivity } from '../merged-projects/members';
import type { Activity } from '../schedule/activity';
import { dayHours, wbsPaths } from '../schedule/lookups';
import { activityMember } from '../schedule/own-project';
import type { RegisterRow, Schedule, WbsNode } from '../schedule/schedule';
import { parseQuantity } from '../schedule/typed-text';

/** What thresholds can watch; each reads a number from an activity, or null. */
export const thresholdParameters: ReadonlyMap<string, (activity: Activity, dayHours: number) => number | null> =
  new Map([
    ['Total Float', (activity, hours) => inDays(activity.totalFloatHours, hours)],
    ['Free Float', (activity, hours) => inDays(activity.freeFloatHours, hours)],
    ['Start Date Variance', ({ baselineStart, start }) => daysBetween(start, baselineStart)],
    ['Finish Date Variance', ({ baselineFinish, finish }) => daysBetween(finish, baselineFinish)],
    ['Remaining Duration', (activity, hours) => inDays(activity.remainingDurationHours, hours)],
    [
      'Remaining Duration % of Original',
      ({ remainingDurationHours, originalDurationHours }) =>
        originalDurationHours ? ((remainingDurationHours ?? 0) / originalDurationHours) * 100 : null,
    ],
    ['% Complete', (activity) => activity.percentComplete],
  ]);

function inDays(hours: number | null | undefined, hoursPerDay: number): number | null {
  return hours == null ? null : hours / hoursPerDay;
}

interface ThresholdResult {
  schedule: Schedule;
  /** Issues that were added. */
  created: number;
  /** Values that were compared. */
  checked: number;
  /** Thresholds left out because of a text that cannot be read, as "<column>: <text>". */
  unreadable: string[];
}

interface Threshold {
  parameter: string;
  measure: (activity: Activity, dayHours: number) => number | null;
  lower: number | null;
  upper: number | null;
  wbs: string;
  from: Time | null;
  to: Time | null;
  responsible: string;
}

/** Raises an issue for every activity that is outside the bounds of a threshold, unless there is one already. */
export function applyThresholds(schedule: Schedule, now: Time = wallClockNow()): ThresholdResult {
  const result: ThresholdResult = { schedule, created: 0, checked: 0, unreadable: [] };
  const issues = schedule.registers?.issues ?? [];
  // Of several projects that are open as one, each has its own issues, and an A1010 may be in all of them.
  const known = new Map<string | null, Set<string>>();
  const namesOf = (member: string | null) => entryOf(known, member, () => new Set());
  for (const issue of issues) namesOf(rowMember(schedule, issue)).add(issue.values['Issue Name'] ?? '');
  const memberOf = (activity: Activity) => (schedule.projects?.length ? activityMember(schedule, activity) : null);
  const added: RegisterRow[] = [];
  const today = timeToDateInput(now);
  const paths = wbsPaths(schedule.wbs);
  for (const row of schedule.registers?.thresholds ?? []) {
    const threshold = readThreshold(schedule, row, result.unreadable);
    if (!threshold) continue;
    for (const activity of schedule.activities) {
      if (!isWatched(activity, threshold, paths)) continue;
      const value = threshold.measure(activity, dayHours(schedule, activity));
      if (value === null || !Number.isFinite(value)) continue;
      result.checked++;
      const missed = missedBound(threshold, value);
      if (missed === null) continue;
      const shown = roundTo(value, decimalsBeside(missed, value, 1));
      const name = `${threshold.parameter} ${shown} on ${activity.code}`;
      const names = namesOf(memberOf(activity));
      if (names.has(name)) continue;
      names.add(name);
      added.push(withProjectOfActivity(schedule, issueOf(activity, name, threshold, today)));
    }
  }
  result.created = added.length;
  if (added.length > 0) {
    result.schedule = { ...schedule, registers: { ...schedule.registers, issues: [...issues, ...added] } };
  }
  return result;
}

/** A row of the register; null when it is switched off, watches nothing known or cannot be read. */
function readThreshold(schedule: Schedule, row: RegisterRow, unreadable: string[]): Threshold | null {
  const { values } = row;
  const textOf = (title: string) => (values[title] ?? '').trim();
  const parameter = textOf('Parameter');
  const measure = thresholdParameters.get(parameter);
  if (!measure || textOf('Status').toLowerCase() === 'disabled') return null;
  const wbs = watchedWbs(schedule, row);
  const unread = [
    ...(wbs === null ? ['WBS'] : []),
    ...['From Date', 'To Date'].filter((title) => textOf(title) !== '' && parseDateText(textOf(title)) === null),
    ...['Lower Threshold', 'Upper Threshold'].filter((title) => !isReadableBound(textOf(title))),
  ];
  if (wbs === null || unread.length > 0) {
    unreadable.push(...unread.map((title) => `${title}: ${textOf(title)}`));
    return null;
  }
  return {
    parameter,
    measure,
    lower: readBound(textOf('Lower Threshold')),
    upper: readBound(textOf('Upper Threshold')),
    wbs,
    from: parseDateText(textOf('From Date')),
    to: parseDateText(textOf('To Date')),
    responsible: values.Responsible ?? '',
  };
}

/** The WBS path that a threshold is confined to, from the top; empty for none, null when nothing has that path. */
export function watchedWbs(schedule: Schedule, row: RegisterRow): string | null {
  const typed = (row.values.WBS ?? '').trim();
  if (typed === '') return typed;
  const member = rowMember(schedule, row);
  const code = member === null ? schedule.projectCode : memberCode(schedule, member);
  // A path can begin with its project, as it does while several are open as one.
  const inProject = typed.startsWith(`${code}.`) ? typed.slice(code.length + 1) : typed;
  const places = member === null ? [typed, inProject] : [`${code}.${inProject}`, typed];
  return places.find((path) => wbsPlaces(schedule.wbs).has(path)) ?? null;
}

/** The paths of all elements with what they begin with: a code can have dots of its own. */
const wbsPlaces = remembered((wbs: readonly WbsNode[]) => {
  const places = new Set<string>();
  for (const path of wbsPaths(wbs).values()) {
    for (let end = path.length; end > 0; end = path.lastIndexOf('.', end - 1)) places.add(path.slice(0, end));
  }
  return places;
});

/** Whether a text can stand for a bound. One without any digit, such as "n/a", stands for none. */
export function isReadableBound(text: string): boolean {
  return !/\d/.test(text) || readBound(text) !== null;
}

/** A bound in days or percent. */
function readBound(text: string): number | null {
  const quantity = parseQuantity(text);
  return quantity && /^(d|days?|%)?$/.test(quantity.unit) ? quantity.value : null;
}

function isWatched(
  { status, type, inactive, wbsId, start, finish }: Activity,
  { wbs, from, to }: Threshold,
  paths: ReadonlyMap<string, string>,
): boolean {
  if (status === 'complete' || type === 'wbs-summary' || inactive) return false;
  const path = paths.get(wbsId ?? '') ?? '';
  if (wbs !== '' && path !== wbs && !path.startsWith(`${wbs}.`)) return false;
  if (from !== null && (finish ?? 0) < utcDayStart(from)) return false;
  return to === null || start === null || utcDayStart(start) <= to;
}

function missedBound({ lower, upper }: Threshold, value: number): number | null {
  if (lower !== null && value < lower) return lower;
  return upper !== null && value > upper ? upper : null;
}

function issueOf(activity: Activity, name: string, threshold: Threshold, today: string): RegisterRow {
  const { parameter, lower, upper, responsible } = threshold;
  return {
    id: makeId('issues'),
    activityId: activity.id,
    values: {
      'Issue Name': name,
      Priority: 'Normal',
      Status: 'Open',
      Responsible: responsible,
      'Date Identified': today,
      Notes: `Raised by threshold: ${parameter} outside ${lower ?? '–∞'} … ${upper ?? '+∞'}`,
    },
  };
}
