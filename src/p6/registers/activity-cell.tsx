import { showActivities } from '../../commands/activities/show-activities';
import { commitSchedule } from '../../commands/commit-schedule';
import { setMainActivity } from '../../core/edits/documents';
import { linkRegisterRow } from '../../core/edits/registers';
import type { Activity } from '../../core/schedule/activity';
import { findActivity } from '../../core/schedule/lookups';
import type { RegisterKind, RegisterRow, Schedule } from '../../core/schedule/schedule';
import { ActivityCode } from '../../panes/activity-code';

interface ActivityCellProps {
  schedule: Schedule;
  kind: RegisterKind;
  row: RegisterRow;
  /** The activity that a row without one can be linked to. */
  selected: Activity | null;
}

/** Leads to the activity of a row. A row without one, or whose activity is gone, can be linked to the selected one. */
export function ActivityCell({ schedule, kind, row, selected }: ActivityCellProps) {
  const activity = row.activityId === null ? undefined : findActivity(schedule.activities, row.activityId);
  if (activity) {
    return (
      <button type="button" className="link" title={activity.name} onClick={() => showActivities([activity.id])}>
        <ActivityCode id={activity.id} />
      </button>
    );
  }
  const link = (activityId: string) =>
    commitSchedule(
      (project) =>
        kind === 'documents'
          ? setMainActivity(project, row.id, activityId)
          : linkRegisterRow(project, kind, row.id, activityId),
      'Link register item',
    );
  return (
    <button
      type="button"
      className="link offer"
      title={selected ? `Link to ${selected.code}` : 'Select an activity in the Activities window first'}
      disabled={!selected}
      onClick={() => selected && link(selected.id)}
    >
      link selected
    </button>
  );
}
