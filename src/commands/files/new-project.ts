import { FilePlus2 } from 'lucide-react';
import { wallClockNow } from '../../basics/time';
import { emptyProject } from '../../core/edits/new-project';
import { proposedNames } from '../../core/schedule/names-in-files';
import type { Schedule } from '../../core/schedule/schedule';
import { configStore } from '../../state/config-store';
import { p6UiStore } from '../../state/p6-ui-store';
import { words } from '../../state/terms';
import type { Command } from '../command';
import { setStatusText } from '../commit-schedule';
import { askForName } from '../questions';
import { mayLeaveProject, replaceProject } from './replace-project';

export const newProject: Command = {
  label: 'New project',
  icon: FilePlus2,
  action: 'Starting a project',
  run: async () => {
    // The question comes by itself: Enter would take the proposed name, and lose the work.
    if (!(await mayLeaveProject('Start a new project'))) return;
    const { mode } = configStore.getState().config;
    if (mode === 'p6') {
      start(emptyProject(wallClockNow()));
      p6UiStore.getState().open('projectInfo');
    } else {
      // Nothing else in this layout gives a project its name.
      const name = await askForName('Name of the new project:', proposedNames.name);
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
