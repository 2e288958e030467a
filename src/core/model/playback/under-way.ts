import { remembered } from '../../../basics/remembered';
import type { Time } from '../../../basics/time';
import type { Activity } from '../../schedule/activity';
import type { Schedule } from '../../schedule/schedule';
import { activityDates, type DateSource } from '../../schedule/span';
import { dateIndex } from './date-index';
import { activityPhaseAt } from './phases';

/**
 * The activities under way at a time, without summaries, in the order of the schedule. It may be asked at every frame:
 * it looks only at the dates passed since the last question, and gives the very same list while the answer stays.
 */
export function activeActivitiesAt(schedule: Schedule, time: Time, source: DateSource): readonly Activity[] {
  return (source === 'baseline' ? baselineFollower : currentFollower)(schedule.activities)(time);
}

const currentFollower = remembered((activities: readonly Activity[]) => follower(activities, 'current'));
const baselineFollower = remembered((activities: readonly Activity[]) => follower(activities, 'baseline'));

function follower(activities: readonly Activity[], source: DateSource): (time: Time) => readonly Activity[] {
  const allPlaces = activities.map((_, place) => place);
  const passedBetween = dateIndex(allPlaces, (place) => {
    const { start, finish } = activityDates(activities[place], source);
    return [start, finish];
  });
  const places = new Set<number>();
  let underWay: readonly Activity[] = [];
  let askedTime: Time | null = null;

  return (time) => {
    let hasChanged = false;
    const check = (place: number) => {
      const activity = activities[place];
      const isActive = activity.type !== 'wbs-summary' && activityPhaseAt(activity, time, source).phase === 'active';
      if (isActive === places.has(place)) return;
      if (isActive) places.add(place);
      else places.delete(place);
      hasChanged = true;
    };
    if (askedTime === null) allPlaces.forEach(check);
    else if (askedTime !== time) passedBetween(askedTime, time, check);
    askedTime = time;
    if (hasChanged) underWay = Array.from(Uint32Array.from(places).sort(), (place) => activities[place]);
    return underWay;
  };
}
