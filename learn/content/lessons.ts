/*
 * Joins the separately written lessons into one ordered list and picks out those of a given level.
 * The imports are sorted by path, whereas the array sets the teaching order: foundations,
 * building, controlling, claims. Importing a lesson is therefore not enough, as it appears only
 * once it is also placed in the array.
 */
import { loading } from './lessons/building/loading';
import { programmeLevels } from './lessons/building/programme-levels';
import { progress } from './lessons/building/progress';
import { reports } from './lessons/building/reports';
import { updates } from './lessons/building/updates';
import { claim } from './lessons/claims/claim';
import { concurrency } from './lessons/claims/concurrency';
import { contract } from './lessons/claims/contract';
import { delayAnalysis } from './lessons/claims/delay-analysis';
import { disruption } from './lessons/claims/disruption';
import { earnedSchedule } from './lessons/controlling/earned-schedule';
import { earnedValue } from './lessons/controlling/earned-value';
import { recovery } from './lessons/controlling/recovery';
import { risk } from './lessons/controlling/risk';
import { scheduleQuality } from './lessons/controlling/schedule-quality';
import { calendars } from './lessons/foundations/calendars';
import { criticalPath } from './lessons/foundations/critical-path';
import { durations } from './lessons/foundations/durations';
import { logic } from './lessons/foundations/logic';
import { planning } from './lessons/foundations/planning';
import { workBreakdown } from './lessons/foundations/work-breakdown';
import type { CourseLesson, LevelNumber } from './records';

/** All lessons, in the order of the course. */
export const LESSONS: CourseLesson[] = [
  planning,
  workBreakdown,
  durations,
  logic,
  criticalPath,
  calendars,
  programmeLevels,
  loading,
  progress,
  updates,
  reports,
  earnedValue,
  earnedSchedule,
  scheduleQuality,
  risk,
  recovery,
  contract,
  delayAnalysis,
  concurrency,
  disruption,
  claim,
];

/**
 * Returns the lessons in course order, because filtering keeps the order of the array. A level
 * that no lesson carries gives an empty array and no error.
 */
export function lessonsOf(level: LevelNumber): CourseLesson[] {
  // The level is read from each lesson's own `lvl`, not from its folder or its place in the list.
  // Each call builds a new array, so sorting the result leaves `LESSONS` as it is, but the lesson
  // objects inside are shared.
  return LESSONS.filter(({ lvl }) => lvl === level);
}
