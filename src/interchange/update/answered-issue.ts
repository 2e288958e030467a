import { fieldsWith } from '../../basics/traits';
import { withSettings } from '../../basics/unchanged';
import type { Renames } from '../../core/merged-projects/repointed';
import { activityFields } from '../../core/schedule/activity-fields';
import type { Rename } from '../../core/schedule/counterparts';
import { byId } from '../../core/schedule/lookups';
import type { Schedule } from '../../core/schedule/schedule';

/**
 * The states in which P6 can know a project, the one first from which a file differs least: that is where it comes from. Prices
 * and costs tell first, as a contractor may well type the same names and durations himself.
 */
export function likestFirst(issues: readonly Partial<Schedule>[], file: Schedule, to: Renames): Partial<Schedule>[] {
  if (issues.length < 2) return [...issues];
  const [money, records] = [moneyOf(file, asItIs), recordsOf(file, asItIs)];
  const ranked = issues.map((issue) => ({
    issue,
    inMoney: differing(moneyOf(issue, to), money),
    inOthers: differing(recordsOf(issue, to), records) + differingFields(issue, file, to),
  }));
  return ranked.sort((a, b) => a.inMoney - b.inMoney || a.inOthers - b.inOthers).map(({ issue }) => issue);
}

function differing(some: ReadonlySet<string>, others: ReadonlySet<string>): number {
  let shared = 0;
  for (const text of some) if (others.has(text)) shared++;
  return some.size + others.size - 2 * shared;
}

const toldFields = [...fieldsWith(activityFields, 'kept'), 'name', 'code', 'originalDurationHours'] as const;

/** Of the activities of both. A contractor may also type work that was added here. */
function differingFields({ activities = [] }: Partial<Schedule>, file: Schedule, to: SameRecords): number {
  const inFile = byId(file.activities);
  let count = 0;
  for (const activity of activities) {
    const now = inFile.get(to.activities(activity.id) ?? '');
    if (!now) continue;
    for (const field of toldFields) {
      const [before, after] = [activity[field] ?? null, now[field] ?? null];
      if (before !== after && (typeof before !== 'object' || contentOf(before) !== contentOf(after))) count++;
    }
  }
  return count;
}

type SameRecords = Pick<Renames, 'activities' | 'resources' | 'roles' | 'curves' | 'costAccounts'>;

const same: Rename = (id) => id ?? undefined;
const asItIs: SameRecords = { activities: same, resources: same, roles: same, curves: same, costAccounts: same };

/** What resources cost, and their work, by what a file calls them; nothing of what has no price. */
function moneyOf({ resources = [], assignments = [] }: Partial<Schedule>, to: SameRecords): ReadonlySet<string> {
  const sums = new Set<string>();
  for (const { id, pricePerUnit } of resources) if (pricePerUnit) sums.add(`${to.resources(id)} ${pricePerUnit}`);
  for (const { activityId, resourceId, budgetCost } of assignments)
    if (budgetCost) sums.add(`${to.activities(activityId)} ${to.resources(resourceId)} ${budgetCost.toFixed(2)}`);
  return sums;
}

/** All other records, with what they say. */
function recordsOf(issue: Partial<Schedule>, to: SameRecords): ReadonlySet<string> {
  const { activities: _, relationships: _links, sourceXer, assignments = [], registers, ...others } = issue;
  const records = new Set<string>();
  for (const { activityId, resourceId, roleId, curveId, costAccountId } of assignments) {
    const work = `${to.activities(activityId)} ${to.resources(resourceId)}`;
    records.add(`${work} ${to.roles(roleId)} ${to.curves(curveId)} ${to.costAccounts(costAccountId)}`);
  }
  for (const [part, value] of Object.entries({ ...others, ...registers }))
    for (const record of Array.isArray(value) ? value : [value]) records.add(`${part} ${contentOf(record)}`);
  return records;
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
