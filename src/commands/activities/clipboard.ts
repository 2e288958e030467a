import { ClipboardList, ClipboardPaste, Copy, Scissors } from 'lucide-react';
import { counted, nounFor } from '../../basics/texts';
import { copyActivitySet, deleteActivities, pasteActivitySet } from '../../core/edits/activity-sets';
import { cellText } from '../../core/fields/column';
import { columnContext } from '../../core/fields/column-context';
import { toTabText } from '../../core/fields/tab-text';
import { findActivity } from '../../core/schedule/lookups';
import type { Schedule } from '../../core/schedule/schedule';
import { readClipboardText, writeClipboardText } from '../../platform/clipboard';
import { projectStore } from '../../state/project-store';
import { selectedInTableOrder, visibleColumns } from '../../state/table-rows';
import { type Command, runCommand } from '../command';
import { commitSchedule, setStatusText } from '../commit-schedule';
import { pasteCells } from './cells';
import { focusedActivity, hasSelection } from './selection';

/** Puts a text on the system's clipboard; tells whether it got there. */
type WriteText = (text: string) => boolean | Promise<boolean>;

/** What the system's clipboard holds for as long as the copied activities are the last thing that was copied. */
let lastCopiedText = '';
/** The text of the copied activities has not reached the system's clipboard, so what is there is older than they. */
let isTextUnwritten = false;

/** What a layout shows of the selected activities: in which order, and as a text for spreadsheets. */
interface ShownSelection {
  /** What one of them is called. */
  noun: string;
  /** Where they can go once they are cut. */
  way: string;
  ids: () => readonly string[];
  text: () => string;
}

const shownInTable: ShownSelection = {
  noun: 'activity',
  way: 'Paste them into another WBS with Ctrl+V.',
  ids: () => {
    const { schedule, selectedActivities } = projectStore.getState();
    return (schedule?.activities ?? []).flatMap(({ id }) => (selectedActivities.has(id) ? id : []));
  },
  text: selectedRowsAsText,
};

export const copyActivities = copyingThrough(writeClipboardText);
export const cutActivities = cuttingThrough(writeClipboardText);

export const pasteActivities = pastingThrough(
  'activity',
  ' with new Activity IDs. Press F9 to schedule.',
  (pasted) => pasted,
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

/** Paste in the words of a layout, with what that does to the pasted activities in the same step. */
export function pastingThrough(
  noun: string,
  remark: string,
  arrange: (pasted: Schedule, ids: readonly string[]) => Schedule,
): Command {
  return {
    label: 'Paste',
    icon: ClipboardPaste,
    keys: ['Ctrl+V'],
    enabled: ({ clipboard }) => Boolean(clipboard?.activities.length),
    hint: () => `Nothing to paste. Copy ${nounFor(2, noun)} first (Ctrl+C).`,
    action: 'Paste',
    run: () => {
      const { schedule, clipboard } = projectStore.getState();
      if (!schedule || !clipboard) return;
      const { schedule: pasted, ids } = pasteActivitySet(schedule, clipboard, focusedActivity()?.wbsId);
      if (!commitSchedule(() => arrange(pasted, ids), `Paste ${counted(ids.length, noun)}`, ids)) return;
      setStatusText(`Pasted ${counted(ids.length, noun)}${remark}`);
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
      const { schedule, selectedActivities: ids } = projectStore.getState();
      if (!schedule) return;
      setStatusText(`Copied ${counted(ids.size, shown.noun)}.`);
      return putOnClipboards(schedule, shown, write);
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
      const { schedule, selectedActivities: ids } = projectStore.getState();
      if (!schedule) return;
      const written = putOnClipboards(schedule, shown, write);
      if (commitSchedule(() => deleteActivities(schedule, ids), `Cut ${counted(ids.size, shown.noun)}`, [])) {
        setStatusText(`Cut ${counted(ids.size, shown.noun)}. ${shown.way}`);
      }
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
  return toTabText([columns.map(({ label }) => label), ...rows]);
}

async function putOnClipboards(schedule: Schedule, shown: ShownSelection, write: WriteText): Promise<void> {
  projectStore.getState().setClipboard(copyActivitySet(schedule, shown.ids()));
  lastCopiedText = shown.text();
  isTextUnwritten = true;
  if (await write(lastCopiedText)) isTextUnwritten = false;
}

/** Systems change the line ends of what passes through their clipboard. */
function withPlainLineEnds(text: string): string {
  return text.replace(/\r\n?/g, '\n').replace(/\n$/, '');
}
