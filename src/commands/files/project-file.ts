import { FileDown, FolderOpen } from 'lucide-react';
import { messageOf } from '../../basics/errors';
import { counted } from '../../basics/texts';
import { foundByName, withNamesOf } from '../../core/model/element-names';
import { standAlike } from '../../core/model/next-issue';
import type { Schedule } from '../../core/schedule/schedule';
import {
  type ProjectFile,
  type ProjectParts,
  parseProjectFileInSteps,
  projectParts,
  serializeProjectFileInSteps,
} from '../../interchange/project-file';
import {
  buildSampleProject,
  type SampleKey,
  sampleModelKeyForFile,
  sampleRegistry,
} from '../../interchange/samples/registry';
import { openStoredSchedule, openStoredScheduleInSteps } from '../../interchange/stored-schedule';
import { fileParts, pickFile, saveBlob } from '../../platform/files';
import { isSameWork } from '../../state/amendments';
import { autosaveStore } from '../../state/autosave-store';
import { configStore } from '../../state/config-store';
import { projectStore } from '../../state/project-store';
import { markAsKept } from '../../state/unsaved-work';
import { afterNextPaint, runInSteps } from '../../ui/timing';
import { finishAutomaticRun } from '../automatic-scheduling';
import { type Command, hasProject } from '../command';
import { announceWork, laterChangesNote } from '../long-work';
import { withSourceOfToday } from './kept-source';
import { mayLeaveProject, mayReplace, noModel, replaceProject } from './replace-project';

export const saveProjectFile: Command = {
  label: 'Save project file',
  icon: FileDown,
  enabled: hasProject,
  action: 'Save',
  run: () => {
    finishAutomaticRun();
    const project = projectStore.getState();
    return saveAsFile(projectParts(project), project.session);
  },
};

export const openProjectFile: Command = {
  label: 'Open project file…',
  icon: FolderOpen,
  action: 'Open',
  run: async () => {
    const file = await pickFile('.json');
    const before = projectStore.getState();
    if (!file || !(await mayLeaveProject(`Open ${file.name}`))) return;
    const { setStatus } = before;
    await announceWork(`Reading ${file.name}…`, async (run) => {
      try {
        const record = await run(parseProjectFileInSteps(new Uint8Array(await file.arrayBuffer())));
        const schedule = await checkedSchedule(record);
        if (!(await mayReplace(before, file.name))) return setStatus('Project not opened.');
        applyProjectFile(record, schedule);
        setStatus(openedStatus());
      } catch (error) {
        const message = error instanceof SyntaxError ? 'Not a Vantrel project file' : messageOf(error);
        setStatus(`Could not open project: ${message}`);
      }
    });
  },
};

/** Opens the project of a record, with its model if that is a sample's. One that holds no proper schedule changes nothing. */
export function applyProjectFile(record: ProjectFile, schedule = openStoredSchedule(record.schedule)): void {
  const { schedule: _stored, ...stored } = projectParts(record);
  const sample = sampleModelKeyForFile(record.modelFileName);
  const isLeftover = sample !== null && isLeftBySample(sample, record, schedule);
  const parts = isLeftover ? { ...stored, modelFileName: null, rules: [], segments: [], groups: [] } : stored;
  const model = sample && !isLeftover ? sampleModel(sample) : loadedModelFor(parts);
  // Sections made for the last model would hide parts of this one.
  const view3d = { ...projectStore.getState().view3d, cuts: [], box: null };
  replaceProject(schedule, { ...parts, ...model, view3d });
}

function sampleModel(key: SampleKey) {
  const boxes = sampleRegistry[key].model();
  return { ...noModel, baseElements: boxes.map(({ element }) => element), modelShapes: { boxes } };
}

/** What becomes of the loaded model beside another project: it stays, unless that knows its own to be another. */
function loadedModelFor(parts: Omit<ProjectParts, 'schedule'>) {
  const { baseElements, modelFileName, modelIssue: loaded } = projectStore.getState();
  if (baseElements.length === 0 || !loaded) return {};
  if (parts.modelIssue) {
    const { names } = parts.modelIssue;
    const hasItsElements = foundByName(parts, names, baseElements).names === names;
    if (!hasItsElements || !standAlike(parts.modelIssue, loaded)) return noModel;
    // Earlier builds have stored no landmarks.
    return { modelIssue: { ...parts.modelIssue, landmarks: loaded.landmarks } };
  }
  // What was saved for another model does not go by where this one stands.
  const isItsOwn = parts.modelFileName === null || parts.modelFileName === modelFileName;
  return isItsOwn ? { modelIssue: withNamesOf(parts, loaded, baseElements) } : {};
}

/** Earlier builds left the model of a sample in the project that was opened next, and stored it with that. */
function isLeftBySample(key: SampleKey, { links }: ProjectFile, { projectCode }: Schedule): boolean {
  return links.length === 0 && projectCode !== buildSampleProject(key).schedule?.projectCode;
}

/** The schedule for `applyProjectFile`, checked beforehand: with a large one, checking and drawing at once would stall. */
export async function checkedSchedule(record: ProjectFile): Promise<Schedule> {
  const schedule = await withSourceOfToday(
    record.schedule,
    await runInSteps(openStoredScheduleInSteps(record.schedule)),
  );
  await afterNextPaint();
  return schedule;
}

/** Tells of a project that has just been opened whether its links have found their model. */
function openedStatus(): string {
  const { schedule, links, elements, modelFileName } = projectStore.getState();
  // Whoever plans without a model would take these links for relationships.
  if (links.length === 0 && configStore.getState().config.mode !== '4d')
    return `Opened ${schedule?.projectCode || 'project'}.`;
  const ids = new Set(elements.map((element) => element.id));
  const matching = links.filter((link) => ids.has(link.elementId)).length;
  const model = modelFileName ? `Model: ${modelFileName}. ` : '';
  const match =
    ids.size > 0
      ? `${counted(matching, 'link matches', 'links match')} the loaded model.`
      : 'Load the 3D model to see links.';
  return `Opened project (${counted(links.length, 'link')}). ${model}${match}`;
}

/** What was last asked to be saved, until its file is there. */
let beingSaved: ProjectParts | null = null;

/** Offers a state of a session's project as a file, unless the very same is on its way already. */
export async function saveAsFile(parts: ProjectParts, session: number): Promise<void> {
  if (beingSaved && isSameWork(beingSaved, parts)) return;
  beingSaved = parts;
  const followSave = autosaveStore.getState().followSave(session);
  try {
    await announceWork('Saving…', async (run) => {
      const file = fileParts();
      await run(serializeProjectFileInSteps(parts, file.add));
      saveBlob(`${parts.schedule?.projectCode || 'project'}.vantrel.json`, await file.blob('application/json'));
      if (projectStore.getState().session === session) markAsKept(parts);
      await followSave();
      const now = projectStore.getState();
      const hasChanged = now.session === session && !isSameWork(parts, now);
      now.setStatus(hasChanged ? `Project saved. ${laterChangesNote}` : 'Project saved.');
    });
  } finally {
    if (beingSaved === parts) beingSaved = null;
  }
}
