import 'fake-indexeddb/auto';
import { expect, it } from 'vitest';
import { makeId } from '../basics/ids';
import { browserBackend } from './browser-backend';
import { describeContract, projectNamed } from './contract.fixture';

describeContract('the database of the browser', async () => {
  const name = makeId('test');
  return [browserBackend(name), browserBackend(name)];
});

it('reads a schedule without the tables of its file', async () => {
  const backend = browserBackend(makeId('test'));
  const project = projectNamed('P');
  await backend.saveProject('p', { ...project, schedule: { ...project.schedule!, sourceXer: { TASK: [] } } });
  expect(await backend.getSchedule!('p')).toEqual({ ...project.schedule, sourceXer: null });
  expect(await backend.getSchedule!('none')).toBeNull();
});
