import { entryOf } from '../../basics/grouping';
import { remembered } from '../../basics/remembered';
import { codeAndName } from '../../basics/texts';
import { treeRows } from '../../basics/tree';
import { allCurves, linearCurveId } from '../../core/cost/curves';
import { priceLevelLabels, resourcesWithRole } from '../../core/cost/rates';
import { offeredResources } from '../../core/merged-projects/same-resource';
import { costAccountPath, costAccountTree } from '../../core/schedule/cost-accounts';
import { byId, findActivity } from '../../core/schedule/lookups';
import type { Assignment, Resource, ResourceCurve, Role } from '../../core/schedule/resources';
import type { CostAccount, Schedule } from '../../core/schedule/schedule';
import type { Choice } from '../../ui/controls/choices';

/*
 * What the rows of the Assignments window have to choose from. They all offer nearly the same, so each list is made once
 * for the records behind it.
 */

type Choices = readonly Choice<string>[];

/** By price level, from 1 on. */
export const rateTypeChoices: readonly Choice<number>[] = priceLevelLabels.map((label, place) => [place + 1, label]);

export const roleChoices = remembered((roles: readonly Role[]): Choices => [['', '–'], ...roles.map(byCode)]);

/** No curve is the linear one. */
export const curveChoices = remembered((curves: ResourceCurve[]): Choices => {
  const bent = allCurves({ curves }).filter(({ id }) => id !== linearCurveId);
  return [['', 'Linear'], ...bent.map(({ id, name }): Choice<string> => [id, name])];
});

export const costAccountChoices = remembered((costAccounts: CostAccount[]): Choices => {
  const named = treeRows(costAccountTree(costAccounts)).map(({ node: { id, name } }): Choice<string> => {
    const code = costAccountPath({ costAccounts }, id);
    return [id, codeAndName({ code, name }, ' ')];
  });
  return [['', '–'], ...named];
});

/** Who can take over the role of an assignment: those who hold it, else everybody, and always whoever has it now. */
export function staffChoices(schedule: Schedule, { activityId, roleId, resourceId }: Assignment): Choices {
  const activity = findActivity(schedule.activities, activityId);
  const resources = activity ? offeredResources(schedule, activity, [resourceId]) : schedule.resources;
  const choices = entryOf(staffByRole(resources), roleId ?? '', (): Choices => {
    const holders = resourcesWithRole(resources, roleId ?? '');
    return [['', '(unstaffed)'], ...(holders.length > 0 ? holders : resources).map(byCode)];
  });
  const present = byId(schedule.resources).get(resourceId);
  return !present || choices.some(([id]) => id === resourceId) ? choices : [...choices, byCode(present)];
}

const staffByRole = remembered((_resources: readonly Resource[]) => new Map<string, Choices>());

function byCode({ id, code, name }: Resource | Role): Choice<string> {
  return [id, code || name];
}
