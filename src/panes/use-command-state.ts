import { useSyncExternalStore } from 'react';
import { type Command, isEnabled, isOffered } from '../commands/command';
import { mspUiStore } from '../state/msp-ui-store';
import { p6LayoutStore } from '../state/p6-layout-store';
import { p6UiStore } from '../state/p6-ui-store';
import { projectStore } from '../state/project-store';
import { subscribeToAll } from '../ui/create-store';

const subscribe = subscribeToAll(projectStore, p6LayoutStore, p6UiStore, mspUiStore);

/** What a button shows of its command; it is drawn again only when that changes. `isOn` is for switches. */
export function useCommandState(command: Pick<Command, 'offered' | 'enabled' | 'checked'>): {
  isOffered: boolean;
  isEnabled: boolean;
  isOn: boolean | undefined;
} {
  return {
    isOffered: useAsItStands(() => isOffered(command)),
    isEnabled: useAsItStands(() => isEnabled(command)),
    isOn: useAsItStands(() => command.checked?.()),
  };
}

/** Reads something from the stores that commands go by; the screen is drawn again when it is another value. */
export function useAsItStands<Value>(read: () => Value): Value {
  return useSyncExternalStore(subscribe, read);
}
