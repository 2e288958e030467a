/*
 * Gathers a whole activity in one plan before the schedule is touched. The plan lives in this
 * component's state, the pages show parts of it and send back changed fields, and the fault of its
 * ID is worked out anew on each render. Finishing is possible while there is no such fault. It
 * commits the plan in a single step, then closes the dialog and shows the new activity.
 */
import { useState } from 'react';
import { counted } from '../../basics/texts';
import { wallClockNow } from '../../basics/time';
import { showAdded } from '../../commands/activities/add-and-delete';
import { focusedActivity } from '../../commands/activities/selection';
import { commitSchedule } from '../../commands/commit-schedule';
import { type ActivityPlan, addPlannedActivity, proposedActivity } from '../../core/edits/activity-plan';
import { isMultiProject } from '../../core/merged-projects/members';
import type { Schedule } from '../../core/schedule/schedule';
import { closeP6Dialog } from '../../state/p6-ui-store';
import { ActivitySummary, ActivityTypePage, DurationPage, ResourcePage, WbsPage } from './activity-pages';
import { IdAndNamePage, idFault } from './common-pages';
import { RelationshipPicker } from './relationship-picker';
import { WizardFrame } from './wizard-frame';

/** Asks for an activity with its links and resources, and adds them all at once. */
export function NewActivityWizard({ schedule }: { schedule: Schedule }) {
  // The function form makes the proposal once, from the activity that has the focus when the
  // wizard opens. Later renders keep what the user has typed.
  const [plan, setPlan] = useState(() => proposedActivity(schedule, focusedActivity()));
  // The fields are merged into the plan of this render. One event must therefore send its fields
  // in one call; with two calls, the second would undo the first.
  const change = (fields: Partial<ActivityPlan>) => setPlan({ ...plan, ...fields });
  const { activities } = schedule;
  const { code, name, predecessors, successors } = plan;
  // The typed code is compared trimmed but with its case: " A100 " clashes with an existing A100,
  // while a100 does not.
  const fault = idFault('Activity', code, (wanted) => activities.some((activity) => activity.code === wanted));
  const finish = () => {
    // Spaces around the code were ignored in the check for duplicates, so they must not be stored
    // either.
    const named = { ...plan, code: code.trim(), name: name.trim() || 'New Activity' };
    const add = (now: Schedule) => addPlannedActivity(now, named, wallClockNow());
    // If the commit fails, the dialog stays open with the plan intact.
    if (!commitSchedule(add, `Add ${named.code}`, [plan.id])) return;
    closeP6Dialog();
    // Both sides are counted together: two predecessors and one successor are told as three
    // relationships.
    const links = counted(predecessors.length + successors.length, 'relationship');
    const resources = counted(plan.resources.length, 'resource');
    showAdded(plan.id, `Added ${named.code} with ${links} and ${resources}. Press F9 to schedule it.`);
  };
  const page = { schedule, plan, change };
  // Each relationship page excludes what the other has picked, so no activity can be both before
  // and after the new one, which would close a loop.
  return (
    <WizardFrame
      title="New Activity"
      onFinish={finish}
      canFinish={fault === null}
      wide={isMultiProject(schedule)}
      pages={[
        [
          'Activity ID and Name',
          <IdAndNamePage key="id" noun="Activity" code={code} name={name} onChange={change} fault={fault} />,
        ],
        ['WBS', <WbsPage key="wbs" {...page} />],
        ['Activity Type', <ActivityTypePage key="type" {...page} />],
        ['Duration and Calendar', <DurationPage key="duration" {...page} />],
        [
          'Predecessors',
          <RelationshipPicker
            key="predecessors"
            schedule={schedule}
            planned={plan}
            list={predecessors}
            set={(predecessors) => change({ predecessors })}
            exclude={successors.map(({ id }) => id)}
          />,
        ],
        [
          'Successors',
          <RelationshipPicker
            key="successors"
            schedule={schedule}
            planned={plan}
            list={successors}
            set={(successors) => change({ successors })}
            exclude={predecessors.map(({ id }) => id)}
          />,
        ],
        ['Resources', <ResourcePage key="resources" {...page} />],
        ['Finish', <ActivitySummary key="finish" {...page} fault={fault} />],
      ]}
    />
  );
}
