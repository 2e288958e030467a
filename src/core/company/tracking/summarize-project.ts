import { roundTo } from '../../../basics/numbers';
import { dayMs, earlier, later, type Time } from '../../../basics/time';
import { projectEvMetrics } from '../../cost/earned-value';
import type { Activity } from '../../schedule/activity';
import { hasOnlyPlannedDates } from '../../schedule/assigned-baseline';
import { countedSchedule } from '../../schedule/counted';
import { hoursAsDays, projectHoursPerDay } from '../../schedule/lookups';
import type { Schedule } from '../../schedule/schedule';
import { actualOrPlannedDates } from '../../schedule/span';
import { withSoundBaseline } from '../../schedule/stray-dates';
import { type EpsPath, epsPathOf } from '../eps-path';

/** A project in one line, to be held against others. What cannot be told is null. */
export interface TrackingRow {
  /** The stored project's id. */
  id: string;
  code: string;
  name: string;
  eps: EpsPath;
  dataDate: Time | null;
  start: Time | null;
  finish: Time | null;
  baselineFinish: Time | null;
  /** No baseline is assigned, and its finish is only the planned one. */
  hasOnlyPlannedDates: boolean;
  /** In calendar days; negative when the project finishes after its baseline. */
  finishVarianceDays: number | null;
  activities: number;
  /** The critical activities that are still open. */
  critical: number;
  minFloatDays: number | null;
  /** From 0 to 100, as `earnedPct`. */
  plannedPct: number;
  earnedPct: number;
  bac: number;
  ac: number;
  eac: number;
  spi: number | null;
  cpi: number | null;
}

/** The figures of a project at its data date. WBS summaries only repeat other activities, and count nowhere. */
export function summarizeProject(project: Schedule, id = project.projectId): TrackingRow {
  const schedule = countedSchedule(project);
  const { projectCode: code, projectName: name, dataDate } = schedule;
  const { plannedPct, earnedPct, bac, ac, eac, spi, cpi } = projectEvMetrics(schedule, 'cost');
  const { floatHours, ...figures } = activityFigures(withSoundBaseline(schedule.activities));
  const { finish, baselineFinish } = figures;
  return {
    id,
    code,
    name,
    eps: epsPathOf(schedule),
    dataDate,
    ...figures,
    hasOnlyPlannedDates: hasOnlyPlannedDates(schedule),
    finishVarianceDays:
      baselineFinish === null || finish === null ? null : roundTo((baselineFinish - finish) / dayMs, 0),
    minFloatDays: hoursAsDays(floatHours, projectHoursPerDay(schedule), 1),
    plannedPct: plannedPct * 100,
    earnedPct: earnedPct * 100,
    bac,
    ac,
    eac,
    spi,
    cpi,
  };
}

function activityFigures(all: readonly Activity[]) {
  let start: Time | null = null;
  let finish: Time | null = null;
  let baselineFinish: Time | null = null;
  let floatHours: number | null = null;
  let activities = 0;
  let critical = 0;
  for (const activity of all) {
    if (activity.type === 'wbs-summary') continue;
    activities++;
    const dates = actualOrPlannedDates(activity);
    start = earlier(start, dates.start);
    finish = later(finish, dates.finish);
    baselineFinish = later(baselineFinish, activity.baselineFinish);
    if (activity.status === 'complete') continue;
    if (activity.critical) critical++;
    const { totalFloatHours } = activity;
    if (totalFloatHours !== null && (floatHours === null || totalFloatHours < floatHours)) floatHours = totalFloatHours;
  }
  return { start, finish, baselineFinish, floatHours, activities, critical };
}
