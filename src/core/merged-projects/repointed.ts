import { rekeyed } from '../../basics/grouping';
import { withSettings } from '../../basics/unchanged';
import { accountOf, costAccountPath } from '../schedule/cost-accounts';
import type { Rename } from '../schedule/counterparts';
import { obsPath } from '../schedule/obs';
import type { CostAccount, ObsNode, RegisterRow, Schedule } from '../schedule/schedule';
import { withRowIds } from './merge';

/** Gives the ids that the records of one state of a project have in another, for each list by its name in a schedule. */
export type Renames = Record<
  | 'activities'
  | 'wbs'
  | 'calendars'
  | 'resources'
  | 'roles'
  | 'shifts'
  | 'curves'
  | 'costAccounts'
  | 'obs'
  | 'fundingSources',
  Rename
>;

/** A record that planners know by its code and its name, or by the name alone. */
export interface NamedRecord {
  id: string;
  code?: string;
  name: string;
}

const codeAndName = ({ code, name }: NamedRecord) => `${code}\t${name}`;

/** What planners call the records of these lists, which another database numbers otherwise. */
export const recordNames = {
  calendars: ({ name }: NamedRecord) => name,
  resources: codeAndName,
  roles: codeAndName,
  shifts: codeAndName,
  curves: codeAndName,
  costAccounts: ({ id }: NamedRecord, costAccounts: CostAccount[]) => costAccountPath({ costAccounts }, id),
  obs: ({ id }: NamedRecord, obs: ObsNode[]) => obsPath({ obs }, id),
  fundingSources: ({ name }: NamedRecord) => name,
};

/** A schedule with the ids of the other state in all that it says of its records, but for its assignments. */
export function repointed<Part extends Partial<Schedule>>(schedule: Part, to: Renames): Part {
  const { obsId, registers, scheduleOptions, levelingOptions, projectDefaults, earlierPlan } = schedule;
  const ofActivities = <Value>(record: Record<string, Value>) => rekeyed(record, to.activities);
  const inWbs = <Entry extends { wbsId: string | null }>(entries: Entry[] | undefined) =>
    entries?.map((entry) => ({ ...entry, wbsId: to.wbs(entry.wbsId) ?? null }));
  const floatPaths = scheduleOptions?.floatPaths;
  const endActivityId = to.activities(floatPaths?.endActivityId);
  return withSettings<Partial<Schedule>>(schedule, {
    wbs: schedule.wbs?.map((element) =>
      element.obsId ? { ...element, obsId: to.obs(element.obsId) ?? null } : element,
    ),
    obsId: to.obs(obsId) ?? obsId,
    resources: schedule.resources?.map((resource) =>
      withSettings(resource, {
        roleIds: resource.roleIds?.flatMap((id) => to.roles(id) ?? []),
        shiftId: to.shifts(resource.shiftId),
        calendarId: to.calendars(resource.calendarId),
      }),
    ),
    registers:
      registers &&
      Object.fromEntries(
        Object.entries(registers).map(([kind, rows]) => [
          kind,
          rows.map((row) => withRowIds(withAccountId(row, schedule, to.costAccounts), row.id, to.activities, to.wbs)),
        ]),
      ),
    budgetChanges: inWbs(schedule.budgetChanges),
    funding: inWbs(schedule.funding)?.map((entry) => ({
      ...entry,
      sourceId: to.fundingSources(entry.sourceId) ?? entry.sourceId,
    })),
    spendingPlan: inWbs(schedule.spendingPlan),
    externalRelationships: schedule.externalRelationships?.flatMap((link) => {
      const successorId = to.activities(link.successorId);
      return successorId ? { ...link, successorId } : [];
    }),
    scheduleOptions: floatPaths?.endActivityId
      ? { ...scheduleOptions, floatPaths: endActivityId ? { ...floatPaths, endActivityId } : null }
      : scheduleOptions,
    levelingOptions: levelingOptions?.resourceIds
      ? { ...levelingOptions, resourceIds: levelingOptions.resourceIds.flatMap((id) => to.resources(id) ?? []) }
      : levelingOptions,
    projectDefaults: projectDefaults?.calendarId
      ? { ...projectDefaults, calendarId: to.calendars(projectDefaults.calendarId) ?? null }
      : projectDefaults,
    defaultCostAccountId: to.costAccounts(schedule.defaultCostAccountId),
    earlierPlan: earlierPlan && {
      ...earlierPlan,
      underWay: ofActivities(earlierPlan.underWay),
      ...(earlierPlan.ahead && { ahead: ofActivities(earlierPlan.ahead) }),
      ...(earlierPlan.uncounted && { uncounted: ofActivities(earlierPlan.uncounted) }),
    },
  }) as Part;
}

/** An expense with its account by id alone, as that may go by another name in the updated project. */
export function withAccountId(expense: RegisterRow, schedule: Partial<Schedule>, newId: Rename): RegisterRow {
  const costAccountId = newId(accountOf(schedule, expense)?.id);
  const { costAccountId: _id, ...others } = expense;
  if (!costAccountId) return others;
  const { 'Cost Account': _name, ...values } = expense.values;
  return { ...others, values, costAccountId };
}
