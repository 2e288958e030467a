import { openDB } from 'idb';
import { makeProjectFile } from '../src/interchange/project-file';
import { buildSampleProject } from '../src/interchange/samples/registry';
import { browserBackend } from '../src/storage/browser-backend';
import { makeLargeProject } from './large-project';
import { makeLargeXer } from './large-xer';
import { withResources } from './resources';

/** Stores so many projects of 1,000 activities in the application's database. This module is bundled to be run in the browser. */
export async function storeProjects(count: number): Promise<void> {
  const project = withResources(makeLargeProject(1000), 40);
  const schedule = { ...project, sourceXer: makeLargeXer(project).tables };
  await browserBackend().saveProject('0', makeProjectFile({ ...buildSampleProject('rc'), schedule }));
  // Copies of the record: packing each anew would take longer than all that is measured.
  const database = await openDB('vantrel-local');
  const record = await database.get('projects', '0');
  for (let copy = 1; copy < count; copy++) {
    const summary = { ...record.summary, id: `${copy}`, code: `P${copy}` };
    await database.put('projects', { ...record, summary }, summary.id);
  }
  database.close();
}
