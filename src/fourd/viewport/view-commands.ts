/*
 * Two commands that read the viewer from its store when they run, so they do nothing before one
 * exists, and that give way when refuseWhileFilming returns true.
 */
import { Camera, Scan } from 'lucide-react';
import { timeToDateInput } from '../../basics/time';
import type { Command } from '../../commands/command';
import { saveDataUrl } from '../../platform/files';
import { projectStore } from '../../state/project-store';
import { refuseWhileFilming } from './view-driver';
import { viewerStore } from './viewer-store';

/** Brings the selected elements into view, or with none selected the whole model. */
export const fitView: Command = {
  label: 'Fit view',
  icon: Scan,
  action: 'Fit view',
  run: () => {
    if (refuseWhileFilming()) return;
    const { selectedElements } = projectStore.getState();
    // An empty selection is passed as undefined, which stands for the whole model.
    viewerStore.getState().viewer?.fit(selectedElements.size > 0 ? selectedElements : undefined);
  },
};

export const saveSnapshot: Command = {
  label: 'Snapshot PNG',
  icon: Camera,
  action: 'Snapshot',
  run: () => {
    const { viewer } = viewerStore.getState();
    // The viewer is checked first, so without one refuseWhileFilming is not even called.
    if (viewer && !refuseWhileFilming())
      saveDataUrl(`vantrel-${timeToDateInput(projectStore.getState().time)}.png`, viewer.snapshot());
  },
};
