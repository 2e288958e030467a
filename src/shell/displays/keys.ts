import { answerClipboard } from '../../commands/clipboard-events';
import { type Command, hasProject } from '../../commands/command';
import { setStatusText } from '../../commands/commit-schedule';
import { openProjectList, saveProject } from '../../commands/files/stored-projects';
import { redo, undo } from '../../commands/history';
import { answerKey, commandOfKey } from '../../commands/keys';
import { schedule } from '../../commands/run-schedule';
import { activityClipboard, activityCommands } from '../../p6/keys';
import { printLayout } from '../../p6/printing/print-layout';
import { hasViewToPrint } from '../../panes/printing/printed-view';
import { displayRouteFromHash } from '../../platform/address';
import { tableViews } from './display-view';

/** Gives a display window its keys and joins it to the system's clipboard; the result takes both away. */
export function installDisplayKeys(): () => void {
  const listening = new AbortController();
  const { signal } = listening;
  // Heard first, before the table and the cell editor, which keep keys to themselves.
  window.addEventListener('keydown', onKeyDown, { signal, capture: true });
  answerClipboard({ isInSight: showsActivities, ...activityClipboard }, signal);
  return () => listening.abort();
}

/** Dashboards cover a display window for good, so this key works under whatever lies over it. */
const run: Command = { ...schedule, whileCovered: true };

/** What has been done in other windows since empties the history of this one, but not that of the main window. */
const undoHere: Command = {
  ...undo,
  hint: (project) => (hasProject(project) ? 'Undo earlier edits in the main window.' : null),
};

function onKeyDown(event: KeyboardEvent): void {
  const editing = showsActivities() ? activityCommands() : [redo];
  const printing = hasViewToPrint() ? [printLayout] : [];
  if (answerKey(event, [run, undoHere, ...printing, ...editing]) || pointToMainWindow(event)) event.stopPropagation();
}

/** Whoever presses these by habit must not have the browser save or open a page. */
function pointToMainWindow(event: KeyboardEvent): boolean {
  if (!commandOfKey(event, [saveProject, openProjectList])) return false;
  event.preventDefault();
  setStatusText('Open and save projects in the main window.');
  return true;
}

/** What is selected elsewhere must not be deleted or pasted where nobody sees it. */
function showsActivities(): boolean {
  const view = displayRouteFromHash()?.view ?? '';
  return view === 'network' || tableViews.includes(view);
}
