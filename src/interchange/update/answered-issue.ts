import { fieldsWith } from '../../basics/traits';
import { withSettings } from '../../basics/unchanged';
import type { Renames } from '../../core/merged-projects/repointed';
import { activityFields } from '../../core/schedule/activity-fields';
import type { Rename } from '../../core/schedule/counterparts';
import type { Schedule } from '../../core/schedule/schedule';

/**
 * The states in which P6 can know a project, the one first from which a file differs least: that is where it comes from. Prices
 * and costs tell first, as a contractor may well type the same names and durations himself.
 */
export function likestFirst(issues: readonly Partial<Schedule>[], file: Schedule, to: Renames): Partial<Schedule>[] {
  if (issues.length < 2) return [...issues];
  // A contractor may also type work that was added here.
  const shared = new Set(file.activities.map(({ id }) => id));
  for (const { activities = [] } of issues) {
    const ids = new Set(activities.map(({ id }) => to.activities(id)));
    for (const id of shared) if (!ids.has(id)) shared.delete(id);
  }
  const [moneyInFile, factsInFile] = [moneyOf(file, asItIs), factsOf(file, asItIs, shared)];
  const ranked = issues.map((issue) => ({
    issue,
    money: differing(moneyOf(issue, to), moneyInFile),
    others: differing(factsOf(issue, to, shared), factsInFile),
  }));
  return ranked.sort((a, b) => a.money - b.money || a.others - b.others).map(({ issue }) => issue);
}

type Facts = ReadonlySet<string>;

function differing(some: Facts, others: Facts): number {
  let shared = 0;
  for (const fact of some) if (others.has(fact)) shared++;
  return some.size + others.size - 2 * shared;
}

type SameRecords = Pick<Renames, 'activities' | 'resources' | 'roles' | 'curves' | 'costAccounts'>;

const same: Rename = (id) => id ?? undefined;
const asItIs: SameRecords = { activities: same, resources: same, roles: same, curves: same, costAccounts: same };

/** What resources cost, and their work, by what a file calls them; nothing of what has no price. */
function moneyOf({ resources = [], assignments = [] }: Partial<Schedule>, to: SameRecords): Facts {
  const facts = new Set<string>();
  for (const { id, pricePerUnit } of resources) if (pricePerUnit) facts.add(`${to.resources(id)} ${pricePerUnit}`);
  for (const { activityId, resourceId, budgetCost } of assignments)
    if (budgetCost) facts.add(`${to.activities(activityId)} ${to.resources(resourceId)} ${budgetCost.toFixed(2)}`);
  return facts;
}

const toldFields = [...fieldsWith(activityFields, 'kept'), 'name', 'code', 'originalDurationHours'] as const;

/** All else that somebody may have entered here. */
function factsOf(issue: Partial<Schedule>, to: SameRecords, shared: ReadonlySet<string>): Facts {
  const { activities = [], assignments = [], registers, ...others } = issue;
  const facts = new Set<string>();
  for (const activity of activities) {
    const id = to.activities(activity.id) ?? '';
    if (!shared.has(id)) continue;
    for (const field of toldFields)
      if (activity[field] != null) facts.add(`${id} ${field} ${contentOf(activity[field])}`);
  }
  for (const { activityId, resourceId, roleId, curveId, costAccountId } of assignments) {
    const work = [to.activities(activityId), to.resources(resourceId), to.roles(roleId), to.curves(curveId)];
    facts.add([...work, to.costAccounts(costAccountId)].join());
  }
  for (const [part, value] of Object.entries({ ...others, ...registers })) {
    if (part === 'sourceXer' || part === 'relationships') continue;
    for (const record of Array.isArray(value) ? value : [value]) facts.add(`${part} ${contentOf(record)}`);
  }
  return facts;
}

const contentOf = (record: unknown) =>
  JSON.stringify(record, (name, value) => (name === 'id' || name === 'parentId' ? undefined : value));

/** An older issue as it is compared with a file: one that has no price at all says nothing of money, and deletes none. */
export function withMoneyAsIn<Issue extends Partial<Schedule>>(issue: Issue, file: Schedule): Issue {
  if (moneyOf(file, asItIs).size > 0) return issue;
  const noCosts = { budgetCost: 0, actualCost: 0, remainingCost: 0 };
  return withSettings<Partial<Schedule>>(issue, {
    resources: issue.resources?.map((one) =>
      withSettings(one, { pricePerUnit: 0, prices: undefined, rates: undefined }),
    ),
    assignments: issue.assignments?.map((one) => ({ ...one, ...noCosts })),
  }) as Issue;
}
