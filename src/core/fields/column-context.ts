/*
 * Gathers what column getters and setters need beyond the activity itself, such as link texts,
 * resource names, costs and compared baselines. `columnContext` hands out a context remembered per
 * settings and schedule. Its costly parts are worked out when first read and then shared by all
 * rows. `linkTexts` writes relationships for display, and `namesLinks` uses it again with the unit
 * and decimals of a given text to tell whether that text means the same links.
 */
import { entryOf } from '../../basics/grouping';
import { roundTo } from '../../basics/numbers';
import { remembered } from '../../basics/remembered';
import { activityCosts } from '../cost/activity-costs';
import { lagDayHours } from '../merged-projects/lag-calendar';
import { projectNote } from '../merged-projects/members';
import type { Activity, Relationship } from '../schedule/activity';
import { linksInto, linksOutOf } from '../schedule/activity-records';
import { activityCalendar, byId, wbsPathOf } from '../schedule/lookups';
import { hasLeft } from '../schedule/resources';
import type { Schedule } from '../schedule/schedule';
import type { ColumnContext } from './column';
import { type DisplayPrefs, displaySettings } from './display';

/** Texts of relationships depend on the preferences too, so a context lasts as long as both stay. */
const contexts = remembered((_settings: Readonly<DisplayPrefs>) => remembered(makeContext));

/** What the columns need to read and change the activities of a schedule. */
export function columnContext(schedule: Schedule): ColumnContext {
  return contexts(displaySettings)(schedule);
}

function makeContext(schedule: Schedule): ColumnContext {
  // One pass over the relationships fills both directions, so `preds` and `succs` share this
  // result.
  const links = once(() => linkTexts(schedule));
  const resources = once(() => resourceNames(schedule));
  const baseline = (id: string | null | undefined) => schedule.baselines?.find((one) => one.id === id);
  return {
    s: schedule,
    // Without calendars in the schedule this is undefined, and callers have to provide for it.
    cal: (activity) => (schedule.calendars.length > 0 ? activityCalendar(schedule, activity) : undefined),
    wbsPath: (wbsId) => wbsPathOf(schedule.wbs, wbsId),
    // A getter puts the work off until a column reads it. Destructuring `{ preds }` or spreading
    // the context is such a read.
    get preds() {
      return links().preds;
    },
    get succs() {
      return links().succs;
    },
    get resNames() {
      return resources();
    },
    get cost() {
      return activityCosts(schedule);
    },
    bl2: baseline(schedule.compareBaselines?.bl2),
    bl3: baseline(schedule.compareBaselines?.bl3),
  };
}

/**
 * Whether a text names the links on one side of an activity, in whatever unit and with however many decimals it tells their
 * lags.
 */
export function namesLinks(schedule: Schedule, activity: Activity, side: 'preds' | 'succs', text: string): boolean {
  // Finds lags such as " +2d" or " -1.5h", but only before a comma or the end, so that similar
  // characters inside a code are passed over.
  const lags = [...text.matchAll(/ [+-]\d+(?:\.(\d+))?([dh])(?=,|$)/g)];
  const durationUnit = lags[0]?.[2] === 'h' ? 'h' : 'd';
  // "A: FS +1.5d, B: FS +2d" gives 1, the most decimals found. The links are then written with
  // that figure and compared as a whole, order included.
  const decimals = lags.reduce((most, [, fraction = '']) => Math.max(most, fraction.length), 0);
  const links = (side === 'preds' ? linksInto : linksOutOf)(schedule, activity.id);
  return text === linkTexts(schedule, links, { durationUnit, decimals })[side].get(activity.id)?.join(', ');
}

function once<Result>(make: () => Result): () => Result {
  let result: Result | undefined;
  return () => {
    // `??=` would call `make` again after an undefined or null result; the makers used here return
    // objects.
    result ??= make();
    return result;
  };
}

type LagFigures = Pick<DisplayPrefs, 'durationUnit' | 'decimals'>;

function linkTexts(
  schedule: Schedule,
  links: readonly Relationship[] = schedule.relationships,
  figures: LagFigures = displaySettings,
): Pick<ColumnContext, 'preds' | 'succs'> {
  const activities = byId(schedule.activities);
  const preds = new Map<string, string[]>();
  const succs = new Map<string, string[]>();
  for (const link of links) {
    const predecessor = activities.get(link.predecessorId);
    const successor = activities.get(link.successorId);
    // A link with an end outside the schedule's activities is left out on both sides.
    if (!predecessor || !successor) continue;
    const suffix = linkSuffix(schedule, link, predecessor, successor, figures);
    const called = (one: Activity, beside: Activity) => one.code + projectNote(schedule, one, beside) + suffix;
    entryOf(preds, successor.id, () => []).push(called(predecessor, successor));
    entryOf(succs, predecessor.id, () => []).push(called(successor, predecessor));
  }
  return { preds, succs };
}

/** ": FS +2d"; nothing for the usual link, finish to start without lag. */
function linkSuffix(
  schedule: Schedule,
  link: Relationship,
  predecessor: Activity,
  successor: Activity,
  { durationUnit, decimals }: LagFigures,
): string {
  const { type, lagHours } = link;
  if (lagHours === 0) return type === 'FS' ? '' : `: ${type}`;
  // A lag of 20 hours with 8-hour days and one decimal reads "+2.5d". A negative lag brings its
  // own sign, so only a plus is added.
  const lag = durationUnit === 'h' ? lagHours : lagHours / lagDayHours(schedule, link, predecessor, successor);
  return `: ${type} ${lagHours > 0 ? '+' : ''}${roundTo(lag, decimals)}${durationUnit}`;
}

function resourceNames(schedule: Schedule): Map<string, string[]> {
  const resources = byId(schedule.resources);
  const names = new Map<string, string[]>();
  for (const assignment of schedule.assignments) {
    const { activityId, resourceId } = assignment;
    const resource = resources.get(resourceId);
    // Assignments that `hasLeft` reports are not named, and a resource without a code goes by its
    // name.
    if (resource && !hasLeft(assignment)) entryOf(names, activityId, () => []).push(resource.code || resource.name);
  }
  return names;
}
