import { usedProfileIds } from '../linking/links';
import type { AppearanceProfile, ElementLink, SimSettings } from '../records';
import { planVsActualColors, statusColors } from './phases';

export interface LegendItem {
  label: string;
  color: string;
}

/** What the colours in a picture of the model mean. Of the profiles it names only those that are in use. */
export function legendItems(
  { colorMode }: SimSettings,
  profiles: readonly AppearanceProfile[],
  links: readonly ElementLink[],
): readonly LegendItem[] {
  if (colorMode === 'status') return statusLegend;
  if (colorMode === 'plan-vs-actual') return planVsActualLegend;
  const used = usedProfileIds(links);
  return profiles
    .filter(({ id }) => used.has(id))
    .map(({ name, active }) => ({ label: name, color: active.color ?? '#9aa5b1' }));
}

export const planVsActualLegend: readonly LegendItem[] = [
  { label: 'Ahead of plan', color: planVsActualColors.ahead },
  { label: 'On plan', color: planVsActualColors.onPlan },
  { label: 'Behind plan', color: planVsActualColors.behind },
];

const statusLegend: readonly LegendItem[] = [
  { label: 'Not started', color: statusColors['not-started'] },
  { label: 'In progress', color: statusColors['in-progress'] },
  { label: 'Critical, in progress', color: statusColors.critical },
  { label: 'Late against plan', color: statusColors.late },
  { label: 'Complete', color: statusColors.complete },
];
