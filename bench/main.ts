import { dayMs } from '../src/basics/time';
import { scheduleProject } from '../src/core/engine/schedule-project';
import type { Schedule } from '../src/core/schedule/schedule';
import { projectStore } from '../src/state/project-store';
import { measureComputations } from './computations';
import { measureFiles } from './files';
import { makeLargeProject } from './large-project';
import { compare, megabytesInUse, report } from './measure';
import { measureScrolling } from './scrolling';

await measureHistory();
const project = makeLargeProject(50_000);
measureRun(project);
measureFiles(project);
measureComputations(project);
await measureScrolling();

function measureRun(schedule: Schedule): void {
  compare({
    name: 'scheduling run / JSON.stringify of the schedule',
    goal: 1,
    subject: () => scheduleProject({ ...schedule, dataDate: schedule.dataDate! + dayMs }),
    yardstick: () => JSON.stringify(schedule),
  });
}

/** Sixty edits, each followed by a run; half of them move the end of the project. */
async function measureHistory(): Promise<void> {
  const { setSchedule, updateActivity } = projectStore.getState();
  const empty = megabytesInUse();
  setSchedule(makeLargeProject(50_000));
  const one = megabytesInUse() - empty;
  for (let edit = 0; edit < 60; edit++) {
    const { activities } = projectStore.getState().schedule!;
    const open = activities.filter(
      (activity) => activity.status !== 'complete' && activity.critical === (edit % 2 === 1),
    );
    const { id, remainingDurationHours } = open[(edit * 797) % open.length];
    updateActivity(id, { remainingDurationHours: remainingDurationHours! + 8 });
    setSchedule(scheduleProject(projectStore.getState().schedule!).schedule, { keepTime: true });
    // Edits come one at a time, and what each leaves behind is freed between them.
    await new Promise(setImmediate);
  }
  report('memory with a full undo history / of one schedule (MB)', 3, megabytesInUse() - empty, one);
  setSchedule(null);
}
