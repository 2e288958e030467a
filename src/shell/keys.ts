import { type Command, runCommand } from '../commands/command';
import { redo, undo } from '../commands/history';
import { saveProjectFile } from '../commands/project-file';
import { schedule } from '../commands/run-schedule';
import { scheduleSpan } from '../core/schedule/span';
import { dayMs } from '../core/schedule/time';
import { projectStore } from '../state/project-store';
import { isTextField } from '../ui/keys';

/** Installs the keys that work everywhere in the main window; the result removes them. */
export function installKeys(): () => void {
  const onKeyDown = (event: KeyboardEvent) => {
    const command = commandOf(event);
    if (command) {
      event.preventDefault();
      void runCommand(command);
    } else if (!isTextField(event.target) && movePlayback(event)) {
      event.preventDefault();
    }
  };
  window.addEventListener('keydown', onKeyDown);
  return () => window.removeEventListener('keydown', onKeyDown);
}

/** F9 and Ctrl+S also work from within a text field, which has an undo of its own. */
function commandOf({ key, ctrlKey, metaKey, altKey, shiftKey, target }: KeyboardEvent): Command | null {
  if (key === 'F9') return schedule;
  if ((!ctrlKey && !metaKey) || altKey) return null;
  const letter = key.toLowerCase();
  if (letter === 's' && !shiftKey) return saveProjectFile;
  if (isTextField(target)) return null;
  if (letter === 'z') return shiftKey ? redo : undo;
  return letter === 'y' ? redo : null;
}

/** Moves the playback date within the schedule by day, by week with Shift, or to either end. */
function movePlayback({ key, shiftKey, ctrlKey, metaKey, altKey }: KeyboardEvent): boolean {
  const { schedule: open, sim, time, setTime } = projectStore.getState();
  const span = open && scheduleSpan(open, sim.dateSource);
  if (!span || ctrlKey || metaKey || altKey) return false;
  const step = shiftKey ? 7 * dayMs : dayMs;
  const moved = { ArrowRight: time + step, ArrowLeft: time - step, Home: span.start, End: span.finish }[key];
  if (moved === undefined) return false;
  setTime(Math.min(span.finish, Math.max(span.start, moved)));
  return true;
}
