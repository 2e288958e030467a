import type { Time } from '../../basics/time';
import { withRest } from '../portfolio/member-sources';
import type { Schedule } from '../schedule/schedule';

/** The schedule with another data date. Projects that are open as one each get it too, as each is saved with its own. */
export function withDataDate(schedule: Schedule, dataDate: Time): Schedule {
  const { projects } = schedule;
  const isKnownToMembers = (projects ?? []).every(({ rest }) => rest.dataDate === dataDate);
  if (schedule.dataDate === dataDate && isKnownToMembers) return schedule;
  if (!projects) return { ...schedule, dataDate };
  return { ...schedule, dataDate, projects: projects.map((member) => withRest(member, { dataDate })) };
}
