import { projectStore } from './project-store';

/**
 * Holds what is remembered while a project is open. It is made anew for each one, as it must not keep a closed project
 * from being freed.
 */
export function rememberedForProject<Memory>(make: () => Memory): () => Memory {
  let memory = make();
  projectStore.subscribe(({ schedule, opened }, before) => {
    if (opened !== before.opened || (!schedule && before.schedule)) memory = make();
  });
  return () => memory;
}
