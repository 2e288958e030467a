import { fewOf } from '../../basics/texts';
import type { Time } from '../../basics/time';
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
export function nowOneNote(schedule: Schedule): string[] {
  if (!schedule.projects) return [];
  return [`Its projects are now one, with no ${words().activityId} twice.`, ...leftOutPeriodsNote(schedule)];
}

/** The same of the closed periods that the single one lacks. */
export function leftOutPeriodsNote({ projects = [] }: Schedule): string[] {
  const leftOut = periodsOfSome(projects).map(shownPeriodName);
  return leftOut.length > 0 ? [`Closed periods that not all projects have were left out: ${fewOf(leftOut)}.`] : [];
}

/** The same where their file has a place for one data date, or status date, and they go by several. */
export function latestDateNote(schedule: Schedule, dateInFile?: (project: Partial<Schedule>) => Time | null): string[] {
  return datesDiffer(schedule, dateInFile)
    ? [`The projects' ${words().dataDate}s differ: the file has only the latest one.`]
    : [];
}
