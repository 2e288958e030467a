/*
 * Turns the colour mode into labelled colours for a legend. The two modes about progress have
 * fixed entries, coloured from the same tables that phases exports, and the schedule only supplies
 * the word for the plan. Any other mode goes by the linked profiles.
 */
import { planWord } from '../../schedule/assigned-baseline';
import type { Schedule } from '../../schedule/schedule';
import { usedProfileIds } from '../linking/element-links';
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
  schedule: Schedule | null,
): readonly LegendItem[] {
  if (colorMode === 'status') return statusLegend(schedule);
  if (colorMode === 'plan-vs-actual') return planVsActualLegend(schedule);
  // Entries keep the order of the profiles, not of the links, and without links the list is empty.
  // A profile with no active colour gets a grey.
  const used = usedProfileIds(links);
  return profiles
    .filter(({ id }) => used.has(id))
    .map(({ name, active }) => ({ label: name, color: active.color ?? '#9aa5b1' }));
}

export function planVsActualLegend(schedule: Schedule | null): readonly LegendItem[] {
  // The schedule may be null; planWord has to give a word even then.
  const plan = planWord(schedule);
  return [
    { label: `Ahead of ${plan}`, color: planVsActualColors.ahead },
    { label: 'On plan', color: planVsActualColors.onPlan },
    { label: `Behind ${plan}`, color: planVsActualColors.behind },
  ];
}

/**
 * Critical has a colour of its own, although it is work in progress too.
 */
function statusLegend(schedule: Schedule | null): readonly LegendItem[] {
  return [
    { label: 'Not started', color: statusColors['not-started'] },
    { label: 'In progress', color: statusColors['in-progress'] },
    { label: 'Critical, in progress', color: statusColors.critical },
    { label: `Overdue by ${planWord(schedule)}`, color: statusColors.late },
    { label: 'Complete', color: statusColors.complete },
  ];
}
