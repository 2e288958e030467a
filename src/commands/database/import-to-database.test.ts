/*
 * Runs whole imports against a storage place in memory, while the file picker and the questions to
 * the user are mocked. Each test sets what the user picks and answers, calls importToDatabase,
 * then compares what the place holds with what the project store has open. A project with the code
 * OPEN is there before each test, which shows whether it was replaced.
 */
import { beforeEach, expect, test, vi } from 'vitest';
import { exampleProject } from '../../core/schedule/example-project.fixture';
import { exampleTables, xerText } from '../../interchange/xer/example-file.fixture';
import { pickFile } from '../../platform/files';
import { projectStore } from '../../state/project-store';
import { askBeforeLoss, askForText } from '../../ui/dialogs/questions';
import { replaceProject } from '../files/replace-project';
import { importToDatabase } from './import-to-database';
import { enterMemoryPlace } from './memory-place.fixture';

vi.mock('../../ui/dialogs/questions');
vi.mock('../../platform/files');
vi.stubGlobal('document', { hidden: true });

const project = projectStore.getState;
const choose = (text: string | null) =>
  vi.mocked(pickFile).mockResolvedValue(text === null ? null : new File([text], 'site.xer'));

beforeEach(() => {
  // Answers set by one test would otherwise carry over into the next, since the mocks belong to
  // the whole module.
  vi.resetAllMocks();
  replaceProject(exampleProject({ A: {} }, [], { projectCode: 'OPEN' }));
});

test('the chosen project of a file is filed, stored as a new one and open', async () => {
  const place = enterMemoryPlace();
  choose(xerText(exampleTables));
  // The file holds two projects, and the answer is the number of one: 1 is BRIDGE, 2 is ROAD.
  vi.mocked(askForText).mockResolvedValue('2');
  expect(await importToDatabase(['ENT | Enterprise', 'CIV'])).toBe(true);
  const [id] = place.ids();
  expect(place.schedule(id)).toMatchObject({ projectCode: 'ROAD', eps: ['ENT | Enterprise', 'CIV'] });
  const saved = 'Saved ROAD to Site office (version 1).';
  const notShown = 'Not shown here, but kept for the export: 1 resource user field.';
  expect(project()).toMatchObject({ copies: [{ id }], status: `${saved} ${notShown}` });
});

test('nothing is stored, and the open project stays, unless a project is read and wanted', async () => {
  const place = enterMemoryPlace();
  choose(null);
  expect(await importToDatabase([])).toBe(false);
  choose(xerText(exampleTables));
  vi.mocked(askForText).mockResolvedValue(null);
  expect(await importToDatabase([])).toBe(false);
  // This has to come before the wrong answer below, because a failed import leaves its message in
  // the status.
  expect(project().status).toBe('');
  vi.mocked(askForText).mockResolvedValue('ROAD 2');
  await expect(importToDatabase([])).rejects.toThrow(
    '"ROAD 2" is no project of the file: they are numbered from 1 to 2.',
  );
  // The edit lands after the import has noted the state of the open project and before it asks
  // whether it may replace it.
  vi.mocked(askForText).mockImplementation(async () => {
    project().updateActivity('id-A', { name: 'Edited while reading' });
    return '1';
  });
  // The first refusal makes the import return false. Later questions are granted, as a refusal
  // would end the last import with false before the unreadable file could make it reject.
  vi.mocked(askBeforeLoss).mockResolvedValueOnce(false).mockResolvedValue(true);
  expect(await importToDatabase([])).toBe(false);
  choose('no schedule');
  await expect(importToDatabase([])).rejects.toThrow();
  expect(project()).toMatchObject({ busy: false, schedule: { projectCode: 'OPEN' } });
  expect(place.ids()).toEqual([]);
});

test('a project that cannot be stored stays open, and the failure reaches the caller', async () => {
  const place = enterMemoryPlace();
  place.backend.saveProject = () => Promise.reject(new Error('The disk is full.'));
  choose(xerText(exampleTables));
  vi.mocked(askForText).mockResolvedValue('1');
  await expect(importToDatabase([])).rejects.toThrow('The disk is full.');
  // Storing comes after replacing, so BRIDGE is open although no copy of it is stored.
  expect(project()).toMatchObject({ copies: [], schedule: { projectCode: 'BRIDGE', eps: [] } });
});
