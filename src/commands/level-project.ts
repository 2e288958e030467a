import { formatShortDate } from '../basics/time';
import { type LevelingResult, levelResources } from '../core/engine/leveling';
import type { LevelingOptions } from '../core/schedule/options';
import { projectStore } from '../state/project-store';
import { commitSchedule, setStatusText } from './commit-schedule';
import { scheduledByLogic } from './run-schedule';

/**
 * Levels the resources of the open project as one undo step, and keeps the options for the next time. It starts from
 * the dates that logic gives: those of an earlier levelling would hold what it delayed where it is. Tells whether it
 * was done; the reason why not is shown as that of any edit.
 */
export function levelProject(options: LevelingOptions): boolean {
  const { scheduleDirty } = projectStore.getState();
  let outcome = '';
  const isDone = commitSchedule((project) => {
    const isDelayed = project.activities.some(({ leveledDelayHours }) => leveledDelayHours != null);
    const result = levelResources(scheduleDirty || isDelayed ? scheduledByLogic(project).schedule : project, options);
    outcome = outcomeText(result);
    return { ...result.schedule, levelingOptions: options };
  }, 'Level resources');
  if (!isDone) return false;
  // No run is due, and one would take the delays back.
  projectStore.setState({ scheduleDirty: false });
  setStatusText(outcome);
  return true;
}

function outcomeText({ delayed, overloaded, projectFinish, warnings }: LevelingResult): string {
  const left = overloaded.length > 0 ? `, ${overloaded.length} still overloaded` : '';
  const levelled = `Levelled: ${delayed} activities delayed${left}. Finish ${formatShortDate(projectFinish)}.`;
  return [levelled, ...warnings].join(' ');
}
