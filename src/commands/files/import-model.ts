import { Box } from 'lucide-react';
import { messageOf } from '../../basics/errors';
import { counted } from '../../basics/texts';
import { type MeshModel, type ModelProgress, modelFilePattern } from '../../interchange/models/mesh-model';
import { pickFile } from '../../platform/files';
import { projectStore } from '../../state/project-store';
import { askToConfirm } from '../../ui/dialogs/questions';
import type { Command } from '../command';
import { announceWork } from '../long-work';

export const importModel: Command = {
  label: 'Import 3D model…',
  icon: Box,
  action: 'Model load',
  run: async () => {
    const file = await pickFile('.ifc,.glb,.gltf,.obj,.stl,.fbx');
    if (file) await importIfcBytes(file.name, new Uint8Array(await file.arrayBuffer()));
  },
};

/** How many loads have been asked for. Only the last of them counts. */
let loadsAsked = 0;

/** Loads an IFC or mesh file in the place of the present model. Whatever goes wrong, that model and its links stay. */
export function importIfcBytes(name: string, bytes: Uint8Array): Promise<void> {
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
      if (!(await mayTakeModel(opened, name))) return setStatus('Model not loaded.');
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
  if (modelFilePattern.test(name)) {
    return (await import('../../interchange/models/meshes/load-mesh-model')).loadMeshModel(name, bytes, progress);
  }
  return (await import('../../interchange/models/ifc/load-ifc')).loadIfc(bytes, progress);
}

/** The model was chosen for the project that was open then. One opened since gives up its links only with consent. */
async function mayTakeModel(openedBefore: number, name: string): Promise<boolean> {
  const { opened, links, segments } = projectStore.getState();
  if (opened === openedBefore || links.length + segments.length === 0) return true;
  return askToConfirm(
    [
      `Another project was opened while ${name} was being read.`,
      'Load the model into it? Its links to elements that the model lacks are lost. Cancel keeps the project as it is.',
    ].join('\n\n'),
  );
}

function takeModel(name: string, { elements, objects }: MeshModel): { elements: number; links: number } {
  projectStore.getState().setModel(elements, name, { objects });
  // Only the store's elements include the parts of those that are split.
  const { elements: present, links, setLinks } = projectStore.getState();
  const ids = new Set(present.map((element) => element.id));
  const kept = links.filter((link) => ids.has(link.elementId));
  if (kept.length < links.length) setLinks(kept);
  return { elements: elements.length, links: kept.length };
}
