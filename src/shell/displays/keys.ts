import { answerClipboard } from '../../commands/clipboard-events';
import type { Command } from '../../commands/command';
import { openProjectList, saveProject } from '../../commands/files/stored-projects';
import { redo, undo } from '../../commands/history';
import { answerKey, commandOfKey } from '../../commands/keys';
import { schedule } from '../../commands/run-schedule';
import { activityClipboard, activityCommands } from '../../p6/keys';
import { printLayout } from '../../p6/printing/print-layout';
import { displayRouteFromHash } from '../../platform/address';
import { projectStore } from '../../state/project-store';
import { isField } from '../../ui/keys';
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

function onKeyDown(event: KeyboardEvent): void {
  const hasActivities = showsActivities();
  const everywhere = hasActivities ? [run, printLayout] : [run];
  const outsideFields = hasActivities ? activityCommands() : [undo, redo];
  const isAnswered =
    answerKey(event, everywhere) ||
    pointToMainWindow(event) ||
    (!isField(event.target) && answerKey(event, outsideFields));
  if (isAnswered) event.stopPropagation();
}

/** Whoever presses these by habit must not have the browser save or open a page. */
function pointToMainWindow(event: KeyboardEvent): boolean {
  if (!commandOfKey(event, [saveProject, openProjectList])) return false;
  event.preventDefault();
  projectStore.getState().setStatus('Open and save projects in the main window.');
  return true;
}

/** What is selected elsewhere must not be deleted or pasted where nobody sees it. */
function showsActivities(): boolean {
  const view = displayRouteFromHash()?.view ?? '';
  return view === 'network' || tableViews.includes(view);
}
