import { Box } from 'lucide-react';
import { messageOf } from '../../basics/errors';
import { counted } from '../../basics/texts';
import { sameJson } from '../../basics/unchanged';
import { inNextIssue, isElsewhere, type Standing } from '../../core/model/next-issue';
import type { ModelIssue } from '../../core/model/records';
import { type MeshModel, type ModelProgress, modelFilePattern } from '../../interchange/models/mesh-model';
import { sceneOrigin } from '../../interchange/models/scene-origin';
import { pickFile } from '../../platform/files';
import { projectStore } from '../../state/project-store';
import { runInSteps } from '../../ui/timing';
import type { Command } from '../command';
import { announceWork } from '../long-work';
import { isLossConfirmed } from '../questions';

export const importModel: Command = {
  label: 'Import 3D model…',
  icon: Box,
  action: 'Model load',
  run: async () => {
    const file = await pickFile('.ifc,.glb,.gltf,.obj,.stl,.fbx');
    if (file) await importModelFile(file.name, new Uint8Array(await file.arrayBuffer()));
  },
};

/** How many loads have been asked for. Only the last of them counts. */
let loadsAsked = 0;

/** Loads an IFC or mesh file in the place of the present model. Whatever goes wrong, that model and its links stay. */
export function importModelFile(name: string, bytes: Uint8Array): Promise<void> {
  const load = ++loadsAsked;
  const isOvertaken = () => load !== loadsAsked;
  return announceWork(`Loading ${name}…`, async (_run, show) => {
    if (isOvertaken()) return;
    const { opened, setStatus } = projectStore.getState();
    const startedAt = performance.now();
    try {
      const model = await readModel(name, bytes, (text) => {
        // A loader ends where it next reports, so that the later file need not wait for it.
        if (isOvertaken()) throw new Error('Another model was chosen.');
        show(text);
      });
      const seconds = ((performance.now() - startedAt) / 1000).toFixed(1);
      if (isOvertaken()) return;
      const isWanted = await mayTakeModel(opened, name, model);
      if (isOvertaken()) return;
      if (!isWanted) return setStatus('Model not loaded.');
      const kept = issueOfPlaces();
      const isMissed = kept !== null && isElsewhere(model, kept);
      const { elements, links } = takeModel(name, model);
      const notes = [
        `Loaded ${name}: ${counted(elements, 'element')} in ${seconds} s. ${counted(links, 'existing link')} kept.`,
        model.scaleNote,
        isMissed && 'It stands elsewhere than the last model, so saved views and paths may miss it.',
      ];
      setStatus(notes.filter(Boolean).join(' '));
    } catch (error) {
      if (isOvertaken()) return;
      // The sentence is for the planner; whoever helps needs the cause behind it.
      console.error(error);
      setStatus(`Model load failed: ${messageOf(error)}`);
    }
  });
}

type ReadModel = MeshModel & Standing;

async function readModel(name: string, bytes: Uint8Array, progress: ModelProgress): Promise<ReadModel> {
  const kept = issueOfPlaces();
  const model = modelFilePattern.test(name)
    ? await (await import('../../interchange/models/meshes/load-mesh-model')).loadMeshModel(name, bytes, progress, kept)
    : await (await import('../../interchange/models/ifc/load-ifc')).loadIfc(bytes, progress, kept);
  // Another project may have been opened meanwhile, whose views were saved from another origin.
  if (!sameJson(sceneOrigin(model, issueOfPlaces()), model.origin)) return readModel(name, bytes, progress);
  const { mainBoxOf, measureModel } = await import('../../interchange/models/main-box');
  await runInSteps(measureModel(model.objects));
  const { min, max } = mainBoxOf(model.objects);
  return { ...model, box: { min: min.toArray(), max: max.toArray() } };
}

/** The issue of the model by which cameras and paths have been placed; null while there are none. */
function issueOfPlaces(): ModelIssue | null {
  const { modelIssue, paths, presentation } = projectStore.getState();
  const { viewpoints, animations } = presentation;
  return paths.length + viewpoints.length + animations.length > 0 ? modelIssue : null;
}

/**
 * Asks before the links and splits go whose elements the model lacks. The planner may have mistaken the file, and no undo
 * brings them back.
 */
async function mayTakeModel(openedBefore: number, name: string, model: ReadModel): Promise<boolean> {
  const project = projectStore.getState();
  const { lost } = inNextIssue(project, project.modelIssue, model);
  if (lost === '') return true;
  const missing = `${name} lacks the elements of ${lost} that belong to ${project.modelFileName ?? 'the project'}.`;
  const question = [
    ...(project.opened === openedBefore ? [] : [`Another project was opened while ${name} was being read.`]),
    `${missing} This work would be lost, and cannot be brought back.`,
    'Load it all the same? Cancel keeps the model and its links.',
  ];
  return isLossConfirmed(question.join('\n\n'));
}

function takeModel(name: string, model: ReadModel): { elements: number; links: number } {
  const { elements, objects } = model;
  projectStore.getState().setModel(name, { objects }, model);
  return { elements: elements.length, links: projectStore.getState().links.length };
}
