import type { DateSpan } from '../../../basics/date-span';
import { groupedBy } from '../../../basics/grouping';
import { keptWhile, remembered, rememberedLast } from '../../../basics/remembered';
import type { Time } from '../../../basics/time';
import { sameItems } from '../../../basics/unchanged';
import type { Activity } from '../../schedule/activity';
import type { Schedule } from '../../schedule/schedule';
import { type DateSource, scheduleSpan } from '../../schedule/span';
import type { ElementLink } from '../records';
import { activeActivitiesAt } from './under-way';

/** What takes a larger share of the schedule than this goes on in the background, as the management of a site does. */
const backgroundShare = 0.4;

/**
 * The elements on which work is under way at a time. It is the very same set for as long as the same activities are, so
 * it may be asked for at every frame.
 */
export function elementsUnderWay(
  schedule: Schedule,
  links: readonly ElementLink[],
  time: Time,
  source: DateSource,
): ReadonlySet<string> {
  return elementsOf(links)(activeActivitiesAt(schedule, time, source), scheduleSpan(schedule, source));
}

const elementsOf = remembered((links: readonly ElementLink[]) => {
  const linksOf = groupedBy(links, ({ activityId }) => activityId);
  const keptWork = keptWhile<Activity[]>((kept, next) => sameItems(kept, next) === kept);
  const elementsOfWork = rememberedLast(
    (activities: readonly Activity[]): ReadonlySet<string> =>
      new Set(activities.flatMap(({ id }) => linksOf.get(id) ?? []).map(({ elementId }) => elementId)),
  );
  return rememberedLast((underWay: readonly Activity[], span: DateSpan | null) =>
    elementsOfWork(keptWork(underWay.filter((activity) => isInFocus(activity, span)))),
  );
});

function isInFocus({ start, finish }: Activity, span: DateSpan | null): boolean {
  if (!span || start === null || finish === null) return true;
  return finish - start < backgroundShare * (span.finish - span.start);
}
