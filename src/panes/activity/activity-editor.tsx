import { deleteActivity } from '../../commands/delete-activity';
import { activityCalendar, findActivity, hoursPerDay } from '../../core/schedule/lookups';
import { projectStore } from '../../state/project-store';
import { CommandButton } from '../command-button';
import './details.css';
import { DateSection, GeneralSection, StatusSection } from './general-sections';
import { RelationshipSection } from './relationship-section';

/** Edits the selected activity field by field; every change is taken at once and can be undone. */
export function ActivityEditor() {
  const schedule = projectStore.useValue((state) => state.schedule);
  const selected = projectStore.useValue((state) => state.selectedActivity);
  if (!schedule) return <p className="details muted">Load or create a schedule first.</p>;
  const activity = selected === null ? undefined : findActivity(schedule.activities, selected);
  const dayHours = activity ? hoursPerDay(activityCalendar(schedule, activity)) : 8;
  return (
    <div className="details" tabIndex={-1}>
      <div className="details-bar">
        <CommandButton command={deleteActivity} title="Delete the selected activity and its relationships">
          Delete
        </CommandButton>
        <span className="muted">
          {activity ? `${activity.code} · ${activity.status.replace('-', ' ')}` : 'Pick an activity in the Gantt'}
        </span>
      </div>
      {activity && (
        <div className="details-sections" key={activity.id} data-live>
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
