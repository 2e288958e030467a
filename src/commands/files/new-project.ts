import { FilePlus2 } from 'lucide-react';
import { wallClockNow } from '../../basics/time';
import { emptyProject, proposedProjectName } from '../../core/edits/new-project';
import type { Schedule } from '../../core/schedule/schedule';
import { configStore } from '../../state/config-store';
import { p6UiStore } from '../../state/p6-ui-store';
import { words } from '../../state/terms';
import { askBeforeLoss } from '../../ui/dialogs/questions';
import type { Command } from '../command';
import { setStatusText } from '../commit-schedule';
import { askForName } from '../questions';
import { leavingWarning, replaceProject } from './replace-project';

export const newProject: Command = {
  label: 'New project',
  icon: FilePlus2,
  action: 'Starting a project',
  run: async () => {
    const warning = leavingWarning('Start a new project');
    const { mode } = configStore.getState().config;
    if (mode === 'p6') {
      if (warning && !(await askBeforeLoss(warning))) return;
      start(emptyProject(wallClockNow()));
      p6UiStore.getState().open('projectInfo');
    } else {
      // Nothing else in this layout gives a project its name.
      const name = await askForName(`${warning ? `${warning}\n\n` : ''}Name of the new project:`, proposedProjectName);
      if (!name) return;
      const project = emptyProject(wallClockNow(), name);
      // As in Microsoft Project, progress that runs ahead of the day on which the plan was begun shortens nothing.
      start(mode === 'msp' ? { ...project, noStatusDate: true } : project);
    }
  },
};

function start(project: Schedule): void {
  replaceProject(project);
  setStatusText(`Started a new project. Add its first ${words().activity}.`);
}
