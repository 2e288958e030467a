/*
 * Adds, deletes and dissolves activities, with one commit for each change and a word in the status
 * line only once that went through. Adding either opens the wizard or puts the new activity behind
 * the focused one, opens its bands and starts editing its name. Deleting and dissolving first ask,
 * naming the work that would be lost, and then act on the schedule that the confirmation hands
 * back, not on the one the question was made from.
 */
import { Merge, Plus, Trash2 } from 'lucide-react';
import { counted, nounFor } from '../../basics/texts';
import { wallClockNow } from '../../basics/time';
import { deleteActivities } from '../../core/edits/activity-sets';
import { addActivityAfter } from '../../core/edits/new-activity';
import { dissolveActivities } from '../../core/edits/relationships';
import { findActivity } from '../../core/schedule/lookups';
import { p6LayoutStore } from '../../state/p6-layout-store';
import { p6UiStore } from '../../state/p6-ui-store';
import { prefsStore } from '../../state/prefs-store';
import { projectStore } from '../../state/project-store';
import { type Command, hasProject } from '../command';
import { commitSchedule, setStatusText } from '../commit-schedule';
import { lostWork } from '../element-links/lost-work';
import { scheduleIfConfirmed } from '../questions';
import { revealActivity } from './bands';
import { focusedActivity, hasSelection, onSelection } from './selection';

/** Adds an activity after the selected one, or has the wizard ask for one. */
export const addNewActivity: Command = {
  label: 'Add',
  icon: Plus,
  keys: ['Ins'],
  enabled: hasProject,
  action: 'Add',
  run: () => {
    const { schedule } = projectStore.getState();
    if (!schedule) return;
    if (prefsStore.getState().useActivityWizard) {
      p6UiStore.getState().open('activityWizard');
      return;
    }
    const anchor = focusedActivity();
    const added = addActivityAfter(schedule, anchor, wallClockNow());
    const { id, code } = added.activity;
    if (!commitSchedule(() => added.schedule, `Add ${code}`, [id])) return;
    // The row can be looked for only now, since the table does not know the activity before the
    // commit.
    const hasRow = showAdded(id, `Added ${code}${anchor ? ` after ${anchor.code}` : ''}. Press F9 to schedule it.`);
    if (hasRow && showsNames()) p6UiStore.getState().setEditing({ id, field: 'name' });
  },
};

/** Opens the bands above a new activity and says what was added; tells whether it has a row. */
export function showAdded(id: string, sentence: string): boolean {
  const hasRow = revealActivity(id);
  setStatusText(hasRow ? sentence : `${sentence} The current filter or grouping hides it.`);
  return hasRow;
}

export const deleteSelected: Command = {
  label: 'Delete',
  icon: Trash2,
  keys: ['Del'],
  enabled: hasSelection,
  action: 'Delete',
  run: onSelection(async (asked, ids) => {
    const what =
      ids.length > 1 ? counted(ids.length, 'activity') : (findActivity(asked.activities, ids[0])?.code ?? 'activity');
    const question = `Delete ${what} and ${nounFor(ids.length, 'its', 'their')} relationships?`;
    // This deletion only serves to tell what would go along with the activities. The commit below
    // deletes anew from the schedule that the answer returns, so a scheduling run made in between
    // is kept.
    const schedule = await scheduleIfConfirmed(question + lostWork(asked, deleteActivities(asked, ids)));
    if (!schedule) return;
    if (commitSchedule(() => deleteActivities(schedule, ids), `Delete ${what}`, [])) setStatusText(`Deleted ${what}.`);
  }),
};

export const dissolveSelected: Command = {
  label: 'Dissolve',
  icon: Merge,
  enabled: hasSelection,
  action: 'Dissolve',
  run: onSelection(async (asked, ids) => {
    const question = `Dissolve ${counted(ids.length, 'activity')}? Predecessors are linked straight to successors.`;
    // A plain deletion is the measure here, so the links that dissolving adds play no part in the
    // question.
    const schedule = await scheduleIfConfirmed(question + lostWork(asked, deleteActivities(asked, ids)));
    if (!schedule) return;
    // Worked out ahead of the commit, because the sentence at the end needs the number of added
    // links.
    const { schedule: dissolved, added } = dissolveActivities(schedule, ids);
    if (!commitSchedule(() => dissolved, 'Dissolve', [])) return;
    setStatusText(`Dissolved ${ids.length}; added ${counted(added, 'relationship')} to keep the logic.`);
  }),
};

/** An editor for a cell that is not drawn would pop up later, when nobody expects it. */
function showsNames(): boolean {
  const { showTable, tsld, network, columns } = p6LayoutStore.getState().layout;
  return showTable && !tsld && !network && columns.some(({ id }) => id === 'name');
}
