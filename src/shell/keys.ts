import { clamp } from '../basics/numbers';
import { dayMs } from '../basics/time';
import { saveProjectFile } from '../commands/files/project-file';
import { help } from '../commands/help';
import { redo, undo } from '../commands/history';
import { answerKey, commandOfKey } from '../commands/keys';
import { schedule } from '../commands/run-schedule';
import { scheduleSpan } from '../core/schedule/span';
import { openSchedule } from '../p6/dialog-commands';
import { configStore, shownLayout } from '../state/config-store';
import { projectStore } from '../state/project-store';
import { isTextField } from '../ui/keys';
import { isCovered } from '../ui/layers';

/** Installs the keys that work everywhere in the main window; the result removes them. */
export function installKeys(): () => void {
  const listening = new AbortController();
  window.addEventListener('keydown', keepFromBrowser, { signal: listening.signal, capture: true });
  window.addEventListener('keydown', onKeyDown, { signal: listening.signal });
  return () => listening.abort();
}

/** Where these keys have to wait, as in a question or a cell editor, the browser must not offer to save the page. */
function keepFromBrowser(event: KeyboardEvent): void {
  if (commandOfKey(event, [schedule, saveProjectFile])) event.preventDefault();
}

function onKeyDown(event: KeyboardEvent): void {
  const mode = shownLayout(configStore.getState().config);
  if (answerKey(event, [mode === 'p6' ? openSchedule : schedule, saveProjectFile, undo, redo, help])) return;
  // Only the 4D layout shows the playback date; in the others, the same keys scroll.
  const isForPlayback = mode === '4d' && !event.defaultPrevented && !isCovered() && !isTextField(event.target);
  if (isForPlayback && movePlayback(event)) event.preventDefault();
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
