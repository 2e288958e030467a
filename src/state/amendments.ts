import type { Schedule } from '../core/schedule/schedule';
import type { SentTables } from '../core/schedule/xer-source';
import { haveSameParts, type ProjectParts } from '../interchange/project-file';
import { withoutEdit } from './unsaved-work';

/** A change that is no edit: what has been stored of a project by other ways than a save. */
export type Amendment = (schedule: Schedule) => Schedule;

/** For schedules that came about by amendments, the one that was edited last. */
const editedLast = new WeakMap<Schedule, Schedule>();

/** Makes an amendment, after which the schedule still counts as the same work. */
export function amended(schedule: Schedule, change: Amendment): Schedule {
  const next = change(schedule);
  if (next === schedule) return schedule;
  editedLast.set(next, editedLast.get(schedule) ?? schedule);
  return withoutEdit(schedule, next);
}

/** Another state of a project, with the exports of this one. */
export function withExportsOf({ sentXer, sentBefore = null }: SentTables, schedule: Schedule): Schedule {
  // Tables are too long to be compared.
  return amended(schedule, (one) => (sentXer && one.sentXer !== sentXer ? { ...one, sentXer, sentBefore } : one));
}

/** Whether the user has changed nothing between two states of a project, and exported none. */
export function isSameWork(one: ProjectParts, other: ProjectParts): boolean {
  const asEdited = (parts: ProjectParts): ProjectParts => {
    const { schedule } = parts;
    return { ...parts, schedule: schedule && (editedLast.get(schedule) ?? schedule) };
  };
  return one.schedule?.sentXer === other.schedule?.sentXer && haveSameParts(asEdited(one), asEdited(other));
}
