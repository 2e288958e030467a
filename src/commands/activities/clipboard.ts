import { ClipboardList, ClipboardPaste, Copy, Scissors } from 'lucide-react';
import { counted, nounFor } from '../../basics/texts';
import {
  type ActivityClipboard,
  copyActivitySet,
  cutActivitySet,
  deleteActivities,
  pasteActivitySet,
} from '../../core/edits/activity-sets';
import { cellText } from '../../core/fields/column';
import { columnContext } from '../../core/fields/column-context';
import { toTabText } from '../../core/fields/tab-text';
import { findActivity } from '../../core/schedule/lookups';
import type { Schedule } from '../../core/schedule/schedule';
import { readClipboardText, writeClipboardText } from '../../platform/clipboard';
import { mspUiStore } from '../../state/msp-ui-store';
import { projectStore } from '../../state/project-store';
import { selectedInTableOrder, visibleColumns } from '../../state/table-rows';
import { type Command, runCommand } from '../command';
import { commitSchedule, setStatusText } from '../commit-schedule';
import { lostWork } from '../element-links/lost-work';
import { pasteCells } from './cells';
import { focusedActivity, hasSelection, sayHidden } from './selection';

/** Puts a text on the system's clipboard; tells whether it got there. */
type WriteText = (text: string) => boolean | Promise<boolean>;

/** What the system's clipboard holds for as long as the copied activities are the last thing that was copied. */
let lastCopiedText = '';
/** The text of the copied activities has not reached the system's clipboard, so what is there is older than they. */
let isTextUnwritten = false;
/** Which of the projects opened so far the activities were copied from. */
let copiedFrom = 0;

/** What a layout shows of the selected activities: in which order, and as a text for spreadsheets. */
interface ShownSelection {
  /** What one of them is called. */
  noun: string;
  /** Where they can go once they are cut. */
  way: string;
  copied: (schedule: Schedule) => ActivityClipboard;
  /** The project once they are cut. */
  left: (schedule: Schedule) => Schedule;
  text: () => string;
}

const shownInTable: ShownSelection = {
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
};

export const copyActivities = copyingThrough(writeClipboardText);
export const cutActivities = cuttingThrough(writeClipboardText);

export const pasteActivities = pastingThrough(
  'activity',
  ' with new Activity IDs. Press F9 to schedule.',
  (schedule, clipboard) => pasteActivitySet(schedule, clipboard, focusedActivity()?.wbsId),
);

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
    else pasteCells(text);
  },
};

/** Paste in the words of a layout, and in its way, which tells what activities and summary tasks are selected then. */
export function pastingThrough(
  noun: string,
  remark: string,
  paste: (schedule: Schedule, clipboard: ActivityClipboard) => { schedule: Schedule; ids: string[]; wbsIds?: string[] },
): Command {
  return {
    label: 'Paste',
    icon: ClipboardPaste,
    keys: ['Ctrl+V'],
    enabled: ({ clipboard }) => clipboard !== null && copiedCount(clipboard) > 0,
    hint: () => `Nothing to paste. Copy ${nounFor(2, noun)} first (Ctrl+C).`,
    action: 'Paste',
    run: () => {
      const { schedule, clipboard, opened } = projectStore.getState();
      if (!schedule || !clipboard) return;
      // In their own project they go by its calendars as these are now.
      const calendars = opened === copiedFrom ? schedule.calendars : clipboard.calendars;
      const { schedule: pasted, ids, wbsIds = [] } = paste(schedule, { ...clipboard, calendars });
      const countOf = ({ activities, wbs }: Schedule) => activities.length + wbs.length;
      const what = counted(countOf(pasted) - countOf(schedule), noun);
      if (!commitSchedule(() => pasted, `Paste ${what}`, ids)) return;
      if (wbsIds.length > 0) mspUiStore.setState({ selWbs: new Set(wbsIds) });
      setStatusText(`Pasted ${what}${remark}`);
    },
  };
}

/** Copy, with a given way to the system's clipboard: the browser's copy event brings its own. */
export function copyingThrough(write: WriteText, shown = shownInTable): Command {
  return {
    label: 'Copy',
    icon: Copy,
    keys: ['Ctrl+C'],
    enabled: hasSelection,
    action: 'Copy',
    run: () => {
      const { schedule } = projectStore.getState();
      if (!schedule) return;
      const copied = shown.copied(schedule);
      if (copiedCount(copied) === 0) return sayHidden();
      setStatusText(`Copied ${counted(copiedCount(copied), shown.noun)}.`);
      return putOnClipboards(copied, shown.text(), write);
    },
  };
}

/** The same for Cut. */
export function cuttingThrough(write: WriteText, shown = shownInTable): Command {
  return {
    label: 'Cut',
    icon: Scissors,
    keys: ['Ctrl+X'],
    enabled: hasSelection,
    action: 'Cut',
    run: () => {
      const { schedule } = projectStore.getState();
      if (!schedule) return;
      const copied = shown.copied(schedule);
      if (copiedCount(copied) === 0) return sayHidden();
      const what = counted(copiedCount(copied), shown.noun);
      const left = shown.left(schedule);
      const written = putOnClipboards(cutActivitySet(copied, schedule, left), shown.text(), write);
      const loss = lostWork(schedule, left, ' until it is pasted');
      if (commitSchedule(shown.left, `Cut ${what}`, [])) setStatusText(`Cut ${what}.${loss} ${shown.way}`);
      return written;
    },
  };
}

/** Pastes what a text from the system's clipboard stands for: the activities that were copied last, or else cells. */
export function pasteText(text: string, paste = pasteActivities, pasteTable = pasteCells): void {
  if (isTextUnwritten) lastCopiedText = text;
  isTextUnwritten = false;
  if (text === '' || withPlainLineEnds(text) === withPlainLineEnds(lastCopiedText)) void runCommand(paste);
  else pasteTable(text);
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

async function putOnClipboards(copied: ActivityClipboard, text: string, write: WriteText): Promise<void> {
  projectStore.getState().setClipboard(copied);
  copiedFrom = projectStore.getState().opened;
  lastCopiedText = text;
  isTextUnwritten = true;
  if (await write(lastCopiedText)) isTextUnwritten = false;
}

/** Systems change the line ends of what passes through their clipboard. */
function withPlainLineEnds(text: string): string {
  return text.replace(/\r\n?/g, '\n').replace(/\n$/, '');
}
