import 'fake-indexeddb/auto';
import { expect, it } from 'vitest';
import { makeId } from '../basics/ids';
import { headerRow } from '../interchange/xer/tables';
import { browserBackend } from './browser-backend';
import { describeContract, projectNamed } from './contract.fixture';

describeContract('the database of the browser', async () => {
  const name = makeId('test');
  return [browserBackend(name), browserBackend(name)];
});

it('reads a schedule without the tables of its file, unless an earlier build has read these', async () => {
  const backend = browserBackend(makeId('test'));
  const project = projectNamed('P');
  const today = { ERMHDR: [headerRow()], TASK: [] };
  for (const [sourceXer, read] of [
    [today, null],
    [{ TASK: [] }, { TASK: [] }],
  ]) {
    await backend.saveProject('p', { ...project, schedule: { ...project.schedule!, sourceXer } });
    expect(await backend.getSchedule!('p')).toEqual({ ...project.schedule, sourceXer: read });
  }
  expect(await backend.getSchedule!('none')).toBeNull();
});
