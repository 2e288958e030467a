/*
 * Checks when the user is asked to save before something is made of stored projects, and how a
 * save already under way affects that. Each test starts with projects a and b open together from a
 * place in memory, while c is only stored there. The dialogs are mocked, so a test sets the user's
 * answer and sees from the mock or the result whether the question came.
 */
import { beforeEach, expect, test, vi } from 'vitest';
import { exampleProject } from '../../core/schedule/example-project.fixture';
import { projectStore } from '../../state/project-store';
import { askBeforeLoss, askToSave } from '../../ui/dialogs/questions';
import { enterMemoryPlace } from '../database/memory-place.fixture';
import { openProjectsTogether } from '../database/open-together';
import { maySaveFirst } from './save-first';
import { saveProjectToBackend } from './save-to-backend';

vi.mock('../../ui/dialogs/questions');
vi.stubGlobal('document', { hidden: true });

const example = (projectCode: string, projectName = '') => exampleProject({ X: {} }, [], { projectCode, projectName });
/**
 * Edits the activity of project a: while several projects are open, its id carries the prefix
 * `p1~`.
 */
const editFirst = () => projectStore.getState().updateActivity('p1~id-X', { name: 'Dig' });
let place: ReturnType<typeof enterMemoryPlace>;

beforeEach(async () => {
  vi.resetAllMocks();
  vi.mocked(askBeforeLoss).mockResolvedValue(true);
  place = enterMemoryPlace({ a: example('A'), b: example('B'), c: example('C') });
  await openProjectsTogether(['a', 'b']);
});

test.each<[string[] | 'all', boolean]>([
  [['c', 'b'], true],
  ['all', true],
  [['c'], false],
])('what is made of %j asks for unsaved work on two open projects, a and b: %s', async (ids, asks) => {
  expect(await maySaveFirst(ids, 'The report')).toBe(true);
  expect(askToSave).not.toHaveBeenCalled();
  editFirst();
  // Null stands for a user who calls it off, so the result is false exactly where the question is
  // asked.
  vi.mocked(askToSave).mockResolvedValue(null);
  expect(await maySaveFirst(ids, 'The report')).toBe(!asks);
});

test('a save under way is waited for, and asked about again if it fails', async () => {
  editFirst();
  // Not awaited, so that the save is still running when `maySaveFirst` begins. That waits for its
  // end, finds nothing unsaved and asks nothing.
  void saveProjectToBackend();
  expect(await maySaveFirst(['a'], 'The report')).toBe(true);
  expect(place.schedule('a').activities[0].name).toBe('Dig');
  expect(askToSave).not.toHaveBeenCalled();

  projectStore.getState().updateActivity('p1~id-X', { name: 'Pour' });
  // Stores another version of a in the meantime, so the save started next meets a conflict.
  place.save('a', example('A', 'by Ann'));
  // The rejection is swallowed here, or it would fail the run as unhandled. The edit stays
  // unsaved, so the question comes, and the second save fails with the error expected below.
  saveProjectToBackend().catch(() => {});
  vi.mocked(askToSave).mockResolvedValue('save');
  await expect(maySaveFirst(['a'], 'The report')).rejects.toThrow('Ann was first');
});
