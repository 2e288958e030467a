import { scheduleProject } from '../src/core/engine/schedule-project';
import { projectStore } from '../src/state/project-store';
import { makeLargeProject } from './large-project';
import { type Figures, megabytesInUse, type Subject } from './measure';

export const historySubject: Subject = {
  name: 'memory with a full undo history / of one schedule (MB)',
  goal: 3,
  measure: measureHistory,
};

/** Sixty edits, each followed by a run; half of them move the end of the project. */
async function measureHistory(): Promise<Figures> {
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
  const full = megabytesInUse() - empty;
  setSchedule(null);
  return { subject: full, yardstick: one };
}
