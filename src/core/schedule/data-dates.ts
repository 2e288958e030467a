import { remembered } from '../../basics/remembered';
import { latest, type Time } from '../../basics/time';
import type { ProjectMember, Schedule } from './schedule';

/** The data date that several projects have as long as they are open as one. */
export const latestDataDate = remembered((members: readonly ProjectMember[]): Time | null =>
  latest(members.map(({ rest: { dataDate = null } }) => dataDate)),
);

/** What says by which dates the work of a project goes. */
export interface DatedProjects {
  dataDate: Time | null;
  noStatusDate?: boolean;
  idleStatusDate?: boolean;
  projects?: Schedule['projects'];
}

/**
 * The data date that an activity of a project goes by. Several projects that are open as one keep their own, until one is
 * set for all of them together.
 */
export function ownDataDate({ dataDate, projects }: DatedProjects, member: string | null | undefined): Time | null {
  if (!projects?.length || dataDate !== latestDataDate(projects)) return dataDate;
  return projects.find(({ key }) => key === member)?.rest.dataDate ?? dataDate;
}

/** Whether the unfinished work on an activity of a project waits for its data date. */
export function waitsForDataDate(schedule: DatedProjects, member: string | null | undefined): boolean {
  const own = schedule.projects?.find(({ key }) => key === member)?.rest ?? schedule;
  return !own.noStatusDate;
}

/** The status date of a project, which mostly is its data date; null where it has none. */
export function statusDateOf({ dataDate, noStatusDate, idleStatusDate }: DatedProjects): Time | null {
  return noStatusDate && !idleStatusDate ? null : dataDate;
}
