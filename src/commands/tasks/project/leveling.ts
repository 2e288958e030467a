import { ChartNoAxesColumnDecreasing, Eraser, StepForward } from 'lucide-react';
import { flushSync } from 'react-dom';
import { formatDay } from '../../../basics/dates';
import { nameOrCode } from '../../../basics/texts';
import { type LevelingResult, withoutLeveling } from '../../../core/engine/leveling';
import { byId, findActivity } from '../../../core/schedule/lookups';
import { chosenLevelingOptions, type LevelingForm } from '../../../core/tasks/project/leveling-form';
import { overallocatedDays, overallocationAfter } from '../../../core/tasks/work/overallocations';
import { projectStore } from '../../../state/project-store';
import { sendGanttCommand } from '../../../state/window-events';
import { focusedActivity } from '../../activities/selection';
import { noteOfHidden, selectWithBandsOpen } from '../../activities/show-activities';
import { type Command, hasProject } from '../../command';
import { commitSchedule, setStatusText } from '../../commit-schedule';
import { levelProject } from '../../level-project';
import { announceWork } from '../../long-work';
import { taskLabel } from '../../run-schedule';

/** Delays tasks until no resource has more to do than it can, by the options that the project keeps. */
export const levelAllTasks: Command = {
  label: 'Level All',
  icon: ChartNoAxesColumnDecreasing,
  enabled: hasProject,
  action: 'Levelling',
  run: async () => {
    await levelTasks('Level All', (finish) => `Levelled. Project finish ${finish}.`);
  },
};

/** The same by what a form shows, which the project keeps. Tells whether it was done. */
export function levelByForm(changes: Partial<LevelingForm>): Promise<boolean> {
  return levelTasks('Level resources', (finish) => `Levelled: finish ${finish}.`, changes);
}

/** Takes the delays back that levelling has given to tasks. */
export const clearLeveling: Command = {
  label: 'Clear Leveling',
  icon: Eraser,
  enabled: hasProject,
  action: 'Clearing the levelling',
  run: () => {
    // A copy: it is an undo step also in a project that was not levelled.
    const isTaken = commitSchedule((schedule) => ({ ...withoutLeveling(schedule) }), 'Clear Leveling');
    if (isTaken) setStatusText('Leveling cleared. The project is recalculated from its logic.');
  },
};

/** Leads to the task with which the next day begins on which a resource has too much to do. */
export const nextOverallocation: Command = {
  label: 'Next Overallocation',
  icon: StepForward,
  enabled: hasProject,
  action: 'Finding the overallocation',
  run: () => {
    const { schedule } = projectStore.getState();
    if (!schedule) return;
    const next = overallocationAfter(schedule, focusedActivity()?.start ?? null);
    if (!next) {
      const hasAny = overallocatedDays(schedule).size > 0;
      setStatusText(
        hasAny ? 'No more overallocations after the selected task.' : 'There are no overallocated resources.',
      );
      return;
    }
    // The sheet can scroll to the task only once it has a row for it.
    const task = findActivity(schedule.activities, next.taskId)!;
    flushSync(() => selectWithBandsOpen(task));
    sendGanttCommand('scroll-to-selected');
    const resource = byId(schedule.resources).get(next.resourceId)!;
    setStatusText(`${nameOrCode(resource)} is overallocated on ${formatDay(next.day)}. ${noteOfHidden(task)}`.trim());
  },
};

async function levelTasks(
  label: string,
  sentence: (finish: string) => string,
  changes?: Partial<LevelingForm>,
): Promise<boolean> {
  const { opened } = projectStore.getState();
  const outcome = ({ projectFinish, warnings: [warning = ''] }: LevelingResult) =>
    `${sentence(formatDay(projectFinish))} ${warning}`.trim();
  let isDone = false;
  await announceWork('Levelling…', async () => {
    const { schedule, opened: openedNow } = projectStore.getState();
    // Another project may have been opened while this waited for its turn.
    if (schedule && openedNow === opened) {
      isDone = levelProject(changes && chosenLevelingOptions(schedule, changes), { label, outcome, nameOf: taskLabel });
    }
    // An open dialog says itself why not.
    if (projectStore.getState().busy) setStatusText('');
  });
  return isDone;
}
