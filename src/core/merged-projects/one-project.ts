import { ActivityIds } from '../schedule/activity-ids';
import { followsMsProject, isFromP6 } from '../schedule/lookups';
import type { Schedule, StoredBaseline } from '../schedule/schedule';
import { baselineKey, closedLinks } from './members';

/**
 * Makes several projects that are open as one a single project for good; their bands stay as its WBS. Of activities
 * that share an Activity ID, the later ones get the next free one.
 */
export function asOneProject(schedule: Schedule): Schedule {
  const { projects, ...single } = schedule;
  if (!projects) return schedule;
  const free = new ActivityIds(schedule.activities);
  const taken = new Set<string>();
  const codeByBaselineKey = new Map<string, string>();
  single.activities = schedule.activities.map((activity) => {
    const { projectId, onProjectCalendar, ...own } = activity;
    if (taken.has(own.code)) own.code = free.next(own.code);
    taken.add(own.code);
    codeByBaselineKey.set(baselineKey(schedule, activity), own.code);
    return own;
  });
  if (single.baselines) single.baselines = single.baselines.map((baseline) => rekeyed(baseline, codeByBaselineKey));
  const { sourceFormat } = projects[0].rest;
  // Its dates go on following the rules of P6, and its planned dates are no baseline.
  if (sourceFormat && projects.every(({ rest }) => isFromP6(rest))) single.sourceFormat = sourceFormat;
  // So they do of Microsoft Project, whose projects always say whether they have a status date.
  if (followsMsProject(schedule)) single.noStatusDate ??= false;
  const waiting = closedLinks(schedule);
  if (waiting.length > 0) single.externalRelationships = waiting;
  return single;
}

function rekeyed(baseline: StoredBaseline, newKeys: ReadonlyMap<string, string>): StoredBaseline {
  const dates = Object.entries(baseline.dates).map(([key, span]) => [newKeys.get(key) ?? key, span]);
  return { ...baseline, dates: Object.fromEntries(dates) };
}
