import { dateAt, timeWritten } from '../../basics/dates';
import { clamp } from '../../basics/numbers';
import type { Time } from '../../basics/time';
import { withFields } from '../../basics/unchanged';
import { dayOrTime, endDayOrTime, finishBy, finishOn, startOn } from '../schedule/day-edges';
import { projectAlone } from '../schedule/project-alone';
import type { ProjectDefaults, ProjectSettings, Schedule } from '../schedule/schedule';
import { projectDefaults } from './new-activity';

export const defaultPriority = 500;

/** Days that a planner sets for the whole project, with what makes a time of each. */
const projectDays = {
  plannedStart: startOn,
  anticipatedStart: startOn,
  mustFinishBy: finishBy,
  anticipatedFinish: finishOn,
};

export type ProjectDay = keyof typeof projectDays;

/** The project with another of its days, or a time on it; null is none. It is refused afterwards while several are open. */
export function withProjectDay(schedule: Schedule, field: ProjectDay, date: Time | null): Schedule {
  return withFields(schedule, { [field]: date && timeWritten(dateAt(date), onDay(schedule, field)) });
}

/** What a field shows of such a day: also the hour, if the day alone would mean another one. */
export function shownProjectDay(schedule: Schedule, field: ProjectDay): Time | null {
  return (field === 'mustFinishBy' ? endDayOrTime : dayOrTime)(schedule[field], onDay(schedule, field));
}

function onDay(schedule: Schedule, field: ProjectDay): (day: Time) => Time {
  return (day) => projectDays[field](projectAlone(schedule, null), day);
}

/** The strategic priority that a number means: a whole one from 1 to 10000; 0 stands for the usual one. */
export function priorityFrom(number: number): number {
  return clamp(Math.round(number || defaultPriority), 1, 10_000);
}

export function withPriority(schedule: Schedule, priority: number): Schedule {
  return withFields(schedule, { strategicPriority: priorityFrom(priority) });
}

/** The project with other defaults for new activities. From then on it holds them all. */
export function withProjectDefaults(schedule: Schedule, change: Partial<ProjectDefaults>): Schedule {
  const defaults = projectDefaults(schedule);
  const changed = withFields(defaults, change);
  return changed === defaults ? schedule : { ...schedule, projectDefaults: changed };
}

export function withProjectSettings(schedule: Schedule, change: Partial<ProjectSettings>): Schedule {
  return withFields(schedule, { projectSettings: { ...schedule.projectSettings, ...change } });
}

/** The project with another value of a project code; the empty text says that it has been left open. */
export function withProjectCode(schedule: Schedule, type: string, value: string): Schedule {
  return withFields(schedule, { projectCodes: { ...schedule.projectCodes, [type]: value } });
}
