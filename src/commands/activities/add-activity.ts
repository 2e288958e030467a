/*
 * Adds an activity and, where one has the focus, links the two finish to start without lag. The
 * activity goes in before the link, which names its id, and is selected last.
 */
import { Plus } from 'lucide-react';
import { makeId } from '../../basics/ids';
import { newActivity } from '../../core/edits/new-activity';
import { ownReportDate } from '../../core/schedule/span';
import { projectStore } from '../../state/project-store';
import { words } from '../../state/terms';
import { type Command, hasProject } from '../command';
import { focusedActivity } from './selection';

/** The link to the activity before it is an undo step of its own. */
export const addActivityAfterSelected: Command = {
  label: 'Add',
  icon: Plus,
  enabled: hasProject,
  action: 'Add',
  run: () => {
    const { schedule, addActivity, addRelationship, selectActivity, setStatus } = projectStore.getState();
    if (!schedule) return;
    // Read before anything changes: selecting the new activity moves the focus, while the link and
    // the sentence still need the old one.
    const before = focusedActivity();
    const activity = newActivity(schedule, before, {
      name: `New ${words().activity}`,
      start: ownReportDate(schedule, before ?? {}),
    });
    addActivity(activity);
    if (before) {
      const ends = { predecessorId: before.id, successorId: activity.id };
      addRelationship({ id: makeId('rel'), ...ends, type: 'FS', lagHours: 0 });
    }
    selectActivity(activity.id);
    setStatus(`Added ${activity.code}${before ? ` after ${before.code}` : ''}. Press F9 to schedule it.`);
  },
};
