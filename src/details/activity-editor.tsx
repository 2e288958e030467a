/*
 * Shows the selected activity in sections for editing and offers to delete it. The schedule and
 * the selected ID come from the project store, and the activity is looked up from them at each
 * render. Deleting runs outside the component and reads the store anew when the button is pressed.
 */
import { Trash2 } from 'lucide-react';
import { activityCalendar, findActivity, hoursPerDay } from '../core/schedule/lookups';
import { projectStore } from '../state/project-store';
import { askToConfirm } from '../ui/questions';
import './details.css';
import { DateSection, GeneralSection, StatusSection } from './general-sections';
import { RelationshipSection } from './relationship-section';

/** Edits the selected activity field by field; every change is taken at once and can be undone. */
export function ActivityEditor() {
  // Both hooks stand before the early return, so their order stays the same with and without a
  // schedule.
  const schedule = projectStore.use((state) => state.schedule);
  const selected = projectStore.use((state) => state.selectedActivity);
  if (!schedule) return <p className="details muted">Load or create a schedule first.</p>;
  const activity = selected === null ? undefined : findActivity(schedule.activities, selected);
  // The 8 is never shown: without an activity the sections that take dayHours are not drawn.
  const dayHours = activity ? hoursPerDay(activityCalendar(schedule, activity)) : 8;
  // The sections are keyed by the activity's ID, so picking another activity mounts them anew and
  // no state inside them carries over.
  return (
    <div className="details">
      <div className="details-bar">
        <button
          type="button"
          className="tb framed"
          disabled={!activity}
          onClick={() => {
            void deleteSelectedActivity();
          }}
        >
          <Trash2 size={14} aria-hidden />
          Delete
        </button>
        <span className="muted">
          {activity ? `${activity.code} · ${activity.status.replace('-', ' ')}` : 'Pick an activity in the Gantt'}
        </span>
      </div>
      {activity && (
        <div className="details-sections" key={activity.id}>
          <GeneralSection schedule={schedule} activity={activity} />
          <StatusSection schedule={schedule} activity={activity} dayHours={dayHours} />
          <DateSection activity={activity} dayHours={dayHours} />
          <RelationshipSection side="predecessors" schedule={schedule} activity={activity} dayHours={dayHours} />
          <RelationshipSection side="successors" schedule={schedule} activity={activity} dayHours={dayHours} />
        </div>
      )}
    </div>
  );
}

async function deleteSelectedActivity(): Promise<void> {
  const { schedule, selectedActivity, deleteActivity, selectActivity } = projectStore.getState();
  // Yields something falsy when there is no schedule or no selection, which ends the command
  // before anything is asked.
  const activity = schedule && selectedActivity && findActivity(schedule.activities, selectedActivity);
  if (!activity) return;
  if (!(await askToConfirm(`Delete ${activity.code} ${activity.name} and its relationships?`))) return;
  // Uses the ID found before the question, so what goes is the activity that the question named.
  deleteActivity(activity.id);
  selectActivity(null);
}
