import { each } from '../../basics/grouping';
import { eachInSteps, resultOf, type Steps } from '../../basics/steps';
import { earliest, latest } from '../../basics/time';
import { combineRecords } from '../merged-projects/combine-records';
import { memberBudgets } from '../merged-projects/member-budgets';
import { closedLinks } from '../merged-projects/members';
import { type Renames, repointed } from '../merged-projects/repointed';
import { combineByName } from '../merged-projects/shared-records';
import { ActivityIds } from '../schedule/activity-ids';
import { hasBaseline } from '../schedule/assigned-baseline';
import type { Rename } from '../schedule/counterparts';
import { calendarIdAmongAll, followsMsProject, isFromP6 } from '../schedule/lookups';
import { memberId } from '../schedule/member-ids';
import { activityMember } from '../schedule/own-project';
import type { CodeType, Schedule } from '../schedule/schedule';
import { identifiedLists, mergedListFields } from '../schedule/shared-lists';
import { joinedEarlierPlan, withPlanOfFile } from './earlier-plan';
import { joinedBaselinesInSteps } from './joined-baselines';
import { joinedFinancialPeriods, joinedPeriodsInSteps } from './joined-periods';
import { joinedResourcesInSteps } from './joined-resources';
import { withLevelsNamedBy } from './risk-matrix';

/** From where a project that is made of several has each field. */
const origins = {
  // They are those of the whole while its projects are open, or stand with the band of each.
  ...each('whole', 'projectId', 'projectCode', 'projectName', 'dataDate', 'currencyCode', 'defaultCalendarId'),
  ...each('whole', 'activities', 'wbs', 'relationships', 'assignments', 'registers', ...mergedListFields),
  ...each('whole', 'scheduleOptions', 'obsId', 'originalBudget'),
  // There can be only one.
  ...each('first', 'eps', 'strategicPriority', 'projectStatus', 'newTaskMode', 'defaultCostAccountId'),
  ...each('first', 'riskMatrix', 'projectDefaults', 'projectSettings', 'levelingOptions'),
  ...each('all', 'plannedStart', 'mustFinishBy', 'anticipatedStart', 'anticipatedFinish', 'scheduleFrom'),
  ...each('all', 'earlierPlan', 'noStatusDate', 'idleStatusDate', 'sourceFormat', 'externalRelationships'),
  ...each('all', 'expenseCategories', 'projectCodes', 'projectCodeTypes', 'resourceCodeTypes'),
  ...each('all', 'budgetChanges', 'funding', 'spendingPlan', 'periods', 'financialPeriods'),
  ...each('all', 'baselines', 'compareBaselines', 'baselineInfo'),
  // They tell of the files and the past of a single project.
  ...each('none', 'projects', 'reflectionOf', 'sourceXer', 'sentXer', 'sentBefore', 'updatedAt', 'p6Source'),
  ...each('none', 'calledInFile', 'namedByFiles', 'keptDataDate'),
} satisfies Record<keyof Schedule, 'whole' | 'first' | 'all' | 'none'>;

type FieldFrom<Origin> = {
  [Field in keyof Schedule]-?: (typeof origins)[Field] extends Origin ? Field : never;
}[keyof Schedule];
type Joined = { [Field in FieldFrom<'all'>]: Schedule[Field] | null };

/**
 * Makes several projects that are open as one a single project for good; their bands stay as its WBS. Of activities
 * that share an Activity ID, the later ones get the next free one. A resource that they share is one from then on.
 */
export function asOneProject(schedule: Schedule): Schedule {
  return resultOf(asOneProjectInSteps(schedule));
}

/** The same in short steps. */
export function* asOneProjectInSteps(together: Schedule): Steps<Schedule> {
  if (!together.projects) return together;
  const schedule = withLevelsNamedBy(together);
  const { projects = [], ...single } = schedule;
  const free = new ActivityIds(schedule.activities);
  const taken = new Set<string>();
  const agreed = new Set(projects.flatMap(({ key }) => (hasBaseline(schedule, key) ? key : [])));
  single.activities = [];
  yield* eachInSteps(schedule.activities, (activity) => {
    const { projectId, ...own } = activity;
    own.calendarId = calendarIdAmongAll(schedule, activity);
    // Beside what was agreed on others, dates that are only planned would count as agreed too.
    if (agreed.size > 0 && !agreed.has(activityMember(schedule, activity)!)) {
      Object.assign(own, { baselineStart: null, baselineFinish: null });
    }
    if (taken.has(own.code)) own.code = free.next(own.code);
    taken.add(own.code);
    single.activities.push(own);
  });
  const joined: Joined = {
    ...joinedSettings(schedule),
    // The money that each kept aside is that of its band.
    ...memberBudgets(projects),
    ...(yield* joinedBaselinesInSteps(schedule, single.activities)),
    periods: yield* joinedPeriodsInSteps(projects),
    earlierPlan: joinedEarlierPlan(projects),
  };
  const settings = { ...settingsOfFirst(schedule), ...withContent(joined) };
  const resources = yield* joinedResourcesInSteps({ ...schedule, ...settings });
  return withPlanOfFile({ ...single, ...settings, ...resources });
}

/** What the first project has set, where nothing else was set for all of them. */
function settingsOfFirst(schedule: Schedule): Partial<Schedule> {
  const [{ key, rest }] = schedule.projects!;
  const [translate] = combineRecords(schedule.projects!).translators;
  const inWhole: Rename = (id) => (id ? memberId(key, id) : undefined);
  const shared = identifiedLists.map((list): [string, Rename] => [
    list,
    (id) => (id ? translate(list, id) : undefined),
  ]);
  const renames = { ...Object.fromEntries(shared), activities: inWhole, wbs: inWhole } as Renames;
  const own = Object.entries(rest).filter(
    ([field]) => origins[field as keyof Schedule] === 'first' && !Object.hasOwn(schedule, field),
  );
  return repointed(Object.fromEntries(own), renames);
}

function joinedSettings(schedule: Schedule) {
  const projects = schedule.projects!.map(({ rest }) => rest);
  const codeTypes = (list: 'projectCodeTypes' | 'resourceCodeTypes') =>
    combineByName(projects.map((project) => project[list] ?? [])) as CodeType[];
  const times = (field: 'plannedStart' | 'mustFinishBy' | 'anticipatedStart' | 'anticipatedFinish') =>
    projects.map((project) => project[field] ?? null);
  const plannedStarts = times('plannedStart');
  return {
    // One that has none begins with its data date.
    plannedStart: plannedStarts.includes(null) ? null : earliest(plannedStarts),
    mustFinishBy: latest(times('mustFinishBy')),
    anticipatedStart: earliest(times('anticipatedStart')),
    anticipatedFinish: latest(times('anticipatedFinish')),
    scheduleFrom: projects.every(({ scheduleFrom }) => scheduleFrom === 'finish') ? ('finish' as const) : null,
    // Projects of Microsoft Project always say whether they have a status date.
    noStatusDate: schedule.noStatusDate ?? (followsMsProject(schedule) ? false : null),
    idleStatusDate: projects.every(({ idleStatusDate }) => idleStatusDate) || null,
    // The dates go on following the rules of P6, and planned dates are no baseline.
    sourceFormat: (projects.every(isFromP6) && projects[0].sourceFormat) || null,
    // It has no file with rows for them.
    externalRelationships: closedLinks(schedule).map(({ id: _row, ...link }) => link),
    expenseCategories: [...new Set(projects.flatMap(({ expenseCategories = [] }) => expenseCategories))],
    projectCodes: Object.assign({}, ...projects.map(({ projectCodes }) => projectCodes).reverse()),
    projectCodeTypes: codeTypes('projectCodeTypes'),
    resourceCodeTypes: codeTypes('resourceCodeTypes'),
    financialPeriods: joinedFinancialPeriods(projects),
  };
}

/** The fields that hold something. */
function withContent(fields: object): Partial<Schedule> {
  const isEmpty = (value: unknown) =>
    value === null || (typeof value === 'object' && Object.keys(value as object).length === 0);
  return Object.fromEntries(Object.entries(fields).filter(([, value]) => !isEmpty(value)));
}
