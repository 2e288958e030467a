import type { Time } from '../../src/basics/time';
import type { Activity } from '../../src/core/schedule/activity';

/** What Primavera P6 is told about the progress of one activity. Null takes a date away there. */
export interface ProgressRow {
  /** The Activity ID. */
  code: string;
  actualStart: Time | null;
  actualFinish: Time | null;
  /** Working hours; null when nothing is known of them. */
  remainingHours: number | null;
  /** 0 to 100. */
  percent: number;
}

/** The fields of an activity that tell its progress. */
export type ActivityProgress = Pick<
  Activity,
  'code' | 'status' | 'percentComplete' | 'actualStart' | 'actualFinish' | 'remainingDurationHours'
>;

/**
 * The progress of a project. Activities that have not started are in it too: one whose progress was taken back here
 * would stay started in P6.
 */
export function progressOf({ activities }: { activities: readonly ActivityProgress[] }): ProgressRow[] {
  return activities.map(({ code, status, percentComplete, actualStart, actualFinish, remainingDurationHours }) => ({
    code,
    actualStart,
    actualFinish,
    remainingHours: status === 'complete' ? 0 : remainingDurationHours,
    percent: percentComplete,
  }));
}
