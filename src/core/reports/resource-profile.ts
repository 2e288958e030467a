import { entryOf, groupedBy } from '../../basics/grouping';
import { remembered } from '../../basics/remembered';
import { resourceHistogram } from '../cost/histogram';
import type { Resource } from '../schedule/resources';
import type { Schedule } from '../schedule/schedule';
import type { ChartBar, ColoredSeries } from './chart-series';
import { overflowSeriesColor, seriesColor } from './charts';

export interface ResourceProfile {
  bars: ChartBar[];
  series: ColoredSeries[];
}

/** A resource with the sums of its assignments. */
export interface ResourceTotals {
  resource: Resource;
  color: string;
  /** How many there are. */
  assignments: number;
  budgetQty: number;
  actualQty: number;
  remainingQty: number;
  budgetCost: number;
  actualCost: number;
}

/**
 * How much of one resource, or of all labour and equipment, is at work in each week: as used and forecast, or as first
 * planned. It is worked out once for each state of the project.
 */
export function resourceProfile(schedule: Schedule, resourceId: string | null, baseline: boolean): ResourceProfile {
  return entryOf(profilesOf(schedule), `${baseline} ${resourceId ?? ''}`, () => {
    const shown = schedule.resources.filter(({ id, type }) =>
      resourceId === null ? type !== 'material' : id === resourceId,
    );
    const { bars, resources } = resourceHistogram(schedule, { baseline, resourceIds: shown.map(({ id }) => id) });
    const colors = resourceColors(schedule);
    // In Microsoft Project a code is the initials, which many may share.
    const namesakes = groupedBy(resources, ({ code }) => code);
    return {
      bars: bars.map(({ t, byResource }) => ({ t, values: byResource })),
      series: resources.map(({ id, code, name }) => ({
        id,
        label: namesakes.get(code)!.length > 1 ? name : code,
        color: colors.get(id)!,
      })),
    };
  });
}

const profilesOf = remembered((_: Schedule) => new Map<string, ResourceProfile>());

/** Every resource with work keeps its colour, whichever of them are shown. */
const resourceColors = remembered(({ resources, assignments }: Schedule) => {
  const working = new Set(assignments.map(({ resourceId }) => resourceId));
  const colored = resources.filter(({ id }) => working.has(id));
  return new Map(colored.map(({ id }, place) => [id, seriesColor(place)]));
});

/** All resources of the project, in the order of its list. */
export const resourceTotals = remembered((schedule: Schedule): ResourceTotals[] => {
  const colors = resourceColors(schedule);
  const totals = new Map(
    schedule.resources.map((resource): [string, ResourceTotals] => [
      resource.id,
      {
        resource,
        color: colors.get(resource.id) ?? overflowSeriesColor,
        assignments: 0,
        budgetQty: 0,
        actualQty: 0,
        remainingQty: 0,
        budgetCost: 0,
        actualCost: 0,
      },
    ]),
  );
  for (const assignment of schedule.assignments) {
    // None for the assignment of a mere role.
    const own = totals.get(assignment.resourceId);
    if (!own) continue;
    own.assignments++;
    own.budgetQty += assignment.budgetQty;
    own.actualQty += assignment.actualQty;
    own.remainingQty += assignment.remainingQty;
    own.budgetCost += assignment.budgetCost;
    own.actualCost += assignment.actualCost;
  }
  return [...totals.values()];
});
