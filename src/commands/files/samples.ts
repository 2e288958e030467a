/*
 * Offers the built-in sample projects as commands and opens them. The command asks about unsaved
 * work and then calls `loadSample`, which puts the sample into the project store and builds its
 * status line from what the store then holds.
 */
import { Building2, Droplets, Hotel, type LucideIcon, Route, SunMedium, Zap } from 'lucide-react';
import { formatDay } from '../../basics/dates';
import { counted, withCapital } from '../../basics/texts';
import { buildSampleProject, type SampleKey, sampleRegistry } from '../../interchange/samples/registry';
import { configStore } from '../../state/config-store';
import { projectStore } from '../../state/project-store';
import { words } from '../../state/terms';
import type { Command } from '../command';
import { applyProjectFile } from './project-file';
import { mayLeaveProject } from './replace-project';

/**
 * Typed by `SampleKey`, so a new sample without an icon does not compile.
 */
const icons: Record<SampleKey, LucideIcon> = {
  gis: Zap,
  road: Route,
  solar: SunMedium,
  pipeline: Droplets,
  hotel: Hotel,
  rc: Building2,
};

export function sampleCommand(key: SampleKey): Command {
  return {
    label: `Sample: ${sampleRegistry[key].label}`,
    icon: icons[key],
    action: 'Opening the sample',
    run: async () => {
      // The question is asked only here; `loadSample` itself replaces the open project without
      // one.
      if (await mayLeaveProject('Open the sample')) loadSample(key);
    },
  };
}

/** Opens a sample project with its model, whatever is open. */
export function loadSample(key: SampleKey): void {
  applyProjectFile(buildSampleProject(key));
  // Read after the sample has been applied, or the date and the counts would be those of the
  // project before.
  const { schedule, elements, links, setStatus } = projectStore.getState();
  const { activity, dataDate } = words();
  const date = `${withCapital(dataDate)} ${formatDay(schedule?.dataDate)}`;
  // Fills in the first `{datadate}` alone; a text without one stays as it is.
  const done = sampleRegistry[key].done.replace('{datadate}', date);
  // Several links may lead to one activity, which counts once: three links to two activities give
  // 2.
  const linkedActivities = new Set(links.map(({ activityId }) => activityId));
  const linked = `${counted(elements.length, 'element')} linked to ${counted(linkedActivities.size, activity)}`;
  // The player belongs to the 4D layout.
  const next = configStore.getState().config.mode === '4d' ? 'Press Play, or F9' : 'Press F9';
  setStatus(`${done} ${linked}, with costs and resources. ${next} to reschedule.`);
}
