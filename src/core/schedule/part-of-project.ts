import type { Schedule } from './schedule';

const wholes = new WeakMap<Partial<Schedule>, Schedule>();

/** Makes known that a project has only a part of another one's activities. */
export function asPartOf(whole: Schedule, part: Schedule): Schedule {
  wholes.set(part, wholeProject(whole));
  return part;
}

/** The project that filters have taken a part of, for what is true of all its parts; any other project itself. */
export function wholeProject<Project extends Partial<Schedule>>(schedule: Project): Project | Schedule {
  return wholes.get(schedule) ?? schedule;
}
