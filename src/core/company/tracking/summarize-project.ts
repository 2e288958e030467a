import { roundTo } from '../../../basics/numbers';
import { daysBetween, type Time } from '../../../basics/time';
import { projectEvMetrics } from '../../cost/earned-value';
import { hasOnlyPlannedDates } from '../../schedule/assigned-baseline';
import { countedSchedule, datedActivities } from '../../schedule/counted';
import { leastFloat } from '../../schedule/least-float';
import type { Schedule } from '../../schedule/schedule';
import { earliestStart, latestBaselineFinish, latestFinish } from '../../schedule/span';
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
  /** Of the budget, from 0 to 100, as `earnedPct`. */
  plannedPct: number | null;
  earnedPct: number | null;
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
  const activities = datedActivities(schedule.activities);
  const finish = latestFinish(activities);
  const baselineFinish = latestBaselineFinish(activities);
  const open = activities.filter(({ status }) => status !== 'complete');
  const float = leastFloat(schedule, open);
  return {
    id,
    code,
    name,
    eps: epsPathOf(schedule),
    dataDate,
    start: earliestStart(activities),
    finish,
    baselineFinish,
    hasOnlyPlannedDates: hasOnlyPlannedDates(schedule),
    finishVarianceDays: daysBetween(finish, baselineFinish, 0),
    activities: activities.length,
    critical: open.filter(({ critical }) => critical).length,
    minFloatDays: float && roundTo(float.days, 1),
    plannedPct: bac === 0 ? null : plannedPct * 100,
    earnedPct: bac === 0 ? null : earnedPct * 100,
    bac,
    ac,
    eac,
    spi,
    cpi,
  };
}
