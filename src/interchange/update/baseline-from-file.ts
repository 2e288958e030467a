import { mapActivities, withPatch } from '../../core/edits/change-activities';
import type { Schedule } from '../../core/schedule/schedule';
import { counterparts } from './counterparts';

interface BaselineAssignment {
  schedule: Schedule;
  matched: number;
  /** The Activity IDs that the baseline lacks, and those that only it has. */
  missing: string[];
  dropped: string[];
}

/** Makes the dates of another issue of a schedule the baseline of the current one. */
export function assignBaselineByCode(current: Schedule, other: Schedule): BaselineAssignment {
  const matches = counterparts(current, other);
  const stillThere = counterparts(other, current);
  const assigned = mapActivities(current, (activity) => {
    const match = matches.get(activity.id);
    return withPatch(activity, {
      baselineStart: match ? (match.actualStart ?? match.start ?? match.baselineStart) : null,
      baselineFinish: match ? (match.actualFinish ?? match.finish ?? match.baselineFinish) : null,
    });
  });
  const matched = matches.size;
  const missing = current.activities.filter(({ id }) => !matches.has(id)).map(({ code }) => code);
  const dropped = other.activities
    .filter(({ id, type }) => !stillThere.has(id) && type !== 'wbs-summary')
    .map(({ code }) => code);
  const name = `${other.projectCode} – ${other.projectName}`;
  const assignedAt = new Date().toISOString();
  const baselineInfo = { name, dataDate: other.dataDate, assignedAt, matched, missing: missing.length };
  return { schedule: { ...assigned, baselineInfo }, matched, missing, dropped };
}
