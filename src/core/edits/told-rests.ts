import { hoursDone } from '../schedule/activity';
import { findActivity } from '../schedule/lookups';
import type { Schedule } from '../schedule/schedule';
import { hasEarlierPlan, withRestTold } from './earlier-plan';

/**
 * A project after an edit outside of the Project layout, which remembers of which work was told how much is left. There, a
 * duration that is typed leaves that alone, so both change together for no other reason.
 */
export function withRestsTold(before: Schedule, after: Schedule): Schedule {
  if (before.activities === after.activities || !hasEarlierPlan(after)) return after;
  return after.activities.reduce((told, now, place) => {
    if (now === before.activities[place] || now.status !== 'in-progress') return told;
    const was = findActivity(before.activities, now.id);
    const isLonger = was?.originalDurationHours !== now.originalDurationHours;
    return was && isLonger && hoursDone(was) === hoursDone(now) ? withRestTold(told, was) : told;
  }, after);
}
