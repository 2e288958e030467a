/*
 * Collects levelling options in local state and runs either the levelling or a plain scheduling
 * run that takes the delays back. Both runs start through useLongRun, whose notice is placed in
 * the foot. Level passes the local options to levelProject and closes the dialog when that
 * succeeds, while the scheduling run leaves it open and reports there. The resource limits in the
 * same dialog do not wait for Level: they go to the project as they are typed.
 */
import { useState } from 'react';
import { levelProject } from '../../commands/level-project';
import { runSchedule } from '../../commands/run-schedule';
import { defaultLevelingOptions, type LevelingOptions } from '../../core/schedule/options';
import type { Schedule } from '../../core/schedule/schedule';
import { P6DialogFrame } from '../../panes/dialog/p6-dialog';
import { SideAnswers, SideButton, SideGap } from '../../panes/dialog/side-buttons';
import { closeP6Dialog } from '../../state/p6-ui-store';
import { projectStore } from '../../state/project-store';
import { CheckBox } from '../../ui/controls/choices';
import { showInDialog } from '../../ui/dialogs/dialog';
import { LevelingPriorities } from './leveling-priorities';
import { useLongRun } from './long-run';
import { ResourceLimits } from './resource-limits';

/** Sets by what and how far resources are levelled, and levels them. Only Level stores the options. */
export function LevelResourcesDialog({ schedule }: { schedule: Schedule }) {
  // Stored options win over the defaults, and a field that was not stored takes its default. The
  // state is filled once, so a resource limit that is stored meanwhile does not reset the choices
  // made here.
  const [options, setOptions] = useState({ ...defaultLevelingOptions, ...schedule.levelingOptions });
  const change = (fields: Partial<LevelingOptions>) => setOptions({ ...options, ...fields });
  const longRun = useLongRun(schedule);
  // When levelProject returns false the dialog stays open with the chosen options, so they can be
  // changed and tried again.
  const level = () => {
    if (levelProject(options)) closeP6Dialog();
  };
  const takeDelaysBack = () => {
    runSchedule();
    // The outcome has to be read from the store after the run; state taken at render would
    // describe the run before it.
    const { status, scheduleReport } = projectStore.getState();
    showInDialog(status, scheduleReport?.error ? 'error' : 'done');
  };

  // A project without schedule options counts as not levelling, which leaves the undo button
  // enabled.
  const runLevels = schedule.scheduleOptions?.levelWhenScheduling === true;
  const foot = (
    <>
      <SideButton
        label="Schedule (undo levelling)"
        title={
          runLevels
            ? 'Scheduling levels again while "Level resources during scheduling" is on in Schedule Options'
            : 'Remove levelling delays by rescheduling from logic'
        }
        disabled={runLevels}
        onClick={() => void longRun.start('Scheduling…', takeDelaysBack)}
      />
      <SideGap />
      <SideAnswers label="Level" onClick={() => void longRun.start('Levelling…', level)} />
      {longRun.notice}
    </>
  );
  // Both child editors get the schedule, but only the priorities and check boxes change the local
  // options.
  return (
    <P6DialogFrame title="Level Resources" wide foot={foot}>
      <p>
        Delays activities, in priority order, until no resource is used beyond its limit. Only resources with a max
        units per hour take part. Schedule (F9) first so the logic dates are up to date.
      </p>
      <div className="halves narrow-last">
        <LevelingPriorities schedule={schedule} options={options} onChange={(priorities) => change({ priorities })} />
        <div className="stack">
          <CheckBox
            label="Preserve scheduled early and late dates (do not extend the finish)"
            checked={options.preserveFinish}
            onChange={(preserveFinish) => change({ preserveFinish })}
          />
          <CheckBox
            label="Level resources only within activity Total Float"
            checked={options.levelWithinFloat}
            onChange={(levelWithinFloat) => change({ levelWithinFloat })}
          />
        </div>
      </div>
      <ResourceLimits schedule={schedule} />
      <p className="muted">
        A crew of 4 working 8 hours has max 4 units per hour. Leveling Delay shows how far each activity moved.
      </p>
    </P6DialogFrame>
  );
}
