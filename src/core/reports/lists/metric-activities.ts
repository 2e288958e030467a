/*
 * Turns the id of a metric into a titled list of the activities behind its figure. A table holds
 * one maker for each metric that has a list; most makers come from two helpers, which tie a title
 * to a test on activities or on relationships. Nothing is computed until a list is asked for, and
 * the rows come from the same tests that figures can count with.
 */
import { counted } from '../../../basics/texts';
import type { Activity } from '../../schedule/activity';
import type { Schedule } from '../../schedule/schedule';
import { type ActivityTestId, activitiesPassing, latelyDays, soonDays } from './activity-tests';
import { type LinkTestId, successorsPassing } from './link-tests';

/** The activities behind a figure, in the order of the project. */
interface DrillDownList {
  title: string;
  rows: readonly Activity[];
}

interface DrillDownOptions {
  /** The window of the metrics that look some days back or ahead. */
  days?: number | undefined;
}

/** Whether there is a list behind a metric, so that its figure can be clicked. */
export function isDrillable(metric: string | undefined): boolean {
  // Only own keys count; a plain lookup would also find inherited ones such as "toString".
  return metric !== undefined && Object.hasOwn(lists, metric);
}

/** The activities behind a metric; null for one without a list. */
export function drillDownList(
  schedule: Schedule,
  metric: string,
  { days }: DrillDownOptions = {},
): DrillDownList | null {
  // The check has to come before the lookup, as the type of the table promises a maker for any
  // string.
  return isDrillable(metric) ? lists[metric](schedule, days) : null;
}

type ListMaker = (schedule: Schedule, days?: number) => DrillDownList;

/**
 * Shared by the metrics about the finish, which have no set of activities of their own. It must
 * stand above the table, which reads it while the module loads; the helpers are function
 * declarations and may stand below.
 */
const drivers = passing('Open critical activities (they drive the finish)', 'critical');

/**
 * Titles that name 44 days repeat the limit of the tests for high float and long duration as plain
 * text, so the two have to change together.
 */
const lists: Readonly<Record<string, ListMaker>> = {
  critical: passing('Open critical activities', 'critical'),
  late: passing('Late against the baseline', 'late'),
  // The default is filled in here, not left to the test, because the title needs the number too:
  // without days, both say 14.
  startingSoon: (schedule, days = soonDays) => ({
    title: `Starting in the next ${counted(days, 'day')}`,
    rows: activitiesPassing(schedule, 'startingSoon', days),
  }),
  activities: passing('All activities', 'all'),
  bei: passing('Due by the data date (baseline) but not complete', 'missed'),
  // Shows what was missed, not what was planned: work with a baseline finish in the window that is
  // still open.
  ppc: (schedule, days = latelyDays) => ({
    title: `Planned to finish in the last ${counted(days, 'day')} but not complete`,
    rows: activitiesPassing(schedule, 'missedLately', days),
  }),
  startsOnTime: passing('Started later than the baseline start', 'startedLate'),
  finishesOnTime: passing('Finished later than the baseline finish', 'finishedLate'),
  missingLogic: passing('Open activities missing a predecessor or successor', 'missingLogic'),
  leads: successors('Successors of relationships with a lead', 'lead'),
  lags: successors('Successors of relationships with a lag', 'lag'),
  fsPct: successors('Successors of SS, FF and SF relationships', 'notFinishToStart'),
  hardConstraints: passing('Open activities with a mandatory constraint', 'hardConstraint'),
  highFloat: passing('Open activities with more than 44 days of float', 'highFloat'),
  negFloat: passing('Open activities with negative float', 'negativeFloat'),
  longDuration: passing('Open activities with more than 44 days remaining', 'longDuration'),
  invalidDates: passing('Activities with invalid dates', 'invalidDates'),
  finishVariance: drivers,
  finish: drivers,
  esFinish: drivers,
  cpli: drivers,
};

/**
 * Ignores the days it is called with, so a test with a window would fall back to its default here.
 */
function passing(title: string, test: ActivityTestId): ListMaker {
  return (schedule) => ({ title, rows: activitiesPassing(schedule, test) });
}

/**
 * Rows are activities, not links, so there can be fewer than the figure counts: two links to one
 * activity give one row, and a link to a summary gives none.
 */
function successors(title: string, test: LinkTestId): ListMaker {
  return (schedule) => ({ title, rows: successorsPassing(schedule, test) });
}
