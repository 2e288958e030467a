import { FilePlus2 } from 'lucide-react';
import { wallClockNow } from '../../basics/time';
import { emptyProject } from '../../core/edits/new-project';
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
    if (configStore.getState().config.mode === 'p6') {
      if (warning && !(await askBeforeLoss(warning))) return;
      start();
      p6UiStore.getState().open('projectInfo');
    } else {
      // Nothing else in this layout gives a project its name.
      const name = await askForName(`${warning ? `${warning}\n\n` : ''}Name of the new project:`, 'New Project');
      if (name) start(name);
    }
  },
};

function start(name?: string): void {
  replaceProject(emptyProject(wallClockNow(), name));
  setStatusText(`Started a new project. Add its first ${words().activity}.`);
}
