/*
 * Turns the XML of a Microsoft Project plan into a schedule. Tasks and assignments are collected
 * by callbacks while the text is parsed, and calendars, resources and project fields are read from
 * the resulting tree. These parts are then joined, with calendars ahead of the resources that
 * refer to them, and assignments that lack a partner dropped. The last passes work on the joined
 * schedule and depend on their order: the status date is settled first, interruptions and splits
 * follow, and milestones are placed at the end.
 */
import { freeId } from '../../basics/ids';
import { resultOf, type Steps } from '../../basics/steps';
import type { Time } from '../../basics/time';
import type { WorkCalendar } from '../../core/calendar/calendar';
import type { Activity } from '../../core/schedule/activity';
import { byId } from '../../core/schedule/lookups';
import type { Assignment, Resource } from '../../core/schedule/resources';
import type { Schedule } from '../../core/schedule/schedule';
import { compact, decoded, nonEmpty, nonZero } from '../values';
import { child, children, childText, parseXmlInSteps, type XmlElement } from '../xml';
import type { Customized, CustomValues } from './custom-fields';
import { costIn, flagIn, hoursIn, mspAccruals, mspDateIn, numberIn } from './forms';
import { interrupt, withPlacedMilestones } from './place-tasks';
import { readMspCalendars } from './read-calendars';
import { TaskReader } from './read-tasks';
import { type InterruptedWork, interruptedWorkOf, splitTasks } from './splits';
import { isWorkLeftBehind } from './status-date';

/** The schedule in a Microsoft Project XML text. Throws a sentence for the planner when it holds none, or half of one. */
export function readMspXml(text: string): Schedule {
  // Counts of custom fields made on this path go into a default map that is dropped, so a caller
  // who wants them has to run the stepwise form with a map of its own.
  return resultOf(readMspXmlInSteps(text));
}

/** The same in short steps, also from the bytes of a file. Counts what it finds in custom fields. */
export function* readMspXmlInSteps(xml: string | Uint8Array, custom: CustomValues = new Map()): Steps<Schedule> {
  const tasks = new TaskReader();
  const assignments: Assignment[] = [];
  const interrupted: InterruptedWork[] = [];
  // Adds to what the caller's map already holds: two tasks with 2 and 1 filled fields leave 3
  // under 'Task'. Fields with an empty value do not count, and an owner without filled fields gets
  // no entry.
  const countCustom = (owner: Customized, element: XmlElement) => {
    const values = children(element, 'ExtendedAttribute').filter((field) => childText(field, 'Value') !== '');
    if (values.length > 0) custom.set(owner, (custom.get(owner) ?? 0) + values.length);
  };
  const readers = new Map<string, (item: XmlElement) => void>([
    [
      'Task',
      (task) => {
        tasks.add(task);
        countCustom('Task', task);
      },
    ],
    [
      'Assignment',
      (assignment) => {
        assignments.push(readAssignment(assignment));
        countCustom('Assignment', assignment);
        // Taken before it is known whether the task and resource exist, so this list can hold work
        // of an assignment that knownAssignments drops.
        const work = interruptedWorkOf(assignment);
        if (work) interrupted.push(work);
      },
    ],
  ]);
  // The callbacks fill the task reader and both lists during this parse, so nothing may be taken
  // from them before it returns.
  const project = child(yield* parseXmlInSteps(xml, readers), 'Project');
  if (!project || !child(project, 'Tasks')) throw new Error('Not a Microsoft Project XML file (no <Project><Tasks>).');

  const calendars = readMspCalendars(project);
  const { activities, wbs, relationships, baselines, interruptions } = tasks.finish();
  const resources = readResources(project, calendars);
  const name = childText(project, 'Name');
  // Only a literal 0 means planning from the finish; a missing element counts as planning from the
  // start.
  const isFromFinish = childText(project, 'ScheduleFromStart') === '0';
  // A project named "Plan.xml" without a title gets the code "Plan" but keeps "Plan.xml" as its
  // name.
  const called = {
    code: name.replace(/\.xml$/i, '') || 'MSP',
    name: childText(project, 'Title') || name || 'Microsoft Project',
  };
  const schedule = compact<Schedule>({
    projectId: childText(project, 'GUID') || name || 'msp',
    projectCode: called.code,
    projectName: called.name,
    calledInFile: called,
    currencyCode: childText(project, 'CurrencyCode') || undefined,
    dataDate: readDataDate(project, activities),
    noStatusDate: mspDateIn(project, 'StatusDate') === null,
    activities,
    wbs,
    relationships,
    calendars,
    defaultCalendarId: childText(project, 'CalendarUID') || (calendars[0]?.id ?? null),
    resources,
    assignments: knownAssignments(assignments, activities, resources),
    sourceXer: null,
    sourceFormat: 'mspdi',
    scheduleFrom: isFromFinish ? 'finish' : undefined,
    mustFinishBy: isFromFinish ? mspDateIn(project, 'FinishDate') : undefined,
    plannedStart: mspDateIn(project, 'StartDate') ?? undefined,
    newTaskMode: flagIn(project, 'NewTasksAreManual') ? 'manual' : undefined,
    baselines: nonEmpty(baselines),
  });
  // Has to come before interrupt, which skips interruptions that resume at the status date. Once
  // noStatusDate is set, it compares with no date and can keep those too. The data date itself
  // stays as it was read.
  const isIdle = !schedule.noStatusDate && isWorkLeftBehind(schedule);
  if (isIdle) Object.assign(schedule, { noStatusDate: true, idleStatusDate: true });
  interrupt(schedule, interruptions);
  splitTasks(schedule, interrupted);
  // Resources have no callback in the parse, so they are counted from the tree, including those
  // that readResources leaves out.
  for (const resource of children(child(project, 'Resources'), 'Resource')) countCustom('Resource', resource);
  // Comes last because it replaces some milestones with copies, while interrupt writes to the very
  // activity objects that the task reader handed out.
  return withPlacedMilestones(schedule);
}

/** The current date is only the day on which the file was saved: a plan that nobody has begun stands at its start. */
function readDataDate(project: XmlElement, activities: readonly Activity[]): Time | null {
  // Without a status date, a plan starting on 1 March and saved on 20 March gets 1 March while no
  // task has begun, and 20 March as soon as one has. An empty task list counts as not begun.
  const hasProgress = activities.some(({ status }) => status !== 'not-started');
  const start = hasProgress ? null : mspDateIn(project, 'StartDate');
  return mspDateIn(project, 'StatusDate') ?? start ?? mspDateIn(project, 'CurrentDate');
}

function readResources(project: XmlElement, calendars: readonly WorkCalendar[]): Resource[] {
  const ids = new Set<string>();
  // Assignments to a resource left out here find no partner in knownAssignments and go as well.
  return children(child(project, 'Resources'), 'Resource')
    .filter((resource) => childText(resource, 'UID') !== '0' && childText(resource, 'Name') !== '')
    .map((resource) => {
      const name = childText(resource, 'Name');
      // Any type other than 0, even a missing one, becomes labor counted in hours.
      const isMaterial = childText(resource, 'Type') === '0';
      return compact<Resource>({
        id: freeId(childText(resource, 'UID'), ids),
        code: childText(resource, 'Initials') || name,
        name,
        type: isMaterial ? 'material' : 'labor',
        unit: isMaterial ? childText(resource, 'MaterialLabel') || 'unit' : 'h',
        pricePerUnit: numberIn(resource, 'StandardRate') ?? 0,
        group: childText(resource, 'Group') || undefined,
        email: childText(resource, 'EmailAddress') || undefined,
        overtimeRate: nonZero(numberIn(resource, 'OvertimeRate')),
        costPerUse: nonZero(costIn(resource, 'CostPerUse')),
        accrueAt: decoded(mspAccruals, childText(resource, 'AccrueAt')),
        maxUnitsPerHour: isMaterial ? undefined : (numberIn(resource, 'MaxUnits') ?? undefined),
        calendarId: byId(calendars).get(childText(resource, 'CalendarUID'))?.id,
      });
    });
}

function readAssignment(element: XmlElement): Assignment {
  const activityId = childText(element, 'TaskUID');
  const resourceId = childText(element, 'ResourceUID');
  const units = numberIn(element, 'Units');
  const assignment: Assignment = {
    id: childText(element, 'UID') || `${activityId}-${resourceId}`,
    activityId,
    resourceId,
    budgetQty: hoursIn(element, 'Work') ?? units ?? 0,
    actualQty: hoursIn(element, 'ActualWork') ?? 0,
    remainingQty: hoursIn(element, 'RemainingWork') ?? 0,
    budgetCost: costIn(element, 'Cost'),
    actualCost: costIn(element, 'ActualCost'),
    remainingCost: costIn(element, 'RemainingCost'),
  };
  // Zero units are kept; only a missing value leaves the field off.
  if (units !== null) assignment.units = units;
  return assignment;
}

/** Those that join an activity and a resource, each with an id of its own. */
function knownAssignments(
  assignments: readonly Assignment[],
  activities: readonly Activity[],
  resources: readonly Resource[],
): Assignment[] {
  // Ids are given out after the filter, so a dropped assignment takes none. The kept objects are
  // changed in place.
  const ids = new Set<string>();
  const known = assignments.filter(
    (one) => byId(activities).has(one.activityId) && byId(resources).has(one.resourceId),
  );
  for (const assignment of known) {
    assignment.id = freeId(assignment.id, ids);
    // A material has no share of the time: its quantity is told as work.
    if (byId(resources).get(assignment.resourceId)?.type === 'material') delete assignment.units;
  }
  return known;
}
