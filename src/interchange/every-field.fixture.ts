/*
 * Builds a schedule with a telling record for each field in its three tables, and compares it with
 * what a file gave back. The keys of the tables serve as names of activities and resources, by
 * which records are found again whatever ids they have then. `lostFields` tells what really went
 * missing, `fieldsWithout` what the field tables say must go missing, and a test sets one against
 * the other. The mapped type demands an entry for each field, so a new field of a record does not
 * compile until it has one here or is named among those left out.
 */
import { sameContent } from '../basics/unchanged';
import { standardCalendar } from '../core/calendar/calendar';
import { type Activity, makeActivity } from '../core/schedule/activity';
import { activityFields } from '../core/schedule/activity-fields';
import { at, exampleAssignment, exampleProject, exampleResource } from '../core/schedule/example-project.fixture';
import { findActivity } from '../core/schedule/lookups';
import { assignmentFields, resourceFields } from '../core/schedule/resource-fields';
import type { Assignment, Resource } from '../core/schedule/resources';
import type { Schedule } from '../core/schedule/schedule';

/*
 * A project in which each field of an activity, a resource and an assignment is set once: on a record that is named for the
 * field, and with no more beside it than it needs to make sense.
 */

type Entered<Item> = { [Field in keyof Item]-?: Pick<Required<Item>, Field> & Partial<Item> };
/** Those that nobody enters, and the place of a row, of which files tell no more than the order. */
type Derived = 'id' | 'mspUid' | 'mspName' | 'baselineBudget' | 'projectId' | 'unspanned' | 'seq';

/**
 * Monday morning to Friday evening, five days that go with the 40 hours which activities get in
 * `projectOfEveryField`. Whoever changes one of them has to change the other.
 */
const start = at('2026-03-09 08:00');
const finish = at('2026-03-13 17:00');
/**
 * Work that began a week before the planned start. `as const` keeps the status a literal, without
 * which it would be a mere string and not fit the type of an activity.
 */
const underWay = { status: 'in-progress', actualStart: at('2026-03-02 08:00') } as const;

/**
 * Each key is both the field under test and the name of its activity, and the value is laid over a
 * plan of 40 hours. Fields beside the tested one keep the record consistent: 20 percent done
 * leaves 32 hours, 40 percent leaves 24, and a milestone has no duration and finishes when it
 * starts. The gap of 8 hours in `splits` moves the finish from Friday to Monday.
 */
const activities: Entered<Omit<Activity, Derived>> = {
  code: { code: 'A-100' },
  name: { name: 'name' },
  wbsId: { wbsId: '5' },
  type: { type: 'milestone', originalDurationHours: 0, remainingDurationHours: 0, finish: start },
  status: { ...underWay, percentComplete: 20, remainingDurationHours: 32 },
  percentComplete: { ...underWay, percentComplete: 40, remainingDurationHours: 24 },
  pctType: { pctType: 'units' },
  durationType: { durationType: 'fixed-units' },
  levelingPriority: { levelingPriority: 2 },
  start: { start },
  finish: { finish },
  lateStart: { lateStart: start },
  lateFinish: { lateFinish: at('2026-03-16 17:00') },
  baselineStart: { baselineStart: at('2026-03-02 08:00') },
  baselineFinish: { baselineFinish: at('2026-03-06 17:00') },
  actualStart: { ...underWay },
  actualFinish: {
    status: 'complete',
    percentComplete: 100,
    actualStart: at('2026-03-02 08:00'),
    actualFinish: at('2026-03-04 17:00'),
    remainingDurationHours: 0,
  },
  expectedFinish: { expectedFinish: at('2026-03-18 17:00') },
  suspendDate: { ...underWay, suspendDate: at('2026-03-04 17:00'), resumeDate: at('2026-03-10 08:00') },
  resumeDate: { ...underWay, suspendDate: at('2026-03-04 17:00'), resumeDate: at('2026-03-10 08:00') },
  originalDurationHours: { originalDurationHours: 24, remainingDurationHours: 24 },
  remainingDurationHours: { ...underWay, remainingDurationHours: 16 },
  totalFloatHours: { totalFloatHours: 12 },
  freeFloatHours: { freeFloatHours: 4, totalFloatHours: 12 },
  critical: { critical: true, totalFloatHours: 0 },
  longestPath: { longestPath: true },
  floatPath: { floatPath: 2 },
  floatPathOrder: { floatPathOrder: 3 },
  leveledDelayHours: { leveledDelayHours: 16 },
  calendarId: { calendarId: '2' },
  constraint: { constraint: { type: 'start-on-or-after', date: start } },
  secondaryConstraint: { secondaryConstraint: { type: 'finish-on-or-before', date: finish } },
  codes: { codes: { Zone: 'North' } },
  userFields: { userFields: { Crew: 'B' } },
  steps: { steps: [{ id: '1', name: 'Formwork', weight: 1, pct: 0 }] },
  notebook: { notebook: { Access: 'By the east gate' } },
  notes: { notes: 'Call the pump' },
  physicalPercent: { ...underWay, pctType: 'duration', physicalPercent: 30 },
  taskMode: { taskMode: 'manual' },
  inactive: { inactive: true },
  deadline: { deadline: at('2026-03-20 17:00') },
  priority: { priority: 700 },
  estimated: { estimated: true },
  markedMilestone: { markedMilestone: true },
  elapsed: { elapsed: true },
  effortDriven: { effortDriven: true },
  hideBar: { hideBar: true },
  onTimeline: { onTimeline: true },
  splits: { splits: [{ at: 16, gap: 8 }], finish: at('2026-03-16 17:00') },
};

/**
 * These are laid over a price of 10, with the key as code and name. Values that belong together
 * are repeated so that they agree: the first of `prices` is the `pricePerUnit`, and the first of
 * `rates` has the price and limit of the resource itself.
 */
const resources: Entered<Omit<Resource, 'id'>> = {
  code: { code: 'CRANE' },
  name: { name: 'name' },
  type: { type: 'material', unit: 'unit' },
  unit: { type: 'material', unit: 'm3' },
  pricePerUnit: { pricePerUnit: 55 },
  prices: { pricePerUnit: 55, prices: [55, 60, 0, 0, 0] },
  // Whoever has no limit here has one in P6, and is not levelled there.
  rates: {
    pricePerUnit: 50,
    maxUnitsPerHour: 2,
    rates: [
      { from: at('2026-01-01'), pricePerUnit: 50, maxUnitsPerHour: 2 },
      { from: at('2027-01-01'), pricePerUnit: 52, maxUnitsPerHour: 3 },
    ],
  },
  maxUnitsPerHour: { maxUnitsPerHour: 3 },
  notLeveled: { maxUnitsPerHour: 3, notLeveled: true },
  shiftId: { shiftId: '4' },
  calendarId: { calendarId: '2' },
  codes: { codes: { Depot: 'East' } },
  roleIds: { roleIds: ['9'] },
  group: { group: 'Cranes' },
  email: { email: 'crane@example.com' },
  overtimeRate: { overtimeRate: 80 },
  costPerUse: { costPerUse: 500 },
  accrueAt: { accrueAt: 'start' },
};

/**
 * 40 units at 10 each, the price of resource 3000 to which all assignments belong, make the cost
 * of 400. With 10 units done, 100 is spent and 300 remains, as `actualQty` and `actualCost` have
 * it below.
 */
const work = { budgetQty: 40, remainingQty: 40, budgetCost: 400, remainingCost: 400 };

/**
 * The fields left out of the type have no entry, and so are not compared. The ids and links among
 * them are set in `projectOfEveryField`. Quantities and costs come together as `work`, so several
 * keys share one value, but each still gets an assignment of its own.
 */
const assignments: Entered<
  Omit<
    Assignment,
    | 'id'
    | 'activityId'
    | 'resourceId'
    | 'remainingPerHour'
    | 'pacedDurationHours'
    | 'units'
    | 'doneBefore'
    | 'workMarks'
  >
> = {
  budgetQty: work,
  remainingQty: work,
  budgetCost: work,
  remainingCost: work,
  actualQty: { ...work, actualQty: 10, remainingQty: 30, actualCost: 100, remainingCost: 300 },
  actualCost: { ...work, actualQty: 10, remainingQty: 30, actualCost: 100, remainingCost: 300 },
  roleId: { ...work, roleId: '9' },
  curveId: { ...work, curveId: '6' },
  costAccountId: { ...work, costAccountId: '8' },
  rateType: { ...work, rateType: 2 },
  rateSource: { ...work, rateSource: 'override', priceOverride: 12 },
  priceOverride: { ...work, rateSource: 'override', priceOverride: 12 },
  buckets: { ...work, buckets: [{ start, finish, qty: 40 }] },
  bucketsFrom: { ...work, buckets: [{ start, finish, qty: 40 }], bucketsFrom: start },
  drivesDates: { ...work, drivesDates: false },
  takenOff: { takenOff: true },
  openBudget: { openBudget: { qty: 1, cost: 2 } },
};

/** The ids are numbers, as files have them: a record keeps its own if it can. */
const numbered = <Item extends object>(records: Record<string, Partial<Item>>, first: number) =>
  Object.entries(records).map(([name, fields], place) => ({ name, id: String(first + place), fields }));

/**
 * Assignments have no name, so each gets an activity of its own that carries the name of the
 * field. The ranges of ids keep the records apart: activities of their own fields from 1000, those
 * for assignments from 2000, resources from 3000 and assignments from 4000. The first assignment,
 * for `budgetQty`, is thus 4000 on activity 2000. The elements, calendars, roles and the like have
 * the ids and names to which the tables above refer, such as WBS element 5 or curve 6.
 */
export function projectOfEveryField(): Schedule {
  const tasks = numbered<Activity>(activities, 1000);
  const booked = numbered<Assignment>(assignments, 2000);
  return exampleProject({}, [], {
    projectId: '1',
    activities: [...tasks, ...booked].map(({ id, name, fields }) => {
      // What every activity starts from. The fields of the table are spread last, so that they win
      // over this plan as well as over the code and the name.
      const plan = { originalDurationHours: 40, remainingDurationHours: 40, start, finish };
      // What is set for an assignment says nothing of its activity.
      const own: Partial<Activity> = Object.hasOwn(activities, name) && Number(id) < 2000 ? fields : {};
      return makeActivity({ id, code: `F${id}`, name, pctType: 'duration', ...plan, ...own });
    }),
    wbs: [{ id: '5', parentId: null, code: 'CIV', name: 'Civil', seq: 0 }],
    calendars: [
      standardCalendar('1'),
      { ...standardCalendar('2', 'Site'), week: standardCalendar().week.with(6, [[8, 12]]) },
    ],
    defaultCalendarId: '1',
    codeTypes: [{ name: 'Zone', values: [{ value: 'North' }] }],
    udfDefs: [{ name: 'Crew', type: 'text' }],
    resources: numbered<Resource>(resources, 3000).map(({ id, name, fields }) =>
      exampleResource(id, { code: name, name, pricePerUnit: 10, ...fields }),
    ),
    resourceCodeTypes: [{ name: 'Depot', values: [{ value: 'East' }] }],
    roles: [{ id: '9', code: 'OP', name: 'Operator', pricePerUnit: 0 }],
    shifts: [{ id: '4', name: 'Night', periods: [{ start: 0, maxUnits: 1 }] }],
    curves: [{ id: '6', name: 'Early', values: Array.from({ length: 21 }, (_, step) => (step === 0 ? 0 : 5)) }],
    costAccounts: [{ id: '8', parentId: null, code: 'C1', name: 'Concrete' }],
    assignments: booked.map(({ id, fields }) => ({
      ...exampleAssignment('', '3000', fields),
      id: String(Number(id) + 2000),
      activityId: id,
    })),
  });
}

/**
 * Names of fields in the order of the tables above. Both functions below keep that order, so their
 * results can be compared as lists.
 */
type LostFields = Record<'activities' | 'resources' | 'assignments', string[]>;

/** The fields that did not come back from a file as they were, of each kind of record. */
export function lostFields(back: Schedule): LostFields {
  const project = projectOfEveryField();
  // Finds the name of an assignment's field by way of its activity, in the same schedule as the
  // assignment, since ids may differ between the two.
  const activityOf = ({ activityId }: Assignment, { activities }: Schedule) =>
    findActivity(activities, activityId)?.name;
  // Goes through the keys of a table and keeps those whose value differs between the two
  // schedules. If the activity `deadline` comes back without its deadline, a date stands against
  // undefined and the field counts as lost.
  const lost = <Item extends object>(
    values: object,
    list: 'activities' | 'resources' | 'assignments',
    called: (record: Item, schedule: Schedule) => string | undefined,
  ) =>
    Object.keys(values).filter((field) => {
      const [sent, returned] = [project, back].map((schedule) => {
        // A record that did not come back at all is undefined here, and its field is then counted
        // as lost rather than causing an error.
        const record = (schedule[list] as unknown as Item[]).find((one) => called(one, schedule) === field);
        const value = record?.[field as keyof Item];
        // Elements of the WBS have other ids there.
        return field === 'wbsId' ? schedule.wbs.find(({ id }) => id === value)?.name : value;
      });
      // Compared by content, because dates, lists and records read from a file are new objects.
      return !sameContent(sent, returned);
    });
  return {
    activities: lost<Activity>(activities, 'activities', ({ name }) => name),
    resources: lost<Resource>(resources, 'resources', ({ name }) => name),
    assignments: lost<Assignment>(assignments, 'assignments', activityOf),
  };
}

/** The fields for which a kind of file has no place, by the tables that updates and exports go by. */
export function fieldsWithout(lacking: 'notInXer' | 'notInMspXml'): LostFields {
  // A field that is missing from the field table would throw here, which the type of `table` does
  // not show.
  const among = (values: object, table: Record<string, readonly string[]>) =>
    Object.keys(values).filter((field) => table[field].includes(lacking));
  return {
    activities: among(activities, activityFields),
    resources: among(resources, resourceFields),
    assignments: among(assignments, assignmentFields),
  };
}
