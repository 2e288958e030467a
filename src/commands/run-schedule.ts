import { CalendarClock } from 'lucide-react';
import { formatDay } from '../basics/dates';
import { messageOf } from '../basics/errors';
import { resultOf, type Steps } from '../basics/steps';
import { counted } from '../basics/texts';
import { dayMs, formatDayShift } from '../basics/time';
import { recalculateAssignmentCosts } from '../core/cost/costs-by-date';
import { withWorkGoingOn } from '../core/edits/booked-work';
import { withWorkPutOff } from '../core/edits/earlier-plan';
import { hasDelays, isLeveled, type LevelingResult, levelInSteps, stillLeveled } from '../core/engine/leveling';
import { LogicLoopError, loopText } from '../core/engine/logic-loops';
import { buildLoopLog, buildScheduleLog, formatScheduleLog } from '../core/engine/schedule-log';
import { type ScheduleResult, scheduleProject } from '../core/engine/schedule-project';
import type { Activity } from '../core/schedule/activity';
import { ownHoursPerDay } from '../core/schedule/lookups';
import type { ChosenProjects } from '../core/schedule/own-project';
import type { Schedule } from '../core/schedule/schedule';
import { latestFinish } from '../core/schedule/span';
import { TooLongError, tooLongText } from '../core/schedule/too-long';
import { formatDurationText } from '../core/tasks/texts/duration-text';
import { isDisplayWindow } from '../platform/address';
import { saveBlob } from '../platform/files';
import { configStore } from '../state/config-store';
import { projectStore, type ScheduleReport } from '../state/project-store';
import { sheetContext } from '../state/task-sheet';
import { words } from '../state/terms';
import { withoutEdit } from '../state/unsaved-work';
import { type Command, hasProject } from './command';

export const schedule: Command = {
  label: 'Schedule',
  icon: CalendarClock,
  keys: ['F9'],
  inFields: 'always',
  takesTyping: true,
  enabled: hasProject,
  action: 'Scheduling',
  run: () => runSchedule(),
};

/**
 * Schedules the open project, in a display window by rules of its own. When it returns, the new dates, the report and
 * the status text are in place. The run is no undo step of its own, see `historyAfterRun`. After a failure the project is as
 * it was. A planner who asks for a run is done with the progress up to the data date, be it of some projects alone.
 */
export function runSchedule(settled: ChosenProjects = null): void {
  if (isDisplayWindow()) scheduleInDisplayWindow();
  else resultOf(scheduleInSteps(settled));
}

/** The main window's run in steps, the last of which puts all in place; the project must not change before that. */
export function* scheduleInSteps(settled: ChosenProjects = null): Steps {
  const { schedule: open, setScheduleReport, setSideTab, setStatus } = projectStore.getState();
  if (!open) return;
  try {
    const result = yield* leveledByOptions(open, scheduledByLogic(open));
    const warnings = [...result.warnings, ...result.levelingWarnings];
    const run = { ...result, schedule: withWorkOfRun(open, result.schedule), warnings };
    const { projectFinish, previousFinish, criticalCount } = takeRun(open, run, settled);
    const shift = previousFinish === null ? 0 : Math.round((projectFinish - previousFinish) / dayMs);
    const shiftText = shift === 0 ? '' : ` (${formatDayShift(shift)})`;
    setStatus(
      `Scheduled: finish ${formatDay(projectFinish)}${shiftText}, ${criticalText(criticalCount)}${warningsText(warnings.length)}${lostLevelingText(open, result)}`,
    );
  } catch (error) {
    const message = failureText(error);
    const nothing = { projectFinish: 0, previousFinish: null, criticalCount: 0, warnings: [] };
    const log = error instanceof LogicLoopError ? { log: buildLoopLog(open, error.loops) } : {};
    setScheduleReport({ at: Date.now(), ...nothing, error: message, ...log });
    setStatus(message);
    setSideTab('check');
  }
}

/** A display window's run: it leaves the costs to the main window, and says less. A failure is told here alone. */
export function scheduleInDisplayWindow(): void {
  const { schedule: open, setStatus } = projectStore.getState();
  if (!open) return;
  try {
    const result = resultOf(leveledByOptions(open, scheduleProject(open)));
    const run = { ...result, schedule: withWorkGoingOn(open, result.schedule) };
    const { projectFinish, criticalCount } = takeRun(open, run);
    setStatus(
      `Scheduled: finish ${formatDay(projectFinish)}, ${criticalText(criticalCount)}.${lostLevelingText(open, result)}`,
    );
  } catch (error) {
    setStatus(failureText(error));
  }
}

/** Puts what a run has made of the open project into its place, with the report of the run. */
function takeRun(open: Schedule, result: RunOutcome, settled: ChosenProjects = null): ScheduleReport {
  const { inProjectLayout, setSchedule, setScheduleReport } = projectStore.getState();
  const report = reportOfRun(open, result);
  const isAsked = !inProjectLayout && !open.scheduleOptions?.autoSchedule;
  setSchedule(withoutEdit(open, withWorkPutOff(result.schedule, isAsked, settled)), { keepTime: true });
  setScheduleReport(report);
  return report;
}

type RunOutcome = Pick<ScheduleResult, 'schedule' | 'projectFinish' | 'warnings'> &
  Partial<Pick<LevelingResult, 'overloadedActivities'>>;

/** What there is to tell of a run that has scheduled a project, levelled it or both. */
export function reportOfRun(
  before: Schedule,
  { schedule: scheduled, projectFinish, warnings, overloadedActivities }: RunOutcome,
): ScheduleReport {
  const at = Date.now();
  const criticalCount = scheduled.activities.filter(({ critical }) => critical).length;
  const log = buildScheduleLog(scheduled, warnings, at, overloadedActivities);
  return { at, projectFinish, previousFinish: latestFinish(before.activities), criticalCount, warnings, log };
}

/** Why a scheduling run has failed, in the words of the layout. */
export function failureText(error: unknown): string {
  return `${error instanceof LogicLoopError ? '' : 'Scheduling failed: '}${reasonOf(error)}`;
}

/** What has been thrown, in the words of the layout: the Project layout has its own for a task and for its days. */
export function reasonOf(error: unknown): string {
  if (configStore.getState().config.mode === 'msp') {
    if (error instanceof LogicLoopError) return loopText(error.loops, taskLabel);
    if (error instanceof TooLongError) {
      const [task] = error.activities;
      const { schedule } = projectStore.getState();
      const hpd = schedule ? ownHoursPerDay(schedule, task) : 8;
      return tooLongText(error, taskLabel, formatDurationText(error.hours, hpd, { elapsed: task.elapsed }));
    }
  }
  return messageOf(error);
}

/** What planners call a task in the Project layout, whose task sheet does not show its Activity ID: "6 Order steel". */
export function taskLabel({ id, name }: Activity): string {
  return `${sheetContext()?.rowNo({ kind: 'activity', id }) ?? ''} ${name}`.trim();
}

function criticalText(count: number): string {
  return counted(count, `critical ${words().activity}`);
}

/** Ends the sentence on a run with the number of its warnings, where the layout on screen has a place that lists them. */
function warningsText(count: number): string {
  const place = { p6: 'Schedule Log', '4d': 'Check tab', msp: null }[configStore.getState().config.mode];
  return place === null ? '.' : `, ${counted(count, 'warning')}. See the ${place}.`;
}

/** Says so where a run has taken back all that was levelled before: by logic, or as it has nothing left to delay. */
function lostLevelingText(open: Schedule, { schedule: scheduled, wasLeveled }: LeveledRun): string {
  if (!hasDelays(open) || hasDelays(scheduled)) return '';
  return wasLeveled ? ` The levelling delays no ${words().activity} any more.` : ' The levelling was taken back.';
}

/** Schedules the open project and offers the log of this run as a file. Of runs that fail, only logic loops have one. */
export function runScheduleAndSaveLog(): void {
  const earlier = projectStore.getState().scheduleReport;
  runSchedule();
  const { schedule: scheduled, scheduleReport: report } = projectStore.getState();
  if (!scheduled || report === earlier || !report?.log) return;
  saveBlob(`SchedLog-${scheduled.projectCode}.txt`, formatScheduleLog(scheduled, report.log), 'text/plain');
}

/** A project after a run, with the work that it takes by its new dates, priced anew if the project wants it. */
export function withWorkOfRun(before: Schedule, scheduled: Schedule): Schedule {
  const worked = withWorkGoingOn(before, scheduled);
  return before.scheduleOptions?.recalcCosts ? recalculateAssignmentCosts(worked).schedule : worked;
}

/** A scheduling run by logic alone. */
export function scheduledByLogic(project: Schedule): ScheduleResult {
  try {
    return scheduleProject(project);
  } catch (error) {
    if (error instanceof Error) error.message = reasonOf(error);
    throw error;
  }
}

/** The project as a run would leave it, with a sentence for the planner if a levelling was lost. Nothing is put in place. */
export function* scheduledByOptionsInSteps(project: Schedule): Steps<{ schedule: Schedule; lost: string }> {
  const result = yield* leveledByOptions(project, scheduledByLogic(project));
  return { schedule: withWorkOfRun(project, result.schedule), lost: lostLevelingText(project, result) };
}

interface LeveledRun extends RunOutcome {
  wasLeveled: boolean;
  levelingWarnings: string[];
}

/**
 * Levels what a run has scheduled if the project wants it. In the Project layout, what has been levelled stays so until the
 * planner clears that; in the others, a run goes by logic alone.
 */
function* leveledByOptions(project: Schedule, result: ScheduleResult): Steps<LeveledRun> {
  const staysLeveled = configStore.getState().config.mode === 'msp' && isLeveled(project);
  if (!project.scheduleOptions?.levelWhenScheduling && !staysLeveled) {
    return { ...result, wasLeveled: false, levelingWarnings: [] };
  }
  yield 0;
  const { warnings: levelingWarnings, ...leveled } = yield* levelInSteps(
    result.schedule,
    undefined,
    undefined,
    words(),
  );
  yield 1;
  const schedule = stillLeveled(project, leveled.schedule);
  return { ...leveled, schedule, warnings: result.warnings, wasLeveled: true, levelingWarnings };
}
