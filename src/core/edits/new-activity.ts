import type { Time } from '../../basics/time';
import {
  type Activity,
  type ActivityType,
  type DurationType,
  isMilestone,
  makeActivity,
  type PercentType,
} from '../schedule/activity';
import { nextFreeId, numberedId } from '../schedule/activity-ids';
import { dayHours, memberCalendar, sharedId } from '../schedule/lookups';
import { ownDataDate, wbsMember } from '../schedule/own-project';
import type { ProjectDefaults, Schedule } from '../schedule/schedule';
import { linkChain } from './relationships';

const defaultProjectDefaults: Required<ProjectDefaults> = {
  durationType: 'fixed-duration-units-time',
  pctType: 'duration',
  activityType: 'task',
  calendarId: null,
  durationDays: 5,
  idPrefix: 'A',
  idSuffix: 1000,
  idIncrement: 10,
  incrementFromSelected: true,
};

/** The defaults of new activities as the project has them. */
export function projectDefaults({ projectDefaults }: Partial<Schedule>): Required<ProjectDefaults> {
  return { ...defaultProjectDefaults, ...projectDefaults };
}

/** The same of the project that a new activity goes to: several that are open as one keep their own. */
function defaultsBeside(schedule: Schedule, selected: Activity | null): Required<ProjectDefaults> {
  const key = wbsMember(schedule, newActivityWbs(schedule, selected));
  const member = schedule.projects?.find((one) => one.key === key);
  if (!member) return projectDefaults(schedule);
  const defaults = projectDefaults(member.rest);
  const calendarId = defaults.calendarId && sharedId(schedule.calendars, member.key, defaults.calendarId);
  return { ...defaults, calendarId: calendarId ?? memberCalendar(schedule, member.key).id };
}

export interface NewActivityDefaults {
  code: string;
  type: ActivityType;
  calendarId: string | null;
  durationType: DurationType;
  pctType: PercentType;
  durationDays: number;
}

/** Adds an activity by the project's defaults: beside another one and linked to it, or else on its own. */
export function addActivityAfter(
  schedule: Schedule,
  anchor: Activity | null,
  now: Time,
): { schedule: Schedule; activity: Activity } {
  const start = anchor?.finish ?? ownDataDate(schedule, anchor ?? {}) ?? now;
  const activity = newActivity(schedule, anchor, { name: 'New Activity', start });
  const added = { ...schedule, activities: [...schedule.activities, activity] };
  return { schedule: anchor ? linkChain(added, [anchor.id, activity.id]).schedule : added, activity };
}

/** An activity by the project's defaults that is to stand beside another one, or on its own. */
export function newActivity(
  schedule: Schedule,
  anchor: Activity | null,
  { name, start }: { name: string; start: Time },
): Activity {
  const wbsId = newActivityWbs(schedule, anchor);
  const projectId = anchor?.projectId;
  return activityOf(schedule, { ...newActivityDefaults(schedule, anchor), name, wbsId, start, projectId });
}

interface ActivityStart extends NewActivityDefaults {
  /** Its id, where that is known beforehand. */
  id?: string;
  name: string;
  wbsId: string | null;
  start: Time;
  /** The member project, where the WBS node does not tell it. */
  projectId?: string | undefined;
}

/** An activity that starts with what is given; its days are those of its calendar. */
export function activityOf(schedule: Schedule, { durationDays, projectId, ...fields }: ActivityStart): Activity {
  const member = wbsMember(schedule, fields.wbsId) ?? projectId;
  const hours = startHours(schedule, { durationDays, ...fields });
  return makeActivity({
    ...fields,
    finish: fields.start,
    originalDurationHours: hours,
    remainingDurationHours: hours,
    ...(member && { projectId: member }),
  });
}

/** The working hours that a new activity starts with; a milestone has none. */
export function startHours(
  schedule: Schedule,
  start: Pick<NewActivityDefaults, 'type' | 'durationDays' | 'calendarId'>,
): number {
  return isMilestone(start) ? 0 : start.durationDays * dayHours(schedule, start);
}

/** The WBS node of a new activity: that of the one it follows, else the first. */
export function newActivityWbs({ wbs }: Schedule, selected: Activity | null): string | null {
  return selected?.wbsId ?? wbs[0]?.id ?? null;
}

/** What a new activity starts with, by the project's settings and the activity that it follows. */
export function newActivityDefaults(schedule: Schedule, selected?: Activity | null): NewActivityDefaults {
  const defaults = defaultsBeside(schedule, selected ?? null);
  const { durationType, pctType, activityType: type, durationDays, idPrefix, idSuffix, idIncrement } = defaults;
  const { activities } = schedule;
  const follows = selected && defaults.incrementFromSelected ? selected.code : lastNumbered(activities, idPrefix);
  return {
    code: follows === null ? numberedId(idPrefix, idSuffix, 0) : nextFreeId(activities, follows, idIncrement),
    type,
    calendarId: selected?.calendarId ?? defaults.calendarId ?? schedule.defaultCalendarId,
    durationType,
    pctType,
    durationDays,
  };
}

/** Of the Activity IDs made of a prefix and digits, the one with the highest number. */
function lastNumbered(activities: readonly Activity[], prefix: string): string | null {
  let last: string | null = null;
  let highest = -1;
  for (const { code } of activities) {
    if (!code.startsWith(prefix) || !/^\d+$/.test(code.slice(prefix.length))) continue;
    const number = Number(code.slice(prefix.length));
    if (number <= highest) continue;
    highest = number;
    last = code;
  }
  return last;
}
