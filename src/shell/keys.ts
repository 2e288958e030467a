import { clamp } from '../basics/numbers';
import { dayMs } from '../basics/time';
import { type Command, runCommand } from '../commands/command';
import { redo, undo } from '../commands/history';
import { saveProjectFile } from '../commands/project-file';
import { schedule } from '../commands/run-schedule';
import { scheduleSpan } from '../core/schedule/span';
import { projectStore } from '../state/project-store';
import { hasOwnUndo, isTextField } from '../ui/keys';

const commands: readonly Command[] = [schedule, saveProjectFile, undo, redo];

/** Installs the keys that work everywhere in the main window; the result removes them. */
export function installKeys(): () => void {
  const onKeyDown = (event: KeyboardEvent) => {
    const command = commandOf(event);
    if (command) {
      event.preventDefault();
      if (!event.repeat || command.repeats) void runCommand(command);
    } else if (!isTextField(event.target) && movePlayback(event)) {
      event.preventDefault();
    }
  };
  window.addEventListener('keydown', onKeyDown);
  return () => window.removeEventListener('keydown', onKeyDown);
}

/** The command that a key press stands for; while a text is being typed, most keys belong to the text. */
function commandOf({ key, ctrlKey, metaKey, altKey, shiftKey, target }: KeyboardEvent): Command | undefined {
  const name = key.length === 1 ? key.toUpperCase() : key;
  const held = [(ctrlKey || metaKey) && 'Ctrl+', altKey && 'Alt+', shiftKey && 'Shift+'].filter(Boolean);
  const pressed = held.join('') + name;
  const command = commands.find(({ keys }) => keys?.includes(pressed));
  const belongsToText = command?.inFields === 'undo' ? hasOwnUndo(target) : isTextField(target);
  return command?.inFields === 'always' || !belongsToText ? command : undefined;
}

/** Moves the playback date within the schedule by day, by week with Shift, or to either end. */
function movePlayback({ key, shiftKey, ctrlKey, metaKey, altKey }: KeyboardEvent): boolean {
  if (!['ArrowRight', 'ArrowLeft', 'Home', 'End'].includes(key) || ctrlKey || metaKey || altKey) return false;
  const { schedule: open, sim, time, setTime } = projectStore.getState();
  const span = open && scheduleSpan(open, sim.dateSource);
  if (!span) return false;
  const step = shiftKey ? 7 * dayMs : dayMs;
  const moved = { ArrowRight: time + step, ArrowLeft: time - step, Home: span.start, End: span.finish }[key] ?? time;
  setTime(clamp(moved, span.start, span.finish));
  return true;
}
