import { ChartColumn } from 'lucide-react';
import { projectStore } from '../state/project-store';
import type { Command } from './command';

/** Shows the reports over the layout. */
export const openReports: Command = {
  label: 'Reports and Dashboards',
  icon: ChartColumn,
  action: 'Opening the reports',
  run: () => {
    const { setPlaying, setView } = projectStore.getState();
    // Nobody could see the playback, or end it.
    setPlaying(false);
    setView('dashboards');
  },
};
