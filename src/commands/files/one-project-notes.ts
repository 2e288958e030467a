import type { Time } from '../../basics/time';
import { datesDiffer } from '../../core/schedule/own-project';
import type { Schedule } from '../../core/schedule/schedule';
import { words } from '../../state/terms';

/** What a status line says where several projects that are open together were stored or written as a single one. */
export function nowOneNote({ projects }: Schedule): string[] {
  return projects ? [`Its projects are now one, with no ${words().activityId} twice.`] : [];
}

/** The same where their file has a place for one data date, or status date, and they go by several. */
export function latestDateNote(schedule: Schedule, dateInFile?: (project: Partial<Schedule>) => Time | null): string[] {
  return datesDiffer(schedule, dateInFile)
    ? [`The projects' ${words().dataDate}s differ: the file has only the latest one.`]
    : [];
}
