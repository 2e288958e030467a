import { differenceFrom } from '../../../core/schedule/difference';
import type { Schedule } from '../../../core/schedule/schedule';
import { withoutFileTables } from '../../../core/schedule/xer-source';
import { configStore } from '../../../state/config-store';
import { type ProjectStoreState, projectStore } from '../../../state/project-store';
import { storedCopy } from '../../../state/stored-copy';
import { type SharedChange, type SharedFields, type SyncedState, sharedFieldKeys } from './messages';

/** What differs between two states of one project, as far as windows share it; null when nothing does. */
export function changeBetween(before: ProjectStoreState, now: ProjectStoreState): SharedChange | null {
  const changed = sharedFieldKeys.filter((key) => now[key] !== before[key]);
  const schedule = scheduleChange(before.schedule, now.schedule);
  return schedule || changed.length > 0 ? { fields: fieldsOf(now, changed), schedule } : null;
}

export function scheduleChange(before: Schedule | null, now: Schedule | null) {
  return before && now && before !== now ? differenceFrom(withoutFileTables(before), withoutFileTables(now)) : null;
}

/** Some fields of the store as they are sent. */
export function fieldsOf(state: ProjectStoreState, keys: readonly (keyof SyncedState & keyof ProjectStoreState)[]) {
  const fields: Partial<SyncedState> = Object.fromEntries(keys.map((key) => [key, state[key]]));
  if (fields.copies) fields.currentProjectId = storedCopy(state, configStore.getState().backend)?.id ?? null;
  return fields;
}

/** What has been sent as the store takes it. */
export function storeFields<Fields extends Partial<SharedFields>>({ currentProjectId: _, ...fields }: Fields) {
  return fields;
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
