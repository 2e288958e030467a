import { FilePlus2 } from 'lucide-react';
import { emptyProject } from '../../core/edits/new-project';
import { shownLayout } from '../../state/app-config';
import { configStore } from '../../state/config-store';
import { p6UiStore } from '../../state/p6-ui-store';
import { projectStore } from '../../state/project-store';
import { askToConfirm } from '../../ui/dialogs/questions';
import type { Command } from '../command';
import { replaceProject } from './replace-project';

export const newProject: Command = {
  label: 'New project',
  icon: FilePlus2,
  action: 'Starting a project',
  run: async () => {
    const { schedule, past } = projectStore.getState();
    const question = `Start a new project in the place of ${schedule?.projectCode}?`;
    const hasWork = schedule !== null && past.length > 0;
    if (hasWork && !(await askToConfirm(`${question}\n\nChanges that have not been saved are lost.`))) return;
    replaceProject(emptyProject(Date.now()));
    projectStore.getState().setStatus('Started a new project. Add its first activity, or its WBS.');
    if (shownLayout(configStore.getState().config) === 'p6') p6UiStore.getState().open('projectInfo');
  },
};
