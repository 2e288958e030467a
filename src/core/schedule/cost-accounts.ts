import { tellingNames } from '../../basics/distinct-names';
import { remembered } from '../../basics/remembered';
import { compareNatural } from '../../basics/texts';
import { makeTree, treePaths } from '../../basics/tree';
import { byId } from './lookups';
import type { CostAccount, RegisterRow, Schedule } from './schedule';

/** The accounts as a tree, siblings by their codes. */
export const costAccountTree = remembered((accounts: readonly CostAccount[]) =>
  makeTree(accounts, (a, b) => compareNatural(a.code, b.code)),
);

const accountPaths = remembered((accounts: readonly CostAccount[]) =>
  treePaths(costAccountTree(accounts), ({ code }) => code),
);

/** The codes from the top account down to one, joined by dots. */
export function costAccountPath(
  { costAccounts = [] }: Pick<Schedule, 'costAccounts'>,
  id: string | null | undefined,
): string {
  return accountPaths(costAccounts).get(id ?? '') ?? '';
}

/** What expenses call the accounts: by their codes, or by their paths where several have one code. */
export const accountNames = remembered((accounts: readonly CostAccount[]) =>
  tellingNames(accounts.map(({ id, parentId, code }) => ({ id, parentId, name: code }))),
);

/**
 * The account that an expense is booked to: the one that it came with, as long as its text is the code or the path of that
 * one; else the one that the text names, without regard to case. Of several with one name, it is the last.
 */
export function accountOf(
  { costAccounts = noAccounts }: Pick<Schedule, 'costAccounts'>,
  { costAccountId = '', values }: RegisterRow,
): CostAccount | undefined {
  const key = keyOfText(values['Cost Account']);
  const own = byId(costAccounts).get(costAccountId);
  const isOwn = own && [own.code, accountPaths(costAccounts).get(own.id)].some((text) => keyOfText(text) === key);
  return isOwn ? own : accountsByKey(costAccounts).get(key);
}

/** Always the same list, so that what is remembered of it is found again for each expense. */
const noAccounts: CostAccount[] = [];

const keyOfText = (text = '') => text.trim().toLowerCase();

const accountsByKey = remembered((accounts: readonly CostAccount[]) => {
  const byText = (textOf: (account: CostAccount) => string | undefined) =>
    accounts.map((account) => [keyOfText(textOf(account)), account] as const);
  const found = new Map([
    ...byText(({ id }) => accountPaths(accounts).get(id)),
    ...byText(({ code }) => code),
    ...byText(({ id }) => accountNames(accounts).get(id)),
  ]);
  found.delete('');
  return found;
});

/** The expense with what an account is called now; the very same one when it is booked there by that name already. */
export function bookedTo(
  schedule: Pick<Schedule, 'costAccounts'>,
  expense: RegisterRow,
  accountId: string,
): RegisterRow {
  const name = accountNames(schedule.costAccounts ?? []).get(accountId) ?? '';
  const { values } = expense;
  const isNamed = keyOfText(values['Cost Account']) === keyOfText(name);
  if (isNamed && accountOf(schedule, expense)?.id === accountId) return expense;
  return { ...expense, values: { ...values, 'Cost Account': name }, costAccountId: accountId };
}
