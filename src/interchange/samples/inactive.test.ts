/*
 * Holds that an inactive activity counts for nothing, by asking many reports about two schedules:
 * one in which some activities are inactive, and one from which the same activities are deleted.
 * Both come from a single scheduling run, so a difference in an answer comes from the inactive
 * ones. To let a mistake show, these get dates far outside the project. A new report is covered by
 * adding it to the table of places.
 */
import { expect, test } from 'vitest';
import { dayMs } from '../../basics/time';
import { checkSchedule } from '../../core/checks/schedule-check';
import { summarizeProject } from '../../core/company/tracking/summarize-project';
import { spendingPlanRows, wbsBudgetSummary } from '../../core/cost/budget';
import { costAccountRollup } from '../../core/cost/cost-accounts';
import { projectEvMetrics } from '../../core/cost/earned-value';
import { resourceHistogram } from '../../core/cost/histogram';
import { sCurveSeries } from '../../core/cost/s-curve';
import { topDownEstimate } from '../../core/cost/top-down';
import { unitsByMonth, usageByPeriod } from '../../core/cost/usage';
import { deleteActivities } from '../../core/edits/activity-sets';
import { summarizeOverloads } from '../../core/engine/overloads';
import { buildScheduleLog } from '../../core/engine/schedule-log';
import { scheduleProject } from '../../core/engine/schedule-project';
import { listActivities } from '../../core/layouts/activity-rows';
import { livePanelReader } from '../../core/model/playback/live-panel';
import { milestoneRows } from '../../core/reports/lists/milestone-rows';
import { metricLabels } from '../../core/reports/metrics/metric-labels';
import { metricValue } from '../../core/reports/metrics/metric-value';
import { portfolioRow } from '../../core/reports/metrics/portfolio-row';
import { applySlices } from '../../core/reports/progress/slices';
import { readinessChecks } from '../../core/reports/setup/readiness';
import { buildOutlineRows } from '../../core/schedule/outline';
import type { Schedule } from '../../core/schedule/schedule';
import { scheduleSpan } from '../../core/schedule/span';
import { computeProjectStatistics } from '../../core/tasks/project/statistics';
import { summaryFigures } from '../../core/tasks/sheet/task-rows';
import { resourceUsageRows } from '../../core/tasks/usage/resource-usage';
import { taskUsageRows } from '../../core/tasks/usage/task-usage';
import { projectTimeline } from '../../core/tasks/views/timeline';
import { webSiteTopics } from '../website/topics';
import { buildWebSite } from '../website/web-site';
import { buildSampleProject } from './registry';

/**
 * The time of publishing is fixed, so that the two sites can't differ by the moment they were
 * built.
 */
const site = { title: '', theme: 'light', topics: webSiteTopics.map(({ id }) => id), publishedAt: 0 } as const;
const words = { activity: '', activities: '', dataDate: '', totalFloat: '' };
const bands = { groupBy: 'wbs', grandTotal: true, sort: [] } as const;

/** What is told of a project, by the place that tells it. */
const places: Record<string, (schedule: Schedule) => unknown> = {
  costs: (schedule) => [
    projectEvMetrics(schedule),
    sCurveSeries(schedule),
    spendingPlanRows(schedule, null),
    costAccountRollup(schedule),
    schedule.wbs.map(({ id }) => wbsBudgetSummary(schedule, id)),
  ],
  // With a weight of 1 for each WBS element, none is left out of the distribution.
  estimate: (schedule) => {
    const weights = Object.fromEntries(schedule.wbs.map(({ id }) => [id, 1]));
    return topDownEstimate(schedule, { resourceId: schedule.resources[0].id, weights, totalUnits: 1000 }).activities;
  },
  quantities: (schedule) => [
    usageByPeriod(schedule, { by: 'resource', step: 'month', measure: 'units' }).totals,
    resourceHistogram(schedule).bars,
    unitsByMonth(schedule),
  ],
  span: (schedule) => [scheduleSpan(schedule), scheduleSpan(schedule, 'baseline')],
  // The schedule that comes back is blanked, since one still holds the inactive activities and the
  // other does not. What else the run tells has to match.
  run: (schedule) => ({ ...scheduleProject(schedule), schedule: null }),
  log: (schedule) => buildScheduleLog(schedule, [], 0),
  check: checkSchedule,
  tracking: (schedule) => summarizeProject(schedule),
  portfolio: (schedule) => portfolioRow('1', schedule),
  figures: (schedule) => Object.keys(metricLabels).map((id) => metricValue(schedule, id)),
  cards: (schedule) => milestoneRows(applySlices(schedule, []), { showDone: true }),
  readiness: (schedule) => readinessChecks(schedule, { baselineId: null, words }),
  overloads: summarizeOverloads,
  // Only the bands are compared, by their dates and counts. The rows of the activities themselves
  // may differ, as inactive ones can still be listed.
  bands: (schedule) =>
    listActivities(schedule, bands).rows.flatMap((row) =>
      row.kind === 'band' ? [[row.start, row.finish, row.count]] : [],
    ),
  outline: (schedule) => buildOutlineRows(schedule, 'current').filter(({ kind }) => kind === 'wbs'),
  statistics: computeProjectStatistics,
  summaries: summaryFigures,
  usage: (schedule) => [taskUsageRows(schedule, new Set()), resourceUsageRows(schedule)],
  timeline: projectTimeline,
  // The moment shown is 1e10 ms, or nearly 116 days, after the data date.
  playback: (schedule) => livePanelReader()(schedule, [], schedule.dataDate! + 1e10, 'current', 'off'),
  website: (schedule) => buildWebSite(schedule, site),
};

const { activities, ...sample } = buildSampleProject('gis').schedule!;
/**
 * Picks places 3, 10, 17 and so on, which are spread over the project, and also its end: of 100
 * activities, places 91 to 99. So both gaps in the middle and a missing tail are tried.
 */
const isLeftOut = (place: number) => place % 7 === 3 || place > 0.9 * activities.length;
/**
 * A report that takes in even one of these dates gets a span that begins 1000 days before the data
 * date or ends 3000 days after it.
 */
const farAway = { start: sample.dataDate! - 1000 * dayMs, finish: sample.dataDate! + 3000 * dayMs };
/**
 * The low limit of 1 unit an hour makes overloads likely, so that their summary has something to
 * compare.
 */
const project = scheduleProject({
  ...sample,
  resources: sample.resources.map((resource) => ({ ...resource, maxUnitsPerHour: 1 })),
  activities: activities.map((one, place) => (isLeftOut(place) ? { ...one, ...farAway, inactive: true } : one)),
}).schedule;
/**
 * Deleting comes after scheduling, so the activities that stay have the same dates in both
 * schedules. The ids are taken from the list before the run, by the same test of places that made
 * them inactive.
 */
const without = deleteActivities(
  project,
  activities.filter((_, place) => isLeftOut(place)).map(({ id }) => id),
);

test.each(Object.entries(places))('inactive activities are as good as deleted: %s', (_, tell) => {
  expect(tell(project)).toEqual(tell(without));
});
