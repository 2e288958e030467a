import { entryOf } from '../../../../basics/grouping';
import { rememberedTogether } from '../../../../basics/remembered';
import type { AppearanceProfile, ElementLink, ModelElement } from '../../../model/records';
import { byId } from '../../../schedule/lookups';
import type { Schedule } from '../../../schedule/schedule';
import { countKey, linkedQuantities, quantityCurve } from '../../analysis/quantities';
import type { ChartSeries } from '../../chart-series';
import type { Widget } from '../../widget';
import type { WidgetContent } from '../widget-content';

/** The open project with its model. */
export interface OpenModel {
  schedule: Schedule | null;
  elements: readonly ModelElement[];
  links: readonly ElementLink[];
  profiles: readonly AppearanceProfile[];
}

interface QuantityCurveContent extends WidgetContent {
  series: readonly ChartSeries[];
}

/** How much of a quantity of the model is in place over time, by the current dates and by the baseline. */
export function quantityCurveContent(
  schedule: Schedule,
  { quantityKey }: Widget,
  open: OpenModel,
): QuantityCurveContent {
  const { elements, links, profiles } = open;
  if (elements.length === 0 || !open.schedule || !isPartOf(schedule, open.schedule)) return withoutModel;
  const key = quantityKey || usualQuantityKey;
  return entryOf(contentsOf(schedule, elements, links, profiles), key, () => {
    const quantities = linkedQuantities(schedule, elements, links, profiles, key);
    const kind = key === countKey ? '' : ` with "${key}"`;
    if (quantities.length === 0) return { missing: `The model has no element${kind}.`, series: [] };
    if (!quantities.some(({ activity }) => activity)) {
      return { missing: `No element${kind} is linked to these activities.`, series: [] };
    }
    return { series: quantityCurve(schedule, quantities, steps) };
  });
}

/** What is summed where a widget names no property. */
export const usualQuantityKey = 'BaseQuantities.NetVolume';
const steps = 30;
const withoutModel: QuantityCurveContent = {
  missing: "Quantity curves need the project's model open in Vantrel.",
  series: [],
};

const contentsOf = rememberedTogether(
  (..._: [Schedule, readonly ModelElement[], readonly ElementLink[], readonly AppearanceProfile[]]) =>
    new Map<string, QuantityCurveContent>(),
);

/**
 * Whether a project, or what slicers and another baseline have made of it, is the open one. Files that have nothing to do
 * with each other can share the id of their project, so the activities have to be known too.
 */
const isPartOf = rememberedTogether((schedule: Schedule, open: Schedule): boolean => {
  const known = byId(open.activities);
  return (
    schedule.projectId === open.projectId && schedule.activities.every(({ id, code }) => known.get(id)?.code === code)
  );
});
