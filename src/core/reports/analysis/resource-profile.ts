import { remembered } from '../../../basics/remembered';
import { resourceHistogram } from '../../cost/histogram';
import { distinctResources, firstRecordId, recordsOfResource } from '../../merged-projects/same-resource';
import { countedSchedule } from '../../schedule/counted';
import { wholeProject } from '../../schedule/part-of-project';
import { type Resource, resourceLabels } from '../../schedule/resources';
import type { Schedule } from '../../schedule/schedule';
import { chartPalette, overflowSeriesColor, seriesColor } from '../chart-colors';
import type { ChartBar, ColoredSeries } from '../chart-series';
import { rememberedFigures } from '../remembered-figures';

/** Says that a profile has no bars. */
export const noAssignments = 'No resource assignments to chart.';

export interface ResourceProfile {
  bars: ChartBar[];
  series: ColoredSeries[];
}

/** A resource with the sums of its assignments. */
export interface ResourceTotals {
  resource: Resource;
  /** The price per unit; the lowest and the highest where projects that share the resource pay others. */
  prices: readonly number[];
  color: string;
  /** How many there are. */
  assignments: number;
  budgetQty: number;
  actualQty: number;
  remainingQty: number;
  budgetCost: number;
  actualCost: number;
}

interface ProfileOptions {
  /** Absent: all labour and equipment. */
  resourceId?: string | undefined;
  /** As first planned instead of as used and forecast. */
  baseline?: boolean;
  stepDays?: number | undefined;
}

/** How much of one resource, or of all labour and equipment, is at work in each week or other step. */
export const resourceProfile = rememberedFigures(
  (schedule, { resourceId, baseline, stepDays }: ProfileOptions): ResourceProfile => {
    const shown = schedule.resources.filter(({ id, type }) =>
      resourceId === undefined ? type !== 'material' : id === resourceId,
    );
    const resourceIds = shown.map(({ id }) => id);
    const { bars, resources } = resourceHistogram(schedule, { stepDays, baseline, resourceIds });
    const colors = resourceColors(wholeProject(schedule));
    const labelOf = resourceLabels(resources);
    const series = resources.map((resource) => ({
      id: resource.id,
      label: labelOf(resource),
      color: colors.get(resource.id)!,
    }));
    const isGrey = ({ color }: ColoredSeries) => color === overflowSeriesColor;
    return {
      bars: bars.map(({ t, byResource }) => ({ t, values: byResource })),
      // Those that can be told apart are named first, and lie below the others.
      series: [...series.filter((one) => !isGrey(one)), ...series.filter(isGrey)],
    };
  },
);

/**
 * The colours of all resources with work in a whole project, so that each keeps its own whatever is shown of it. Where
 * there are more than colours, those with the most work have one; materials, which are never shown with others, come last.
 */
const resourceColors = remembered((schedule: Schedule): ReadonlyMap<string, string> => {
  const work = new Map<string, number>();
  for (const { resourceId, actualQty, remainingQty } of schedule.assignments) {
    const id = firstRecordId(schedule, resourceId);
    work.set(id, (work.get(id) ?? 0) + actualQty + remainingQty);
  }
  const working = distinctResources(schedule).filter(({ id }) => work.has(id));
  const largest = working
    .toSorted(
      (a, b) => Number(a.type === 'material') - Number(b.type === 'material') || work.get(b.id)! - work.get(a.id)!,
    )
    .slice(0, chartPalette.length);
  const colored = new Set(largest);
  const colors = new Map(working.map(({ id }) => [id, overflowSeriesColor]));
  for (const [place, { id }] of working.filter((one) => colored.has(one)).entries()) colors.set(id, seriesColor(place));
  return colors;
});

/** All resources of the project, in the order of its list. One that several projects share is listed once. */
export const resourceTotals = remembered((project: Schedule): ResourceTotals[] => {
  const schedule = countedSchedule(project);
  const colors = resourceColors(schedule);
  const totals = new Map(
    distinctResources(schedule).map((resource): [string, ResourceTotals] => [
      resource.id,
      {
        resource,
        prices: pricesOf(schedule, resource),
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
    const own = totals.get(firstRecordId(schedule, assignment.resourceId));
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

function pricesOf(schedule: Schedule, resource: Resource): number[] {
  const prices = recordsOfResource(schedule, resource.id).map(({ pricePerUnit }) => pricePerUnit);
  const sorted = prices.sort((a, b) => a - b);
  return [...new Set([sorted[0], sorted[sorted.length - 1]])];
}
