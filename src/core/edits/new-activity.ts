import type { Activity, ActivityType, DurationType, PercentType } from '../schedule/activity';
import { ActivityIds, nextFreeCode } from '../schedule/activity-ids';
import type { ProjectDefaults, Schedule } from '../schedule/schedule';

export const defaultProjectDefaults: Required<ProjectDefaults> = {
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

export interface NewActivityDefaults {
  code: string;
  type: ActivityType;
  calendarId: string | null;
  durationType: DurationType;
  pctType: PercentType;
  durationDays: number;
}

/** What a new activity starts with, by the project's settings and the activity that it follows. */
export function newActivityDefaults(schedule: Schedule, selected?: Activity | null): NewActivityDefaults {
  const defaults = { ...defaultProjectDefaults, ...schedule.projectDefaults };
  const codes = schedule.activities.map((activity) => activity.code);
  const follows = selected && defaults.incrementFromSelected ? selected.code : lastNumbered(codes, defaults.idPrefix);
  const { durationType, pctType, activityType: type, durationDays, idIncrement } = defaults;
  return {
    code: follows === null ? firstCode(codes, defaults) : nextFreeCode(codes, follows, idIncrement),
    type,
    calendarId: selected?.calendarId ?? defaults.calendarId ?? schedule.defaultCalendarId,
    durationType,
    pctType,
    durationDays,
  };
}

/** Of the Activity IDs made of a prefix and digits, the one with the highest number. */
function lastNumbered(codes: readonly string[], prefix: string): string | null {
  let last: string | null = null;
  let highest = -1;
  for (const code of codes) {
    if (!code.startsWith(prefix) || !/^\d+$/.test(code.slice(prefix.length))) continue;
    const number = Number(code.slice(prefix.length));
    if (number <= highest) continue;
    highest = number;
    last = code;
  }
  return last;
}

function firstCode(codes: readonly string[], { idPrefix, idSuffix, idIncrement }: Required<ProjectDefaults>): string {
  return new ActivityIds(codes).count(idPrefix, 0, idSuffix, idIncrement).id;
}
