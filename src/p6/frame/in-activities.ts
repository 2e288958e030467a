import { flushSync } from 'react-dom';
import { type Command, isEnabled } from '../../commands/command';
import { p6UiStore } from '../../state/p6-ui-store';

export function showsActivities(): boolean {
  return p6UiStore.getState().window === 'activities';
}

/** Brings the Activities window to the front; it has been drawn when this returns. */
export function showActivitiesWindow(): void {
  flushSync(() => p6UiStore.getState().show('activities'));
}

/** The same command for what adds or shows activities or asks about them: from another window, it leads to them first. */
export function leadingToActivities(command: Command): Command {
  const run = () => {
    const wasThere = showsActivities();
    showActivitiesWindow();
    // What is on already is only looked for.
    if (wasThere || !command.checked?.()) return command.run();
  };
  return { ...command, run };
}

/** The same command for what changes the selected activities at once: it is off while another window hides them. */
export function onlyInActivities(command: Command): Command {
  return { ...command, enabled: () => showsActivities() && isEnabled(command) };
}
