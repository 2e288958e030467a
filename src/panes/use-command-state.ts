import { useSyncExternalStore } from 'react';
import { type Command, isEnabled } from '../commands/command';
import { mspUiStore } from '../state/msp-ui-store';
import { p6LayoutStore } from '../state/p6-layout-store';
import { p6UiStore } from '../state/p6-ui-store';
import { projectStore } from '../state/project-store';
import { subscribeToAll } from '../ui/create-store';

const subscribe = subscribeToAll(projectStore, p6LayoutStore, p6UiStore, mspUiStore);

/** What a button shows of its command; it is drawn again only when that changes. `isOn` is for switches. */
export function useCommandState(command: Command): { isEnabled: boolean; isOn: boolean | undefined } {
  return {
    isEnabled: useSyncExternalStore(subscribe, () => isEnabled(command)),
    isOn: useSyncExternalStore(subscribe, () => command.checked?.()),
  };
}
