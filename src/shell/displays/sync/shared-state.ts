import { differenceFrom } from '../../../core/schedule/difference';
import type { Schedule } from '../../../core/schedule/schedule';
import { type ProjectStoreState, projectStore } from '../../../state/project-store';
import { type SharedChange, sharedFieldKeys, withoutSourceXer } from './messages';

/** What differs between two states of one project, as far as windows share it; null when nothing does. */
export function changeBetween(before: ProjectStoreState, now: ProjectStoreState): SharedChange | null {
  const changed = sharedFieldKeys.filter((key) => now[key] !== before[key]);
  const schedule = scheduleChange(before.schedule, now.schedule);
  return schedule || changed.length > 0 ? { fields: fieldsOf(now, changed), schedule } : null;
}

export function scheduleChange(before: Schedule | null, now: Schedule | null) {
  return before && now && before !== now ? differenceFrom(withoutSourceXer(before), withoutSourceXer(now)) : null;
}

export function fieldsOf<Key extends keyof ProjectStoreState>(state: ProjectStoreState, keys: readonly Key[]) {
  return Object.fromEntries(keys.map((key) => [key, state[key]])) as Partial<Pick<ProjectStoreState, Key>>;
}

/** Calls back once after all that is done to the project in one go; the result stops that. */
export function watchProject(onChange: () => void): () => void {
  let isDue = false;
  return projectStore.subscribe(() => {
    if (isDue) return;
    isDue = true;
    queueMicrotask(() => {
      isDue = false;
      onChange();
    });
  });
}
