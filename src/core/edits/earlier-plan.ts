import { rekeyed } from '../../basics/grouping';
import { sum } from '../../basics/numbers';
import { remembered } from '../../basics/remembered';
import { earliest, type Time } from '../../basics/time';
import { type Settings, sameJson } from '../../basics/unchanged';
import { previousWorkEnd } from '../calendar/work-time';
import { isLeveled, levelResources, stillLeveled } from '../engine/leveling';
import { isAboutStart, waitsForLaterActuals } from '../engine/network';
import { hasUnscheduledWork } from '../engine/planned-dates';
import { wantsNoRun } from '../engine/run-inputs';
import { scheduleProject } from '../engine/schedule-project';
import { withOwn } from '../merged-projects/member-sources';
import { type Activity, hoursDone, hoursToDo, isScheduledByHand, isSummaryLike } from '../schedule/activity';
import { activityCalendar, findActivity, followsMsProject, isFromP6 } from '../schedule/lookups';
import { localId, memberId } from '../schedule/member-ids';
import {
  activityMember,
  type ChosenProjects,
  memberActivities,
  memberProject,
  openProjects,
  ownDataDate,
  ownProject,
  waitsForDataDate,
} from '../schedule/own-project';
import { endOfWorkDone } from '../schedule/rest';
import type { EarlierPlan, ProjectMember, Schedule } from '../schedule/schedule';
import { mapActivities } from './change-activities';

/*
 * The plan by which work was to go until the data date moved on: the project with its old data date, and with all that was edited
 * since. What is recorded by it, "The road of one record" in ARCHITECTURE.md tells.
 */

/** What is said of a project, and of each of several that are open as one. */
type ProjectFields = Partial<Schedule>;

/**
 * What is to be known of the plan of a project that gets another data date. Whoever corrects one goes on with the plan before;
 * one that moves on leaves behind the dates that are shown.
 */
export function earlierPlanAt(open: Schedule, member: string | null, dataDate: Time): EarlierPlan | undefined {
  const schedule = withUncountedWork(open);
  const project = memberProject(schedule, member);
  const activities = memberActivities(schedule, member);
  if (activities.length === 0) return undefined;
  const known = project.earlierPlan;
  const isBack = !project.noStatusDate && dataDate <= (project.dataDate ?? dataDate);
  // A closed one that is over still tells of the time up to a date that was mistyped at first.
  const isKept = known && (!known.isOver || (isBack && known.isClosed && isBefore(known, dataDate)));
  const goesOn = isKept && (isBack || !(known.isPutOff || hasProgressSince(known, schedule, activities)));
  const plan = goesOn ? known : planOf(project, activities);
  if (!goesOn) {
    if (isBack ? known?.isClosed : hasProgressAhead(schedule, member, dataDate)) plan.isClosed = true;
    datesAtHand.set(plan, open);
  }
  // Without anything left to do, no run puts anything off.
  const isDone = activities.every(({ status, inactive }) => status === 'complete' || inactive);
  return isBefore(plan, dataDate) && !isDone ? plan : over(plan);
}

/** Whether a data date has moved on since a plan. */
function isBefore(plan: EarlierPlan, dataDate: Time | null = null): boolean {
  return plan.noStatusDate || (dataDate ?? 0) > (plan.dataDate ?? 0);
}

/** Of a plan that no work goes by any more, it is still known what had been recorded, and whether that came first. */
function over(plan: EarlierPlan): EarlierPlan | undefined {
  if (plan.isOver) return plan;
  const isBlank = plan.isClosed && plan.complete + Object.keys(plan.underWay).length === 0;
  return isBlank ? undefined : { ...plan, isOver: true };
}

function planOf(project: ProjectFields, activities: readonly Activity[]): EarlierPlan {
  const { dataDate = null, noStatusDate, earlierPlan: { uncounted } = {} } = project;
  const underWay = activities.filter(({ status }) => status === 'in-progress');
  const isAhead = ({ actualFinish }: Activity) =>
    dataDate !== null && actualFinish !== null && actualFinish >= dataDate;
  const ahead = activities.filter(isAhead);
  return {
    dataDate,
    ...(noStatusDate && { noStatusDate }),
    ...(ahead.length > 0 && { ahead: Object.fromEntries(ahead.map((one) => [idInPlan(one), one.actualFinish!])) }),
    ...(uncounted && { uncounted }),
    complete: activities.filter(({ status }) => status === 'complete').length,
    underWay: Object.fromEntries(
      underWay.map((one) => [idInPlan(one), { done: hoursDone(one), left: hoursToDo(one) }]),
    ),
  };
}

/**
 * Whether something has been recorded since the data date was set that lies after it. Whoever does so records first and moves
 * the date then, now to another one: what he has not recorded is late. Progress up to the data date does not tell. Where the
 * date came first, what is ahead of it was still told for that, unless it has come as far as the next one.
 */
function hasProgressAhead(schedule: Schedule, member: string | null, next: Time): boolean {
  const project = memberProject(schedule, member);
  const { earlierPlan: known, dataDate, noStatusDate } = project;
  const activities = memberActivities(schedule, member);
  if (dataDate == null || noStatusDate) return hasProgressSince(known ?? nothingRecorded, schedule, activities);
  const { underWay, ahead = {} } = known ?? nothingRecorded;
  const isFirst = known !== undefined && !known.isClosed;
  // A date that was mistyped may have come between.
  const from = Math.max(dataDate, known?.dataDate ?? dataDate);
  return activities.some((activity) => {
    const { type, status, actualStart, actualFinish } = activity;
    if (actualStart === null || goesByRun(schedule, activity)) return false;
    const then = underWay[idInPlan(activity)];
    const isKnown =
      status === 'complete'
        ? ahead[idInPlan(activity)] === actualFinish
        : then && (hoursDone(activity) <= then.done || hoursToDo(activity) >= then.left);
    if (isKnown) return false;
    if (!isFirst && !then && type !== 'finish-milestone' && actualStart >= from) return true;
    // By the rules of P6, a percentage says nothing of days.
    if (status !== 'complete' && !followsMsProject(project)) return false;
    const reached = actualFinish ?? endOfWorkDone(schedule, activity, actualStart);
    const last = isFirst ? previousWorkEnd(activityCalendar(schedule, activity), next) : from;
    return reached > from && reached >= last;
  });
}

const nothingRecorded: EarlierPlan = { dataDate: null, complete: 0, underWay: {} };

/** The project as it was when its plan was kept, with the dates that planners have seen. It is not stored. */
const datesAtHand = new WeakMap<EarlierPlan, Schedule>();

/**
 * A project that is opened, with a plan where the data date had moved on since its last scheduling run. Files from elsewhere
 * do not say so, but have work before it that has not begun.
 */
export function withPlanOfFile(schedule: Schedule): Schedule {
  const isLeftBehind = (activity: Activity) => {
    const { status, start, constraint } = activity;
    const isFreeToMove = !isScheduledByHand(activity) && !constraint?.type.startsWith('mandatory-');
    if (status !== 'not-started' || start === null || !isFreeToMove || isSummaryLike(activity)) return false;
    return waitsForDataDate(schedule, activity) && start < (ownDataDate(schedule, activity) ?? start);
  };
  const planLeftBehind = (project: ProjectFields, member: string | null): EarlierPlan | undefined => {
    const activities = memberActivities(schedule, member).filter(({ inactive }) => !inactive);
    const dataDate = earliest(activities.filter(isLeftBehind).map(({ start }) => start));
    return dataDate === null ? undefined : { ...planOf(project, activities), dataDate };
  };
  /** What came with the file is nothing that planners here have recorded since. */
  const planAsRead = (project: ProjectFields, member: string | null): EarlierPlan | undefined => {
    return over({ ...planOf(project, memberActivities(schedule, member)), isClosed: true });
  };
  return withPlans(schedule, (project, member) => {
    const plan = project.earlierPlan ?? planLeftBehind(project, member) ?? planAsRead(project, member);
    if (plan && !plan.isPutOff) datesAtHand.set(plan, schedule);
    return plan;
  });
}

/**
 * A project after a run that has gone by the new data date, and put off what was not recorded: the plan before tells when that
 * was to be done. It is over where the rest is late, and by the rules of P6 where a planner has asked for the run.
 */
export function withWorkPutOff(schedule: Schedule, isAsked: boolean, settled: ChosenProjects): Schedule {
  const told = isAsked
    ? withOwn(schedule, settled, ({ earlierPlan, ...project }: ProjectFields) =>
        followsMsProject(project) || !earlierPlan ? {} : { earlierPlan: over(earlierPlan) },
      )
    : schedule;
  return withPlans(told, ({ earlierPlan }) => {
    if (!earlierPlan || earlierPlan.isOver || earlierPlan.isPutOff) return earlierPlan;
    return earlierPlan.isClosed ? over(earlierPlan) : { ...earlierPlan, isPutOff: true };
  });
}

/** What is set for a project in which all has gone as planned until the data date, which was set first. */
export function planOver({ earlierPlan }: ProjectFields): Settings<Schedule> {
  if (!earlierPlan || (earlierPlan.isOver && !earlierPlan.isClosed && !earlierPlan.uncounted)) return {};
  const { isClosed: _, uncounted: _counted, ...plan } = earlierPlan;
  return { earlierPlan: { ...plan, isOver: true } };
}

/** A project that remembers how far some work is, of which its planners say that it has not begun until it is done. */
export function withWorkUncounted(schedule: Schedule, underWay: readonly Activity[]): Schedule {
  return withPlans(schedule, ({ earlierPlan }, member) => {
    const own = underWay.filter((activity) => activityMember(schedule, activity) === member);
    if (!earlierPlan || own.length === 0) return earlierPlan;
    const known = own.map((one) => [idInPlan(one), { start: one.actualStart!, done: hoursDone(one) }]);
    return { ...earlierPlan, uncounted: { ...earlierPlan.uncounted, ...Object.fromEntries(known) } };
  });
}

/** The project with that work under way, but for what planners have moved to later dates since. */
const withUncountedWork = remembered((schedule: Schedule): Schedule => {
  if (!openProjects(schedule).some(({ earlierPlan }) => earlierPlan?.uncounted)) return schedule;
  return mapActivities(schedule, (activity) => {
    const { status, constraint, originalDurationHours } = activity;
    const known = ownProject(schedule, activity).earlierPlan?.uncounted?.[idInPlan(activity)];
    if (!known || status !== 'not-started' || isScheduledByHand(activity)) return activity;
    const { start, done } = known;
    if (constraint?.date != null && isAboutStart(constraint.type) && constraint.date > start) return activity;
    const left = Math.max(0, (originalDurationHours ?? 0) - done);
    return { ...activity, status: 'in-progress', actualStart: start, start, remainingDurationHours: left };
  });
});

/** What is known of a plan once the whole project has other dates. */
export function movedPlan(
  { dataDate, ahead, uncounted, ...plan }: EarlierPlan,
  moved: (time: Time) => Time,
): EarlierPlan {
  const ofEach = <Value>(record: Record<string, Value>, change: (value: Value) => Value) =>
    Object.fromEntries(Object.entries(record).map(([id, value]) => [id, change(value)]));
  return {
    ...plan,
    dataDate: dataDate && moved(dataDate),
    ...(ahead && { ahead: ofEach(ahead, moved) }),
    ...(uncounted && { uncounted: ofEach(uncounted, (one) => ({ ...one, start: moved(one.start) })) }),
  };
}

/** What is to be known of a project that loses its status date: all that is recorded from now on lies ahead. */
export function recordedSoFar(schedule: Schedule, member: string | null): EarlierPlan | undefined {
  return over({ ...planOf(memberProject(schedule, member), memberActivities(schedule, member)), isClosed: true });
}

/**
 * A project whose planner has said how much of an activity is left now. Where that changes the duration and not what is done,
 * it could not be told from another plan.
 */
export function withRestTold(schedule: Schedule, activity: Activity): Schedule {
  if (activity.status !== 'in-progress') return schedule;
  return withOwn(schedule, new Set([activityMember(schedule, activity)]), (project) => {
    const earlierPlan = planInForce(project);
    if (!earlierPlan) return {};
    const told = { ...hoursThen(earlierPlan, activity), isTold: true } as const;
    return { earlierPlan: { ...earlierPlan, underWay: { ...earlierPlan.underWay, [idInPlan(activity)]: told } } };
  });
}

/** The earlier plans of several projects as that of a single one, if their data dates have moved on alike. */
export function joinedEarlierPlan(projects: readonly ProjectMember[]): EarlierPlan | null {
  const plans = projects.flatMap(({ key, rest: { earlierPlan: plan, dataDate } }) =>
    plan ? [{ key, plan, moved: { ...plan, to: dataDate, complete: 0, underWay: {}, ahead: {}, uncounted: {} } }] : [],
  );
  if (plans.length < projects.length || plans.some(({ moved }) => !sameJson(moved, plans[0].moved))) return null;
  const ofAll = (field: 'underWay' | 'ahead' | 'uncounted') =>
    Object.assign({}, ...plans.map(({ key, plan }) => rekeyed<unknown>(plan[field] ?? {}, (id) => memberId(key, id))));
  const complete = sum(plans.map(({ plan }) => plan.complete));
  const others = (['ahead', 'uncounted'] as const).filter((field) => plans.some(({ plan }) => plan[field]));
  return {
    ...plans[0].plan,
    complete,
    underWay: ofAll('underWay'),
    ...Object.fromEntries(others.map((field) => [field, ofAll(field)])),
  };
}

function withPlans(
  schedule: Schedule,
  planOfProject: (project: ProjectFields, member: string | null) => EarlierPlan | undefined,
): Schedule {
  return withOwn(schedule, null, (project, key) => ({ earlierPlan: planOfProject(project, key) }));
}

/** Whether dates at hand may not be those by which work was to go. */
export function hasEarlierPlan(schedule: Schedule): boolean {
  return earlierPlansOf(schedule).length > 0;
}

function earlierPlansOf(schedule: Schedule): EarlierPlan[] {
  return openProjects(schedule).flatMap((project) => planInForce(project) ?? []);
}

/** The plan before the data date of its project moved on, by which an activity was to go. */
export function earlierPlanOf(schedule: Schedule, activity: Activity): EarlierPlan | undefined {
  return planInForce(ownProject(schedule, activity));
}

const planInForce = ({ earlierPlan }: ProjectFields) => (earlierPlan?.isOver ? undefined : earlierPlan);

/**
 * The project with the dates by which its work was to go until its data date. What was edited since they were shown goes by
 * those that a run gives it.
 */
export function planToGoBy(open: Schedule, isEdited: boolean, activityIds?: readonly string[]): Schedule {
  const schedule = withUncountedWork(withClosedPlans(open));
  // Whoever records first and sets the date then has said what is left on that date.
  const isToldFirst = isEdited || schedule !== open;
  if (hasEarlierPlan(schedule)) {
    return isToldFirst ? rescheduledBefore(schedule, activityIds) : scheduledByEarlierPlan(schedule);
  }
  return isToldFirst || hasUnscheduledWork(schedule, activityIds) ? rescheduled(schedule) : schedule;
}

/**
 * The project with the plan before also where what was late has been put off for good. By the rules of Microsoft Project, that
 * begins after the status date, so the dates that are shown tell nothing of the time before.
 */
function withClosedPlans(schedule: Schedule): Schedule {
  return withPlans(schedule, (project) => {
    const { earlierPlan, dataDate } = project;
    if (!earlierPlan?.isClosed || !followsMsProject(project) || !isBefore(earlierPlan, dataDate)) return earlierPlan;
    const { isOver, ...plan } = earlierPlan;
    return isOver ? plan : earlierPlan;
  });
}

/**
 * The project with the dates by which its work was to go before the data date moved on. What was said since then to be left of
 * work under way is left from the new data date on. Fails as a scheduling run does.
 */
const scheduledByEarlierPlan = remembered((schedule: Schedule): Schedule => {
  const datedBack = withOldDataDates(schedule);
  return hasDatesAtHand(schedule) && !hasUnscheduledWork(datedBack) ? datedBack : rescheduledBefore(schedule);
});

/**
 * The same, always by a run. Where only some activities are to be recorded, what is left of others that are under way is left
 * from the new data date on too.
 */
function rescheduledBefore(schedule: Schedule, activityIds?: readonly string[]): Schedule {
  const ids = activityIds && new Set(activityIds);
  const isOther = (activity: Activity) =>
    ids && activity.status === 'in-progress' && !ids.has(activity.id) && !goesByRun(schedule, activity);
  const activities = schedule.activities.map((activity) => {
    const plan = earlierPlanOf(schedule, activity);
    const wasAhead = plan?.ahead?.[idInPlan(activity)] === activity.actualFinish;
    if (wasAhead && !waitsForLaterActuals(ownProject(schedule, activity))) {
      return { ...activity, actualFinish: plan.dataDate };
    }
    const isLeftNow = plan && (isOther(activity) || isToldSince(schedule, activity));
    const date = isLeftNow ? ownDataDate(schedule, activity) : null;
    if (date === null) return activity;
    return { ...activity, suspendDate: date, resumeDate: Math.max(date, activity.resumeDate ?? date) };
  });
  return rescheduled({ ...withOldDataDates(schedule), activities });
}

/** An activity with the dates by which it was to go, whatever was said since then of the work before it. */
export function plannedActivity(schedule: Schedule, activity: Activity): Activity {
  // Until a run goes by the new data date, they are at hand.
  if (!earlierPlanOf(schedule, activity)?.isPutOff) return activity;
  try {
    const { activities } = scheduledByEarlierPlan(withRestOfThen(schedule));
    return findActivity(activities, activity.id) ?? activity;
  } catch {
    // A loop in the logic or a calendar without work; a run of the planner's own will say so.
    return activity;
  }
}

/** The project with as much left of work under way as there was when its data date moved on. */
const withRestOfThen = remembered((schedule: Schedule): Schedule => {
  return mapActivities(schedule, (activity) => {
    const plan = isToldSince(schedule, activity) && earlierPlanOf(schedule, activity);
    return plan ? { ...activity, remainingDurationHours: hoursThen(plan, activity).left } : activity;
  });
});

/** A project as a run would leave it, which keeps its levelling. */
export function rescheduled(project: Schedule): Schedule {
  const { schedule } = scheduleProject(project);
  const staysLeveled = project.scheduleOptions?.levelWhenScheduling || isLeveled(project);
  return staysLeveled ? stillLeveled(project, levelResources(schedule).schedule) : schedule;
}

function withOldDataDates(schedule: Schedule): Schedule {
  return withOwn(schedule, null, (project: ProjectFields) => {
    const earlierPlan = planInForce(project);
    if (!earlierPlan) return {};
    const { dataDate } = earlierPlan;
    // By the rules of P6, nothing says whether there is a status date.
    const noStatusDate = project.noStatusDate === undefined ? undefined : Boolean(earlierPlan.noStatusDate);
    // What has been done since then holds up the work after it. In projects from P6, no actual date ahead does that.
    return { dataDate, noStatusDate, ...(isFromP6(project) && { sourceFormat: undefined }) };
  });
}

/** Whether neither an edit nor a run has changed the dates that planners saw when the data date moved on. */
function hasDatesAtHand(schedule: Schedule): boolean {
  const { dataDate, noStatusDate = false, projects } = schedule;
  const plans = earlierPlansOf(schedule);
  const then = datesAtHand.get(plans[0]);
  const isOfThen = (plan: EarlierPlan) => !plan.isPutOff && datesAtHand.get(plan) === then;
  if (!then || !plans.every(isOfThen)) return false;
  const datedAnew = { ...then, dataDate, noStatusDate, ...(projects && { projects }) };
  return wantsNoRun(datedAnew, { ...schedule, noStatusDate });
}

/**
 * Whether what is left of work under way was said since its data date moved on. That of a task which got another duration was
 * not, nor what a run has made of an expected finish or a level of effort.
 */
export function isToldSince(schedule: Schedule, activity: Activity): boolean {
  const plan = earlierPlanOf(schedule, activity);
  return plan !== undefined && activity.status === 'in-progress' && isTold(plan, schedule, activity);
}

/** Whether runs say how much is left of an activity. */
function goesByRun({ scheduleOptions }: Schedule, activity: Activity): boolean {
  return isSummaryLike(activity) || Boolean(scheduleOptions?.useExpectedFinish && activity.expectedFinish != null);
}

function isTold(plan: EarlierPlan, schedule: Schedule, activity: Activity): boolean {
  if (goesByRun(schedule, activity)) return false;
  const then = hoursThen(plan, activity);
  const isAsLong = activity.originalDurationHours === then.done + then.left;
  return then.isTold || (hoursToDo(activity) !== then.left && (isAsLong || hoursDone(activity) !== then.done));
}

function hoursThen({ underWay }: EarlierPlan, activity: Activity): EarlierPlan['underWay'][string] {
  return underWay[idInPlan(activity)] ?? { done: 0, left: activity.originalDurationHours ?? 0 };
}

function hasProgressSince(plan: EarlierPlan, schedule: Schedule, activities: readonly Activity[]): boolean {
  const underWay = activities.filter(({ status }) => status === 'in-progress');
  const isNew = (activity: Activity) => !(idInPlan(activity) in plan.underWay) || isTold(plan, schedule, activity);
  const complete = activities.filter(({ status }) => status === 'complete').length;
  return complete !== plan.complete || underWay.length !== Object.keys(plan.underWay).length || underWay.some(isNew);
}

/** Each of several projects that are open as one is stored by itself, under its own ids. */
function idInPlan({ id, projectId = '' }: Activity): string {
  return localId(projectId, id);
}
