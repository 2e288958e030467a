/*
 * Tells what a newer issue would change in the open schedule, without changing either. Activities
 * are matched by the counterparts, a map from ids of the open project to activities of the import,
 * as ids may differ between the two. Reversed, it yields the added and changed ones; as it stands,
 * the removed ones.
 */
import { daysBetween, type Time } from '../../basics/time';
import type { Activity, ActivityStatus } from '../../core/schedule/activity';
import { counterparts } from '../../core/schedule/counterparts';
import type { Schedule } from '../../core/schedule/schedule';
import { latestFinish } from '../../core/schedule/span';

/** What sets a newer issue of a schedule apart from the open one. */
export interface ScheduleUpdateSummary {
  added: { code: string; name: string }[];
  removed: { code: string; name: string }[];
  /** Those that moved, progressed or changed between active and inactive, the largest shift of the finish first. */
  changed: ActivityChange[];
  finishShiftDays: number | null;
  dataDateFrom: Time | null;
  dataDateTo: Time | null;
}

export interface ActivityChange {
  code: string;
  name: string;
  startShiftDays: number | null;
  finishShiftDays: number | null;
  statusFrom: ActivityStatus;
  statusTo: ActivityStatus;
  pctFrom: number;
  pctTo: number;
  /** Where the newer issue says so other than the open project. */
  becomes?: 'active' | 'inactive';
}

export function summarizeScheduleUpdate(
  open: Schedule,
  imported: Schedule,
  later = counterparts(open, imported),
): ScheduleUpdateSummary {
  // Open activities without a counterpart share the key undefined, for which no imported activity
  // asks, so they show up as removed only.
  const earlier = new Map(open.activities.map((activity) => [later.get(activity.id)?.id, activity]));
  const named = ({ code, name }: Activity) => ({ code, name });
  const size = ({ finishShiftDays }: ActivityChange) => Math.abs(finishShiftDays ?? 0);
  return {
    added: imported.activities.filter(({ id }) => !earlier.has(id)).map(named),
    removed: open.activities.filter(({ id }) => !later.has(id)).map(named),
    changed: imported.activities
      .flatMap((activity) => changeOf(earlier.get(activity.id), activity) ?? [])
      .sort((a, b) => size(b) - size(a)),
    finishShiftDays: daysBetween(latestFinish(open.activities), latestFinish(imported.activities), 1),
    dataDateFrom: open.dataDate,
    dataDateTo: imported.dataDate,
  };
}

function changeOf(before: Activity | undefined, after: Activity): ActivityChange | null {
  if (!before) return null;
  const startShiftDays = daysBetween(before.start, after.start, 1);
  const finishShiftDays = daysBetween(before.finish, after.finish, 1);
  const hasProgressed = before.status !== after.status || before.percentComplete !== after.percentComplete;
  // The flag may be missing, and the negations make undefined equal to false.
  const isTurned = !before.inactive !== !after.inactive;
  // A null shift counts like zero here: an activity that only lost its start is not listed, though
  // one that also progressed is, with null as its shift.
  if (!startShiftDays && !finishShiftDays && !hasProgressed && !isTurned) return null;
  return {
    code: after.code,
    name: after.name,
    startShiftDays,
    finishShiftDays,
    statusFrom: before.status,
    statusTo: after.status,
    pctFrom: before.percentComplete,
    pctTo: after.percentComplete,
    ...(isTurned && { becomes: after.inactive ? 'inactive' : 'active' }),
  };
}
