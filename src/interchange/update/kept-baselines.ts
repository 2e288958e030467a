import { withBaseline } from '../../core/edits/baselines';
import {
  type AgreedActivity,
  agreedActivities,
  agreedInForce,
  agreedOn,
  agreementOn,
  allInForce,
  leftOver,
} from '../../core/schedule/baselines';
import type { Rename } from '../../core/schedule/counterparts';
import { lastingNumber } from '../../core/schedule/counterparts';
import { byId } from '../../core/schedule/lookups';
import type { Schedule } from '../../core/schedule/schedule';
import { codeInFiles } from '../../core/schedule/xer-source';

/**
 * An updated project with the stored baselines of the open one, and with what is in force there instead of the planned dates
 * of the file. An activity that is new to the project may have been in it before: what the baselines have left over is looked
 * for by its number.
 */
export function withBaselinesKept(updated: Schedule, open: Schedule, idNow: Rename): Schedule {
  const earlier = new Map(open.activities.map((activity) => [idNow(activity.id), activity]));
  const added = new Map(updated.activities.flatMap(({ id, code }) => (earlier.has(id) ? [] : [[code, id]])));
  const number = lastingNumber(open, updated);
  // What goes with this very update has not come back: other work may have got its Activity ID.
  const returned = (id: string | null, code: string | null) => {
    if (number === 'code') return (code !== null && added.get(code)) || null;
    // One that stays away keeps its id, unless that has passed on.
    return number === 'id' && !earlier.has(id ?? '') ? id : null;
  };
  const moved = (activities: readonly AgreedActivity[]) =>
    agreementOn(
      activities.map((one) => {
        // If it is left over from now on, it is under the Activity ID that files have had for it last.
        const present = byId(open.activities).get(one.id ?? '');
        const code = (present && codeInFiles(open)(present)) ?? one.code;
        return { ...one, code, id: idNow(one.id) ?? returned(one.id, present ? null : code) };
      }),
    );

  const own = new Set(open.baselines);
  const baselines = updated.baselines?.map((baseline) =>
    own.has(baseline) ? { ...baseline, ...moved(agreedActivities(baseline)) } : baseline,
  );
  const whole = baselines ? { ...updated, baselines } : updated;
  const { baselineInfo } = open;
  if (!baselineInfo) return whole;

  const removed = allInForce(open.activities.filter(({ id }) => idNow(id) === undefined));
  const others = moved([...agreedActivities(baselineInfo.leftOver), ...removed]);
  const left = agreementOn(leftOver(others, updated.activities));
  const stored = baselines?.find(({ id }) => id === baselineInfo.baselineId);
  return withBaseline(whole, { ...baselineInfo, leftOver: left }, (activity) => {
    const before = earlier.get(activity.id);
    return before ? agreedInForce(before) : (agreedOn(stored, activity) ?? agreedOn(others, activity));
  });
}
