import { dateAt, timeWritten } from '../../../basics/dates';
import { clamp, plainNumber } from '../../../basics/numbers';
import { type Time, utcDayStart } from '../../../basics/time';
import { withFields } from '../../../basics/unchanged';
import { shownStatusDate, withoutStatusDate, withStatusDay } from '../../edits/data-date';
import { defaultPriority, shownProjectDay } from '../../edits/project-details';
import { finishBy, movedTo, startOn } from '../../schedule/day-edges';
import { defaultCalendar } from '../../schedule/lookups';
import { projectAlone } from '../../schedule/project-alone';
import type { Schedule } from '../../schedule/schedule';
import { computeProjectStatistics } from './statistics';

/** What a form shows of a project as a whole. */
export interface ProjectInformationForm {
  title: string;
  /** The one that is planned, or else the day that the tasks give. The same goes for the finish. */
  start: Time | null;
  finish: Time | null;
  statusDate: Time | null;
  scheduleFrom: 'start' | 'finish';
  /** Empty for a project without calendars. */
  calendarId: string;
  priority: string;
}

export function projectInformationOf(schedule: Schedule): ProjectInformationForm {
  const { scheduleFrom = 'start', strategicPriority = defaultPriority } = schedule;
  const { start, finish } = computeProjectStatistics(schedule).current;
  return {
    title: schedule.projectName,
    start: shownProjectDay(schedule, 'plannedStart') ?? (start && utcDayStart(start)),
    finish: shownProjectDay(schedule, 'mustFinishBy') ?? (finish && utcDayStart(finish)),
    statusDate: shownStatusDate(schedule),
    scheduleFrom,
    calendarId: schedule.calendars.length === 0 ? '' : defaultCalendar(schedule).id,
    priority: String(strategicPriority),
  };
}

/**
 * The project with what was changed in a form since it opened. A title that was emptied stays. So does a status date, but
 * for projects from Microsoft Project, which can do without.
 */
export function applyProjectInformation(
  schedule: Schedule,
  opened: ProjectInformationForm,
  edited: ProjectInformationForm,
): Schedule {
  const isChanged = (field: keyof ProjectInformationForm) => edited[field] !== opened[field];
  const { scheduleFrom, statusDate } = edited;
  const changes: Partial<Schedule> = {};
  if (isChanged('title')) changes.projectName = edited.title.trim() || schedule.projectName;
  // With the direction the project comes to hang on the other date, which holds as it is shown.
  if (isChanged('scheduleFrom')) changes.scheduleFrom = scheduleFrom;
  if (isChanged('scheduleFrom') || isChanged(scheduleFrom)) {
    const date = edited[scheduleFrom];
    // While several are open, this is refused afterwards.
    const alone = projectAlone(schedule, null);
    const [field, edge] = projectEnds[scheduleFrom];
    changes[field] = date && timeWritten(dateAt(date), (day) => movedTo(edge, alone, day, schedule[field]));
  }
  if (isChanged('calendarId')) changes.defaultCalendarId = edited.calendarId;
  if (isChanged('priority')) changes.strategicPriority = priorityIn(edited.priority);
  // Until work has begun, the data date only says where the project starts.
  const isUnbegun =
    schedule.dataDate === schedule.plannedStart && schedule.activities.every(({ status }) => status === 'not-started');
  if (changes.plannedStart && isUnbegun) changes.dataDate = changes.plannedStart;
  const changed = withFields(schedule, changes);
  if (!isChanged('statusDate')) return changed;
  if (statusDate === null) return withoutStatusDate(changed);
  return withStatusDay(changed, statusDate);
}

/** The date that a project hangs on, and which end of a day that is. */
const projectEnds = { start: ['plannedStart', startOn], finish: ['mustFinishBy', finishBy] } as const;

/** Nothing, nought and what is no number stand for the usual priority. */
function priorityIn(text: string): number {
  return clamp(Math.round(plainNumber(text) || defaultPriority), 0, 1000);
}
