/*
 * Lets the user edit the scheduling options and the float path end as local state, and writes both
 * to the project in a single commit. The state is filled from the schedule when the dialog mounts
 * and is not refilled if the schedule changes later. The tabs pass their edits up through change
 * and setEndCode, Close commits them, and Default refills the form without touching the project.
 */
import { useState } from 'react';
import { commitSchedule } from '../../commands/commit-schedule';
import { floatPathEnd, withScheduleOptions } from '../../core/edits/schedule-settings';
import { projectHoursPerDay, scheduleOptionsOf } from '../../core/schedule/lookups';
import type { ScheduleOptions } from '../../core/schedule/options';
import { projectTitle } from '../../core/schedule/project-title';
import type { Schedule } from '../../core/schedule/schedule';
import { P6DialogFrame } from '../../panes/dialog/p6-dialog';
import { SideAnswers, SideButton, SideGap } from '../../panes/dialog/side-buttons';
import { closeP6Dialog } from '../../state/p6-ui-store';
import { Field } from '../../ui/controls/fields';
import { DetailTabs } from '../../ui/controls/tabs';
import { FloatPathFields } from './float-path-fields';
import { GeneralOptions } from './general-options';

/** Edits a copy of the project's scheduling options; only Close stores it. */
export function ScheduleOptionsDialog({ schedule }: { schedule: Schedule }) {
  const [options, setOptions] = useState(scheduleOptionsOf(schedule));
  const [endCode, setEndCode] = useState(() => floatPathEnd(schedule)?.code ?? '');
  // The spread starts from the options of the current render, so a second call before the next
  // render would drop the fields of the first.
  const change = (fields: Partial<ScheduleOptions>) => setOptions({ ...options, ...fields });
  const store = () => {
    // The edit applies to the project that commitSchedule hands in, not to the schedule prop. A
    // falsy result leaves the dialog open with the edits intact.
    if (commitSchedule((project) => withScheduleOptions(project, options, endCode), 'Schedule Options'))
      closeP6Dialog();
  };
  const reset = () => {
    // Emptying scheduleOptions on a copy lets the lookup used at opening supply the defaults, so
    // they need no second list here.
    setOptions(scheduleOptionsOf({ ...schedule, scheduleOptions: {} }));
    setEndCode('');
  };

  const foot = (
    <>
      <SideAnswers label="Close" onClick={store} />
      <SideGap />
      <SideButton label="Default" onClick={reset} />
    </>
  );
  const general = <GeneralOptions options={options} hoursPerDay={projectHoursPerDay(schedule)} onChange={change} />;
  const advanced = (
    <FloatPathFields
      activities={schedule.activities}
      paths={options.floatPaths}
      onChange={(floatPaths) => change({ floatPaths })}
      endCode={endCode}
      onEndCode={setEndCode}
    />
  );
  return (
    <P6DialogFrame title="Schedule Options" width={720} help="schedule-options" foot={foot}>
      <div className="form-lines wide">
        <Field label="Use scheduling options from">
          <select disabled>
            <option>{projectTitle(schedule)}</option>
          </select>
        </Field>
      </div>
      <DetailTabs
        tabs={[
          ['General', general],
          ['Advanced', advanced],
        ]}
      />
    </P6DialogFrame>
  );
}
