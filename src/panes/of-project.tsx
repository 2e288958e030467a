import type { ComponentType } from 'react';
import type { Schedule } from '../core/schedule/schedule';
import { projectStore } from '../state/project-store';

/** A view or a dialog of the open project, which begins afresh with another one; nothing while none is open. */
export function OfProject({ view: View }: { view: ComponentType<{ schedule: Schedule }> }) {
  const schedule = projectStore.useValue((state) => state.schedule);
  const opened = projectStore.useValue((state) => state.opened);
  return schedule && <View key={opened} schedule={schedule} />;
}
