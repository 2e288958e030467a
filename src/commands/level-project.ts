import { formatDay } from '../basics/dates';
import { counted } from '../basics/texts';
import { isLeveled, type LevelingResult, levelResources, stillLeveled } from '../core/engine/leveling';
import type { Activity } from '../core/schedule/activity';
import type { LevelingOptions } from '../core/schedule/options';
import { projectStore } from '../state/project-store';
import { words } from '../state/terms';
import { commitSchedule, setStatusText } from './commit-schedule';
import { reportOfRun, scheduledByLogic, withWorkOfRun } from './run-schedule';

interface LevelingWords {
  /** Of the undo step. */
  label: string;
  /** What the status line says afterwards. */
  outcome: (result: LevelingResult) => string;
  /** What its warnings call an activity, if not by its Activity ID. */
  nameOf?: (activity: Activity) => string;
}

/**
 * Levels the resources of the open project as one undo step. Options that are given go before those that the project has,
 * and are kept for the next time. It starts from the dates that logic gives: those of an earlier levelling would hold what
 * it delayed where it is. Tells whether it was done; the reason why not is shown as that of any edit.
 */
export function levelProject(
  options?: Partial<LevelingOptions>,
  { label, outcome, nameOf }: LevelingWords = { label: 'Level resources', outcome: outcomeText },
): boolean {
  const { scheduleDirty, scheduleReport } = projectStore.getState();
  let text = '';
  let report = scheduleReport;
  const isDone = commitSchedule((project) => {
    // The dates that a project was opened with stand until it is scheduled.
    const isAsOpened = !scheduleDirty && !scheduleReport && !isLeveled(project);
    const scheduled = isAsOpened ? { schedule: project, warnings: [] } : scheduledByLogic(project);
    const result = levelResources(scheduled.schedule, options, undefined, { ...words(), nameOf });
    text = outcome(result);
    report = reportOfRun(project, { ...result, warnings: [...scheduled.warnings, ...result.warnings] });
    const leveled = withWorkOfRun(project, stillLeveled(project, result.schedule));
    return options ? { ...leveled, levelingOptions: { ...project.levelingOptions, ...options } } : leveled;
  }, label);
  if (!isDone) return false;
  // No run is due, and one would take the delays back.
  projectStore.setState({ scheduleDirty: false, scheduleReport: report });
  setStatusText(text);
  return true;
}

function outcomeText({ delayed, overloaded, projectFinish, warnings }: LevelingResult): string {
  const left = overloaded.length > 0 ? `, ${overloaded.length} still overloaded` : '';
  const levelled = `Levelled: ${counted(delayed, words().activity)} delayed${left}. Finish ${formatDay(projectFinish)}.`;
  return [levelled, ...warnings].join(' ');
}
