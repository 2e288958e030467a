import { Camera, Scan } from 'lucide-react';
import { timeToDateInput } from '../../basics/time';
import type { Command } from '../../commands/command';
import { saveDataUrl } from '../../platform/files';
import { projectStore } from '../../state/project-store';
import { viewerStore } from './viewer-store';

/** Brings the selected elements into view, or with none selected the whole model. */
export const fitView: Command = {
  label: 'Fit view',
  icon: Scan,
  action: 'Fit view',
  run: () => {
    const { selectedElements } = projectStore.getState();
    viewerStore.getState().viewer?.fit(selectedElements.size > 0 ? selectedElements : undefined);
  },
};

export const saveSnapshot: Command = {
  label: 'Snapshot PNG',
  icon: Camera,
  action: 'Snapshot',
  run: () => {
    const { viewer } = viewerStore.getState();
    if (viewer) saveDataUrl(`vantrel-${timeToDateInput(projectStore.getState().time)}.png`, viewer.snapshot());
  },
};
