import type { Activity, Relationship } from '../../schedule/activity';
import type { Schedule } from '../../schedule/schedule';
import { workActivities } from './activity-tests';

/** Tells which relationships make up a figure; the list behind it shows the activities that they lead to. */
const linkTests = {
  lead: ({ lagHours }) => lagHours < 0,
  lag: ({ lagHours }) => lagHours > 0,
  notFinishToStart: ({ type }) => type !== 'FS',
} satisfies Record<string, (link: Relationship) => boolean>;

export type LinkTestId = keyof typeof linkTests;

export function linksPassing({ relationships }: Schedule, test: LinkTestId): Relationship[] {
  return relationships.filter(linkTests[test]);
}

/** The work activities that such relationships lead to, each once, in the order of the project. */
export function successorsPassing(schedule: Schedule, test: LinkTestId): Activity[] {
  const successors = new Set(linksPassing(schedule, test).map(({ successorId }) => successorId));
  return workActivities(schedule.activities).filter(({ id }) => successors.has(id));
}
