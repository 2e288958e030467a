/*
 * Adds or removes links between the selected tasks in one commit, whose result carries the number
 * of links for the status line. Both commands take the ids in row order, so the order in which the
 * tasks were clicked has no effect.
 */
import { Link, Unlink } from 'lucide-react';
import { counted } from '../../basics/texts';
import { linkChain, unlinkActivities, unlinkFromAll } from '../../core/edits/relationships';
import { selectedTasksInRowOrder } from '../../state/task-selection';
import type { Command } from '../command';
import { commitResult, setStatusText } from '../commit-schedule';
import { canWorkOnTasks, hasTask } from './selected-tasks';

const tooFew = 'Select two or more tasks to link (Ctrl+click or Shift+click).';

/** Links the selected tasks one after another, in the order of the sheet. */
export const linkSelection: Command = {
  label: 'Link Tasks',
  icon: Link,
  keys: ['Ctrl+F2'],
  enabled: canWorkOnTasks,
  hint: () => tooFew,
  action: 'Link tasks',
  run: () => {
    const ids = selectedTasksInRowOrder();
    // A single task has nothing to be linked with, so the text of the hint becomes the message and
    // nothing is committed.
    if (ids.length < 2) {
      setStatusText(tooFew);
      return;
    }
    const result = commitResult((schedule) => linkChain(schedule, ids), 'Link tasks');
    if (result) setStatusText(`${counted(result.added, 'link')} added.`);
  },
};

/** Removes the links among the selected tasks; of a single one, all that it has. */
export const unlinkSelection: Command = {
  label: 'Unlink Tasks',
  icon: Unlink,
  keys: ['Ctrl+Shift+F2'],
  enabled: hasTask,
  action: 'Unlink tasks',
  run: () => {
    const ids = selectedTasksInRowOrder();
    if (ids.length === 0) return;
    const result =
      ids.length === 1
        ? commitResult((schedule) => unlinkFromAll(schedule, ids[0]), 'Unlink task')
        : commitResult((schedule) => unlinkActivities(schedule, ids), 'Unlink tasks');
    // The number comes from the edit, not from how many tasks are selected; without a result, no
    // message is set here.
    if (result) setStatusText(`${counted(result.removed, 'link')} removed.`);
  },
};
