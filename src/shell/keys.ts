import { addActivityAfterSelected } from '../commands/activities/add-activity';
import type { Command } from '../commands/command';
import { openProjectList, saveProjectByKeys } from '../commands/files/stored-projects';
import { help } from '../commands/help';
import { redo, undo } from '../commands/history';
import { answerKey, commandOfKey, isLayoutCovered } from '../commands/keys';
import { goToEnd, playbackSpan, stepPlayback, togglePlaying } from '../commands/playback';
import { schedule } from '../commands/run-schedule';
import { openSchedule } from '../p6/dialog-commands';
import { addActivityToName } from '../panes/activity/activity-editor';
import { answerPartKey } from '../panes/window-parts';
import { configStore } from '../state/config-store';
import { projectStore } from '../state/project-store';
import { isField, isPressedBySpace } from '../ui/keys';

/** Whoever plans in the task sheet is used to letters that mean the same with Shift; redo has its own letter there. */
const historyOfTasks: readonly Command[] = [
  { ...undo, keys: ['Ctrl+Z', 'Ctrl+Shift+Z'] },
  { ...redo, keys: ['Ctrl+Y'] },
];

const partsOf4d = {
  parts: ['.workspace > .left', '.workspace > .center', '.workspace > .right', '.timeline', '.toolbar'],
};

/** From the fields of one activity straight to the next, so that a list of them can be typed. */
const addActivity: Command = {
  ...addActivityAfterSelected,
  keys: ['Ins'],
  inFields: 'always',
  takesTyping: true,
  run: addActivityToName,
};

/** What the keys do in the 4D layout alone, beside those of its parts. */
export const keyCommandsOf4d: readonly Command[] = [addActivity];

/** Installs the keys that work everywhere in the main window; the result removes them. */
export function installKeys(): () => void {
  const listening = new AbortController();
  window.addEventListener('keydown', hearFirst, { signal: listening.signal, capture: true });
  window.addEventListener('keydown', onKeyDown, { signal: listening.signal });
  return () => listening.abort();
}

/** Where these keys have to wait, as in a question or a cell editor, the browser must not offer to save or open a page. */
function hearFirst(event: KeyboardEvent): void {
  const commands = projectCommands();
  if (!commandOfKey(event, commands)) return;
  event.preventDefault();
  // The editor of a cell keeps its keys to itself, but these are also meant for what is typed there.
  const isInCell = (event.target as Element).matches('.cell-edit');
  const working = commands.filter(({ takesTyping }) => takesTyping);
  if (isInCell && !event.isComposing && answerKey(event, working)) event.stopPropagation();
}

/** What the keys do in each part of a layout, also where the layout has no keys of its own. */
export function commandsEverywhere(): Command[] {
  const isInMsp = configStore.getState().config.mode === 'msp';
  return [...projectCommands(), ...(isInMsp ? historyOfTasks : [undo, redo]), help];
}

function projectCommands(): Command[] {
  const isInP6 = configStore.getState().config.mode === 'p6';
  return [isInP6 ? openSchedule : schedule, saveProjectByKeys, openProjectList];
}

function onKeyDown(event: KeyboardEvent): void {
  const { config } = configStore.getState();
  // Nothing works behind the setup wizard, not even what works behind other dialogs.
  if (!config.configured) return;
  if (answerKey(event, commandsEverywhere())) return;
  // Only the 4D layout shows a path that is being drawn, and the playback date; in the others, the same keys scroll.
  if (event.defaultPrevented || config.mode !== '4d' || isLayoutCovered()) return;
  const { pathDraft, setPathDraft } = projectStore.getState();
  if (answerKey(event, keyCommandsOf4d)) return;
  if (answerPartKey(event, partsOf4d)) event.preventDefault();
  else if (isForField(event)) return;
  else if (event.key === 'Escape' && pathDraft) setPathDraft(null);
  else if (answerPlaybackKey(event)) event.preventDefault();
}

/** No slider knows Space. The player's own does not count at all: left to itself it would step by an hour. */
function isForField({ target, code }: KeyboardEvent): boolean {
  const slider = code === 'Space' ? '[type="range"]' : '.timeline-slider';
  return isField(target) && !(target as HTMLElement).matches(slider);
}

/** Plays or pauses, or moves the date by a day, by a week with Shift, or to either end; tells whether the key did. */
function answerPlaybackKey(event: KeyboardEvent): boolean {
  if (event.ctrlKey || event.metaKey || event.altKey || !playbackSpan()) return false;
  const days = event.shiftKey ? 7 : 1;
  if (event.code === 'Space' && !isPressedBySpace(event.target)) {
    if (!event.repeat) togglePlaying();
  } else if (event.key === 'ArrowRight') stepPlayback(days);
  else if (event.key === 'ArrowLeft') stepPlayback(-days);
  else if (event.key === 'Home') goToEnd('start');
  else if (event.key === 'End') goToEnd('finish');
  else return false;
  return true;
}
