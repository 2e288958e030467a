import { ClipboardList, ClipboardPaste, Copy, Scissors } from 'lucide-react';
import { resultOf, type Steps } from '../../basics/steps';
import { toTabText } from '../../basics/tab-text';
import { counted, nounFor } from '../../basics/texts';
import {
  type ActivityClipboard,
  copyActivitySet,
  cutActivitySet,
  deleteActivities,
  pasteActivitySet,
} from '../../core/edits/activity-sets';
import { withRecordsAsNow } from '../../core/edits/copied-records';
import { cellText } from '../../core/fields/column';
import { columnContext } from '../../core/fields/column-context';
import { byId, findActivity } from '../../core/schedule/lookups';
import type { Schedule } from '../../core/schedule/schedule';
import { activitiesFormat, readCopiedActivities, writeCopiedActivities } from '../../interchange/copied-activities';
import { type ClipboardContents, readClipboardText, writeThroughCopyEvent } from '../../platform/clipboard';
import { mspUiStore } from '../../state/msp-ui-store';
import { projectStore } from '../../state/project-store';
import { selectedInTableOrder, visibleColumns } from '../../state/table-rows';
import { type Command, hasProject, runCommand } from '../command';
import { commitSchedule, setStatusText } from '../commit-schedule';
import { lostWork } from '../element-links/lost-work';
import { announceWork } from '../long-work';
import { pasteCells } from './paste-cells';
import { focusedActivity, hasSelection, sayHidden } from './selection';

/** Puts contents on the system's clipboard; tells whether they got there. */
export type WriteContents = (contents: ClipboardContents) => boolean;

/** How a layout hands out the selected activities, as it shows them, and takes in others. */
export interface ClipboardManner {
  /** What one of them is called. */
  noun: string;
  /** Where they can go once they are cut. */
  way: string;
  copied: (schedule: Schedule) => ActivityClipboard;
  /** The project once they are cut. */
  left: (schedule: Schedule) => Schedule;
  /** The same for spreadsheets. */
  text: () => string;
  /** The project with copies in it, which are selected then. */
  pasted: (schedule: Schedule, copied: ActivityClipboard) => { schedule: Schedule; ids: string[]; wbsIds?: string[] };
  /** What is said of them in the end, also whether any has another Activity ID now. */
  remark: (hasNewIds: boolean) => string;
}

const inTable: ClipboardManner = {
  noun: 'activity',
  way: 'Ctrl+V pastes into another WBS.',
  copied: (schedule) => {
    const selected = new Set(selectedInTableOrder());
    return copyActivitySet(
      schedule,
      schedule.activities.flatMap(({ id }) => (selected.has(id) ? id : [])),
    );
  },
  left: (schedule) => deleteActivities(schedule, selectedInTableOrder()),
  text: selectedRowsAsText,
  pasted: (schedule, copied) => pasteActivitySet(schedule, copied, focusedActivity()?.wbsId),
  remark: (hasNewIds) => `${hasNewIds ? ' with new Activity IDs' : ''}. Press F9 to schedule.`,
};

export const copyActivities = copyingThrough(writeThroughCopyEvent);
export const cutActivities = cuttingThrough(writeThroughCopyEvent);
export const pasteActivities = pasting(inTable);

/** What Ctrl+V does with cells from a spreadsheet, for the mouse. */
export const pasteSheetCells: Command = {
  label: 'Paste Cells',
  icon: ClipboardList,
  enabled: hasSelection,
  action: 'Paste',
  run: async () => {
    const text = await readClipboardText();
    if (text === null) setStatusText('The browser does not let a menu read the clipboard. Press Ctrl+V instead.');
    else if (text === '') setStatusText('Nothing to paste. Copy cells in a spreadsheet first.');
    else await pasteCells(text);
  },
};

/**
 * Paste for menus and buttons. Browsers let only the paste event see what the system's clipboard holds beside a text, so
 * it goes by what this window has copied.
 */
export function pasting(manner: ClipboardManner): Command {
  return {
    label: 'Paste',
    icon: ClipboardPaste,
    keys: ['Ctrl+V'],
    enabled: ({ clipboard }) => clipboard !== null && copiedCount(clipboard) > 0,
    hint: () => nothingToPaste(manner),
    action: 'Paste',
    run: () => pasteSet(projectStore.getState().clipboard!, manner),
  };
}

/** Copy, with a given way to the system's clipboard: the browser's copy event brings its own. */
export function copyingThrough(write: WriteContents, manner = inTable): Command {
  return {
    label: 'Copy',
    icon: Copy,
    keys: ['Ctrl+C'],
    enabled: hasSelection,
    action: 'Copy',
    run: () => {
      const { schedule } = projectStore.getState();
      if (!schedule) return;
      const copied = manner.copied(schedule);
      if (copiedCount(copied) === 0) return sayHidden();
      const remark = putOnClipboards(copied, manner.text(), write);
      setStatusText(`Copied ${counted(copiedCount(copied), manner.noun)}.${remark}`);
    },
  };
}

/** The same for Cut. */
export function cuttingThrough(write: WriteContents, manner = inTable): Command {
  return {
    label: 'Cut',
    icon: Scissors,
    keys: ['Ctrl+X'],
    enabled: hasSelection,
    action: 'Cut',
    run: () => {
      const { schedule } = projectStore.getState();
      if (!schedule) return;
      const copied = manner.copied(schedule);
      if (copiedCount(copied) === 0) return sayHidden();
      const what = counted(copiedCount(copied), manner.noun);
      const left = manner.left(schedule);
      const remark = putOnClipboards(cutActivitySet(copied, schedule, left), manner.text(), write);
      const loss = lostWork(schedule, left, ' until it is pasted');
      if (commitSchedule(manner.left, `Cut ${what}`, [])) setStatusText(`Cut ${what}.${loss} ${manner.way}${remark}`);
    },
  };
}

/** Pastes what the system's clipboard holds: activities, or else the cells of a text. */
export function pasteContents(activities: string, text: string, manner = inTable, pasteTable = pasteCells): void {
  const command = pasting(manner);
  const reading = readCopiedActivities(activities);
  const run = () => {
    if (!activities) return pasteTable(text);
    return activities.length > quickLength ? pasteInSteps(reading, manner) : pasteSet(resultOf(reading), manner);
  };
  void runCommand(activities || text ? { ...command, enabled: hasProject, run } : command);
}

/** A text of this length, which holds a thousand activities or two, is read before anybody notices. */
const quickLength = 1_000_000;

function pasteInSteps(reading: Steps<ActivityClipboard>, manner: ClipboardManner): Promise<void> {
  const { openedAs } = projectStore.getState();
  return announceWork('Pasting…', async (run) => {
    const copied = await run(reading);
    if (projectStore.getState().openedAs === openedAs) pasteSet(copied, manner);
    else setStatusText('Nothing was pasted: another project has been opened meanwhile.');
  });
}

function nothingToPaste({ noun }: ClipboardManner): string {
  return `Nothing to paste. Copy ${nounFor(2, noun)} first (Ctrl+C).`;
}

function pasteSet(copied: ActivityClipboard, manner: ClipboardManner): void {
  const { noun, pasted, remark } = manner;
  const { schedule, openedAs } = projectStore.getState();
  if (!schedule) return;
  // In their own project they go by its records as these are now, and only there they can be moved.
  const isAtHome = copied.from === openedAs;
  const set = isAtHome ? withRecordsAsNow(schedule, copied) : { ...copied, isCut: false };
  const { schedule: edited, ids, wbsIds = [] } = pasted(schedule, set);
  if (edited === schedule) {
    // A summary task without tasks, where only these are pasted.
    setStatusText(nothingToPaste(manner));
    return;
  }
  const countOf = ({ activities, wbs }: Schedule) => activities.length + wbs.length;
  const what = counted(countOf(edited) - countOf(schedule), noun);
  if (!commitSchedule(() => edited, `Paste ${what}`, ids)) return;
  if (wbsIds.length > 0) mspUiStore.setState({ selWbs: new Set(wbsIds) });
  const sources = byId(set.activities);
  const hasNewIds = ids.some((id) => sources.get(id)?.code !== findActivity(edited.activities, id)?.code);
  setStatusText(`Pasted ${what}${remark(hasNewIds)}`);
}

/** The selected rows under the titles of their columns, as spreadsheets take them. */
function selectedRowsAsText(): string {
  const { schedule } = projectStore.getState();
  if (!schedule) return '';
  const columns = visibleColumns();
  const context = columnContext(schedule);
  const activities = selectedInTableOrder().flatMap((id) => findActivity(schedule.activities, id) ?? []);
  const rows = activities.map((activity) => columns.map((column) => cellText(column, activity, context)));
  return toTabText([columns.map(({ label, ownTitle = label }) => ownTitle), ...rows]);
}

function copiedCount({ activities, outline }: ActivityClipboard): number {
  return activities.length + (outline?.wbs.length ?? 0);
}

/** Gives what is to be said of it, which is nothing as a rule. */
function putOnClipboards(set: ActivityClipboard, text: string, write: WriteContents): string {
  const { openedAs, setClipboard } = projectStore.getState();
  const copied = { ...set, from: openedAs };
  setClipboard(copied);
  const isWritten = write({ 'text/plain': text, [activitiesFormat]: writeCopiedActivities(copied) });
  return isWritten ? '' : ' The browser kept its clipboard closed, so paste by a click on Paste.';
}
