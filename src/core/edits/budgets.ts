import { makeId } from '../../basics/ids';
import { type Time, wallClockNow } from '../../basics/time';
import { withFields } from '../../basics/unchanged';
import { belongsTo, spendingTotals, wbsBudgetSummary } from '../cost/budget';
import { sharedId } from '../schedule/lookups';
import type { BudgetChange, FundingEntry, FundingSource, Schedule, SpendingPlanEntry } from '../schedule/schedule';
import { changeWbsElement } from './wbs';

/** Sets the original budget of a WBS element, or with null that of the project; undefined is none. */
export function withOriginalBudget(schedule: Schedule, wbsId: string | null, budget: number | undefined): Schedule {
  const amount = budget && Math.max(0, budget);
  if (wbsId !== null) return changeWbsElement(schedule, wbsId, { originalBudget: amount });
  const { originalBudget: old, ...others } = schedule;
  if (amount === old) return schedule;
  return amount === undefined ? others : { ...others, originalBudget: amount };
}

/** A change that waits for its amount, logged at the data date. */
export function newBudgetChange(
  { dataDate }: Schedule,
  wbsId: string | null,
  now: Time = wallClockNow(),
): BudgetChange {
  const date = dataDate ?? now;
  return { id: makeId('bc'), wbsId, date, amount: 0, reason: '', responsible: '', status: 'pending' };
}

export function newFundingSource({ fundingSources = [] }: Schedule): FundingSource {
  return { id: makeId('fund'), parentId: null, name: `Source ${fundingSources.length + 1}` };
}

/** Funding from the first source for what is left of the current budget. */
export function newFunding(schedule: Schedule, wbsId: string | null): FundingEntry {
  const amount = Math.max(0, wbsBudgetSummary(schedule, wbsId).unfunded);
  return { id: makeId('pf'), wbsId, sourceId: schedule.fundingSources![0].id, amount };
}

/** Removes a source with all funding from it. Sources below it move to the one above. */
export function deleteFundingSource(schedule: Schedule, id: string): Schedule {
  const { fundingSources = [], funding, projects = [] } = schedule;
  const source = fundingSources.find((one) => one.id === id);
  if (!source) return schedule;
  // Projects that are open together keep their funding aside.
  if (
    projects.some(({ key, rest }) =>
      rest.funding?.some(({ sourceId }) => sharedId(fundingSources, key, sourceId) === id),
    )
  ) {
    throw new Error('One of the open projects is funded from this source. Open that project alone to delete it.');
  }
  const left = fundingSources
    .filter((one) => one !== source)
    .map((one) => (one.parentId === id ? { ...one, parentId: source.parentId } : one));
  const isUsed = funding?.some(({ sourceId }) => sourceId === id);
  return {
    ...schedule,
    fundingSources: left,
    ...(isUsed && { funding: funding!.filter(({ sourceId }) => sourceId !== id) }),
  };
}

/** Plans the spending or the benefit of one month. */
export function withPlannedMonth(
  schedule: Schedule,
  wbsId: string | null,
  month: string,
  change: { spending?: number; benefit?: number },
): Schedule {
  const { spendingPlan = [] } = schedule;
  const isOwn = (entry: SpendingPlanEntry) => belongsTo(entry, wbsId) && entry.month === month;
  const old = spendingTotals(spendingPlan.filter(isOwn));
  const planned = withFields(old, change);
  if (planned === old) return schedule;
  const { spending, benefit } = planned;
  const entry: SpendingPlanEntry = { wbsId, month, spending, ...(benefit !== 0 && { benefit }) };
  const place = spendingPlan.findIndex(isOwn);
  const others = spendingPlan.filter((other) => !isOwn(other));
  return { ...schedule, spendingPlan: others.toSpliced(place < 0 ? others.length : place, 0, entry) };
}
