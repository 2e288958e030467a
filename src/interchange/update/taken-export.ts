import { rememberedTogether } from '../../basics/remembered';
import { withSettings } from '../../basics/unchanged';
import type { Renames } from '../../core/merged-projects/repointed';
import type { Rename } from '../../core/schedule/counterparts';
import type { Schedule } from '../../core/schedule/schedule';

/**
 * The issues that a file can come from, out of all, the newest first. Where an export was taken in, the file says what has
 * become of all that this had, and what stood in older ones tells nothing.
 */
export function sinceTakenExport(issues: Schedule[], file: Schedule, to: Renames): Schedule[] {
  const taken = issues.findIndex((issue, place) => hasTaken(issue, issues.slice(place + 1), place === 0, file, to));
  return taken < 0 ? issues : issues.slice(0, taken + 1);
}

/**
 * Whether a file has what only an export says, and no older issue. Expenses, prices and costs tell first, as a contractor may
 * well type the same names and durations himself.
 */
function hasTaken(sent: Schedule, older: Schedule[], isNewest: boolean, file: Schedule, to: Renames): boolean {
  if (older.length === 0) return false;
  const known = older.map((issue) => expensesOf(issue, to));
  const added = [...expensesOf(sent, to)].filter((expense) => !known.some((one) => one.has(expense)));
  const inFile = expensesOf(file, itself);
  const isThere = (expense: string) => inFile.has(expense);
  // One that is not kept may have had only some of what an earlier export has.
  if (added.some(isThere)) return isNewest || added.every(isThere);
  for (const figuresOf of [moneyOf, plansOf]) {
    const [after, ...before] = [sent, ...older].map((issue) => figuresOf(issue, to));
    const now = figuresOf(file, itself);
    let [taken, left] = [0, 0];
    for (const [key, figure] of after) {
      if (before.some((figures) => figures.get(key) === figure)) continue;
      // He may also type work that was added here, but not what it costs here.
      if (figuresOf === plansOf && !before.every((figures) => figures.has(key))) continue;
      if (now.get(key) === figure) taken++;
      else if (before.some((figures) => figures.get(key) === now.get(key))) left++;
    }
    if (taken !== left) return taken > left;
  }
  return false;
}

type Figures = ReadonlyMap<string, string>;
type SameRecords = Pick<Renames, 'activities' | 'resources'>;

const same: Rename = (id) => id ?? undefined;
const itself: SameRecords = { activities: same, resources: same };

/** The expenses of activities by their names. */
const expensesOf = rememberedTogether(
  ({ registers }: Schedule, to: SameRecords): ReadonlySet<string> =>
    new Set(
      registers?.expenses?.map(({ activityId, values }) => `${to.activities(activityId)} ${values['Expense Item']}`),
    ),
);

/** What resources cost, and their work, by what a file calls them; nothing of what has no price. */
const moneyOf = rememberedTogether(({ resources, assignments }: Schedule, to: SameRecords): Figures => {
  const figures = [
    ...resources.map(({ id, pricePerUnit }): [string, string] => [`${to.resources(id)}`, `${pricePerUnit}`]),
    ...assignments.map((one): [string, string] => [
      `${to.activities(one.activityId)} ${to.resources(one.resourceId)}`,
      `${Number(one.budgetCost.toFixed(2))}`,
    ]),
  ];
  return new Map(figures.filter(([, figure]) => figure !== '0'));
});

/** An older issue as it is compared with a file: one that has no price at all says nothing of money, and deletes none. */
export function withMoneyAsIn<Issue extends Partial<Schedule>>(issue: Issue, file: Schedule): Issue {
  if (moneyOf(file, itself).size > 0) return issue;
  const noCosts = { budgetCost: 0, actualCost: 0, remainingCost: 0 };
  return withSettings<Partial<Schedule>>(issue, {
    resources: issue.resources?.map((one) =>
      withSettings(one, { pricePerUnit: 0, prices: undefined, rates: undefined }),
    ),
    assignments: issue.assignments?.map((one) => ({ ...one, ...noCosts })),
  }) as Issue;
}

const plansOf = rememberedTogether(
  ({ activities }: Schedule, to: SameRecords): Figures =>
    new Map(
      activities.map(({ id, name, code, originalDurationHours }) => [
        `${to.activities(id)}`,
        `${code}\t${originalDurationHours}\t${name}`,
      ]),
    ),
);
