import { standardCalendar, type WorkCalendar } from '../calendar/calendar';
import { parseWorkingHours } from '../calendar/working-hours';
import { type Activity, makeActivity, type Relationship, type RelationshipType } from './activity';
import type { Assignment, Resource } from './resources';
import type { Schedule, StoredBaseline } from './schedule';

/** The time that a text such as "2026-03-09 08:00" names; without hours, the start of the day. */
export function at(text: string): number {
  const [date, time = '00:00'] = text.split(' ');
  return Date.parse(`${date}T${time}:00Z`);
}

/**
 * A small project for tests, on the standard calendar with the data date Monday 9 March 2026, 08:00. Activities go by
 * their Activity ID with what is special about them; links read "A FS B" or, with a lag in hours, "A SS+16 B", or
 * "A SS+48e B" where these are elapsed.
 */
export function exampleProject(
  activities: Record<string, Partial<Activity> & { hours?: number }>,
  links: string[] = [],
  rest: Partial<Schedule> = {},
): Schedule {
  return {
    projectId: '1',
    projectCode: 'EX',
    projectName: 'Example',
    dataDate: at('2026-03-09 08:00'),
    activities: Object.entries(activities).map(([code, special]) => exampleActivity(code, special)),
    wbs: [],
    relationships: links.map(exampleLink),
    calendars: [standardCalendar()],
    defaultCalendarId: 'std',
    resources: [],
    assignments: [],
    ...rest,
  };
}

/** The project as it comes from a file, where all activities are numbered. */
export function numberedAsInFile(schedule: Schedule): Schedule {
  return JSON.parse(JSON.stringify(schedule).replaceAll('"id-', '"1-'));
}

/** A calendar by the hours of its weekdays from Monday on, as in "8-12, 13-17"; those that are left out are free. */
export function exampleCalendar(days: readonly string[], id = 'std'): WorkCalendar {
  const week = [6, 0, 1, 2, 3, 4, 5].map((place) => parseWorkingHours(days[place] ?? '')!);
  return { ...standardCalendar(id), week };
}

/** Five shifts from 20:00 to 04:00. */
export const nightShifts = ['20-24', ...Array<string>(4).fill('0-4, 20-24'), '0-4'];

function exampleActivity(code: string, { hours = 40, ...special }: Partial<Activity> & { hours?: number }): Activity {
  return makeActivity({
    id: `id-${code}`,
    code,
    name: `Activity ${code}`,
    originalDurationHours: hours,
    remainingDurationHours: hours,
    ...special,
  });
}

function exampleLink(text: string): Relationship {
  const [, predecessor, type, lag, elapsed, successor] = /^(\S+) (FS|SS|FF|SF)([+-]\d+)?(e)? (\S+)$/.exec(text)!;
  return {
    id: text,
    predecessorId: `id-${predecessor}`,
    successorId: `id-${successor}`,
    type: type as RelationshipType,
    lagHours: Number(lag ?? 0),
    ...(elapsed && { elapsedLag: true }),
  };
}

/** The links of a project as they are written in `exampleProject`. */
export function linkTexts({ relationships, activities }: Schedule): string[] {
  const codes = new Map(activities.map(({ id, code }) => [id, code]));
  return relationships.map(({ predecessorId, successorId, type, lagHours, elapsedLag }) => {
    const lag = lagHours === 0 ? '' : `${lagHours > 0 ? '+' : ''}${lagHours}`;
    return `${codes.get(predecessorId)} ${type}${lag}${elapsedLag ? 'e' : ''} ${codes.get(successorId)}`;
  });
}

/** Work on an activity, which goes by its Activity ID, with the amounts that matter. */
export function exampleAssignment(code: string, resourceId: string, amounts: Partial<Assignment> = {}): Assignment {
  return {
    id: `${code} ${resourceId}`,
    activityId: `id-${code}`,
    resourceId,
    budgetQty: 0,
    actualQty: 0,
    remainingQty: 0,
    budgetCost: 0,
    actualCost: 0,
    remainingCost: 0,
    ...amounts,
  };
}

/** Labour, unless it is told otherwise. */
export function exampleResource(id: string, special: Partial<Resource> = {}): Resource {
  return { id, code: id, name: '', type: 'labor', unit: 'h', pricePerUnit: 0, ...special };
}

/** A stored baseline of activities that go by their Activity IDs. */
export function exampleBaseline(dates: StoredBaseline['dates'], special: Partial<StoredBaseline> = {}): StoredBaseline {
  const ids = Object.fromEntries(Object.keys(dates).map((code) => [`id-${code}`, code]));
  return { id: 'bl', name: 'Tender', createdAt: '', dataDate: null, dates, ids, ...special };
}
