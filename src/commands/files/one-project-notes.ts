import { fewOf } from '../../basics/texts';
import { latest, type Time, utcDayStart } from '../../basics/time';
import { shownPeriodName } from '../../core/cost/financial-periods';
import { periodsOfSome } from '../../core/edits/joined-periods';
import { datesDiffer } from '../../core/schedule/own-project';
import type { Schedule } from '../../core/schedule/schedule';
import { words } from '../../state/terms';
import type { Unsaved } from '../../state/unsaved-work';

/** What of the work on several projects that are open together is stored with none of them. */
export function notWithThemNote(unsaved: readonly Unsaved[]): string[] {
  const names = unsaved.flatMap((one) => (one.kind === '4D work' ? one.name : []));
  if (names.length === 0) return [];
  const made = `${names.join(', ')} made while several projects are open`;
  return [`Save leaves out ${made}: "Save as New Project" or a project file keeps them.`];
}

/** What a status line says where several projects that are open together were stored or written as a single one. */
export function nowOneNote({ projects }: Schedule): string[] {
  return projects ? [`Its projects are now one, with no ${words().activityId} twice.`] : [];
}

/** Names the closed periods that a new project of several lacks. Files have no place for any. */
export function leftOutPeriodsNote({ projects = [] }: Schedule): string[] {
  const leftOut = periodsOfSome(projects).map(shownPeriodName);
  return leftOut.length > 0 ? [`Closed periods that not all projects have were left out: ${fewOf(leftOut)}.`] : [];
}

const startOfDay = (date: Time | null) => date && utcDayStart(date);

/** Tells where the single one has one date for several: data dates, or status dates, and planned starts. */
export function fewerDatesNotes(
  schedule: Schedule,
  whole: 'the file' | 'the new project',
  dateInWhole = ({ dataDate = null }: Partial<Schedule>): Time | null => dataDate,
): string[] {
  const notes: string[] = [];
  if (datesDiffer(schedule, dateInWhole)) {
    // That may cost one of them the work of the day.
    const isHourAlone = !datesDiffer(schedule, (project) => startOfDay(dateInWhole(project)));
    const how = isHourAlone ? 'are at several hours of the day' : 'differ';
    notes.push(`The projects' ${words().dataDate}s ${how}: ${whole} has only the latest one.`);
  }
  const plannedStart = (project: Partial<Schedule>) => project.plannedStart ?? null;
  const starts = schedule.projects?.map(({ rest }) => plannedStart(rest)) ?? [];
  // What is planned to start by the data date can't move to an earlier day.
  if (datesDiffer(schedule, plannedStart) && (latest(starts) ?? 0) > (schedule.dataDate ?? 0))
    notes.push(`Their planned starts differ: ${whole} does not keep them all.`);
  return notes;
}
