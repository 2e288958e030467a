import { Box } from 'lucide-react';
import { messageOf } from '../../basics/errors';
import { counted, lossOf } from '../../basics/texts';
import { partsByWhole } from '../../core/model/segments';
import { partsWithin } from '../../core/model/splitting';
import { type MeshModel, type ModelProgress, modelFilePattern } from '../../interchange/models/mesh-model';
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
      const model = await loadModel(name, bytes, (text) => {
        // A loader ends where it next reports, so that the later file need not wait for it.
        if (isOvertaken()) throw new Error('Another model was chosen.');
        show(text);
      });
      const seconds = ((performance.now() - startedAt) / 1000).toFixed(1);
      if (isOvertaken()) return;
      const isWanted = await mayTakeModel(opened, name, model);
      if (isOvertaken()) return;
      if (!isWanted) return setStatus('Model not loaded.');
      const { elements, links } = takeModel(name, model);
      const loaded = `Loaded ${name}: ${counted(elements, 'element')} in ${seconds} s. ${counted(links, 'existing link')} kept.`;
      setStatus(model.scaleNote ? `${loaded} ${model.scaleNote}` : loaded);
    } catch (error) {
      if (isOvertaken()) return;
      // The sentence is for the planner; whoever helps needs the cause behind it.
      console.error(error);
      setStatus(`Model load failed: ${messageOf(error)}`);
    }
  });
}

async function loadModel(name: string, bytes: Uint8Array, progress: ModelProgress): Promise<MeshModel> {
  const model = modelFilePattern.test(name)
    ? await (await import('../../interchange/models/meshes/load-mesh-model')).loadMeshModel(name, bytes, progress)
    : await (await import('../../interchange/models/ifc/load-ifc')).loadIfc(bytes, progress);
  await runInSteps((await import('../../interchange/models/main-box')).measureModel(model.objects));
  return model;
}

/**
 * Asks before the links and splits go whose elements the model lacks. The planner may have mistaken the file, and no undo
 * brings them back.
 */
async function mayTakeModel(openedBefore: number, name: string, { elements }: MeshModel): Promise<boolean> {
  const project = projectStore.getState();
  const kept = partsWithin(elements, project);
  const loss = lossOf([
    [project.links.length, kept.links.length, 'link'],
    [partsByWhole(project.segments).size, partsByWhole(kept.segments).size, 'split'],
  ]);
  if (loss === '') return true;
  const missing = `${name} lacks the elements of ${loss} that belong to ${project.modelFileName ?? 'the project'}.`;
  const question = [
    ...(project.opened === openedBefore ? [] : [`Another project was opened while ${name} was being read.`]),
    `${missing} This work would be lost, and cannot be brought back.`,
    'Load it all the same? Cancel keeps the model and its links.',
  ];
  return isLossConfirmed(question.join('\n\n'));
}

function takeModel(name: string, { elements, objects }: MeshModel): { elements: number; links: number } {
  projectStore.getState().setModel(elements, name, { objects });
  return { elements: elements.length, links: projectStore.getState().links.length };
}
