/*
 * Saves the open project as a JSON download and opens such a file in its place. Both commands
 * announce their work first and end with a status text. The parts that belong in a file are picked
 * by projectParts in both directions, from the store or from a parsed record.
 */
import { FolderOpen, Save } from 'lucide-react';
import { type ProjectFile, parseProjectFile, projectParts, serializeProjectFile } from '../interchange/project-file';
import { sampleModelKeyForFile, sampleRegistry } from '../interchange/samples/registry';
import { openStoredSchedule } from '../interchange/stored-schedule';
import { pickFile, saveBlob } from '../platform/files';
import { projectStore } from '../state/project-store';
import { type Command, messageOf } from './command';
import { announceWork } from './long-work';
import { replaceProject } from './replace-project';

export const saveProjectFile: Command = {
  label: 'Save project file',
  icon: Save,
  keys: ['Ctrl+S'],
  inFields: 'always',
  enabled: ({ schedule }) => schedule !== null,
  action: 'Save',
  run: async () => {
    const project = projectStore.getState();
    await announceWork('Saving…');
    // Read again after the wait, so that the file holds the state of this moment and not that of
    // the key press.
    const parts = projectParts(projectStore.getState());
    const name = `${parts.schedule?.projectCode || 'project'}.vantrel.json`;
    saveBlob(name, serializeProjectFile(parts), 'application/json');
    project.setStatus('Project saved.');
  },
};

export const openProjectFile: Command = {
  label: 'Open project file…',
  icon: FolderOpen,
  action: 'Open',
  run: async () => {
    const file = await pickFile('.json');
    if (!file) return;
    const { setStatus } = projectStore.getState();
    await announceWork(`Reading ${file.name}…`);
    // Applying the record is inside the try as well, so a schedule that is refused ends in the
    // status text too.
    try {
      const record = parseProjectFile(await file.text());
      applyProjectFile(record);
      setStatus(`Opened ${record.schedule?.projectCode || 'project'}.`);
    } catch (error) {
      const message = error instanceof SyntaxError ? 'Not a Vantrel project file' : messageOf(error);
      setStatus(`Could not open project: ${message}`);
    }
  },
};

/** Opens the project of a record, with its model if that is a sample's. One that holds no proper schedule changes nothing. */
export function applyProjectFile(record: ProjectFile): void {
  const { schedule, ...others } = projectParts(record);
  const sample = sampleModelKeyForFile(record.modelFileName);
  // Without a sample this spreads to nothing, and the present model stays. With one,
  // replaceProject hands both fields on to the store among its other parts, though its type does
  // not name them.
  const model = sample && {
    baseElements: sampleRegistry[sample].model().map(({ element }) => element),
    selectedElements: new Set<string>(),
  };
  // The schedule is opened before replaceProject is called, so an error thrown there leaves the
  // store untouched.
  replaceProject(openStoredSchedule(schedule), { ...others, ...model });
}
