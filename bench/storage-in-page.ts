import { openDB } from 'idb';
import { makeProjectFile } from '../src/interchange/project-file';
import { buildSampleProject } from '../src/interchange/samples/registry';
import { browserBackend } from '../src/storage/browser-backend';
import { makeLargeXer } from './large-xer';
import type { Figures } from './measure';
import { resourcedProject } from './projects';

/** The milliseconds of listing 200 large projects and of reading one. This module is bundled to be run in the browser. */
export async function listAndOpen(): Promise<Figures> {
  const backend = browserBackend('listing');
  const schedule = { ...resourcedProject(), sourceXer: makeLargeXer(resourcedProject()).tables };
  await backend.saveProject('0', makeProjectFile({ ...buildSampleProject('rc'), schedule }));
  // Copies of the record: saving it 199 times more would take minutes.
  const database = await openDB('listing');
  const record = await database.get('projects', '0');
  for (let copy = 1; copy < 200; copy++) await database.put('projects', record, String(copy));

  const start = performance.now();
  const { length } = await backend.listProjects();
  const listed = performance.now();
  if (length !== 200) throw new Error(`${length} projects are listed.`);
  await backend.getProject('199');
  return { subject: listed - start, yardstick: performance.now() - listed };
}
