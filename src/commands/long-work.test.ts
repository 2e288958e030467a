/*
 * Runs saving, importing and CSV export on the real project store, with a mock in place of the
 * last step of saving and of the dialogs. Commands are started without being awaited, so that an
 * edit falls in while they are at work, and are awaited after it. What was written is then read
 * back from the blobs that the mock received, and what was said from the status line.
 */
import { beforeEach, expect, test, vi } from 'vitest';
import { exampleProject } from '../core/schedule/example-project.fixture';
import { exampleXer } from '../interchange/xer/example-file.fixture';
import { saveBlob } from '../platform/files';
import { projectStore } from '../state/project-store';
import { askBeforeLoss, askForText } from '../ui/dialogs/questions';
import { exportCsv } from './files/export-schedule';
import { importScheduleBytes } from './files/import-schedule';
import { saveProjectFile } from './files/project-file';
import { replaceProject } from './files/replace-project';
import { announceWork } from './long-work';
import { runSchedule } from './run-schedule';

// The rest of the module stays real. The calls of this one mock hold the blobs, so their number is
// the number of files.
vi.mock('../platform/files', async (original) => ({ ...(await original()), saveBlob: vi.fn() }));
vi.mock('../ui/dialogs/questions');
vi.stubGlobal('document', { hidden: false });
vi.stubGlobal('requestAnimationFrame', setTimeout);

const project = projectStore.getState;
const rename = (name: string) => project().updateActivity('id-A', { name });
const importExample = () => importScheduleBytes('a.xer', new TextEncoder().encode(exampleXer));
const files = () => Promise.all(vi.mocked(saveBlob).mock.calls.map(([, blob]) => (blob as Blob).text()));
const savedNames = async () => (await files()).map((text) => JSON.parse(text).schedule.activities[0].name);

// Without the reset, the files of one test would be counted in the next.
beforeEach(() => {
  vi.resetAllMocks();
  replaceProject(exampleProject({ A: { name: 'Dig' } }));
});

// Five saves make three files. The two of Dig share one, the two of Pour share another, and the
// last writes Pour once more, because no save is under way that it could join.
test('saving again during a save makes another file only of another state', async () => {
  const saves = [saveProjectFile.run(), saveProjectFile.run()];
  rename('Pour');
  await Promise.all([...saves, saveProjectFile.run(), saveProjectFile.run()]);
  expect(project().status).toBe('Project saved.');
  await saveProjectFile.run();
  expect(await savedNames()).toEqual(['Dig', 'Pour', 'Pour']);
});

test.each([saveProjectFile, exportCsv])(
  '$label says that an edit made meanwhile is not in the file',
  async ({ run }) => {
    const writing = run();
    rename('Pour');
    await writing;
    expect(await files()).toEqual([expect.stringContaining('Dig')]);
    expect(project().status).toMatch(/Changes made meanwhile are not in the file\.$/);
  },
);

test('a file that the browser has no room for is not reported as saved', async () => {
  // Fails once only, so that the second save shows that a failure does not stand in the way of the
  // next one. A single file in the end means that the failed save handed none over.
  vi.spyOn(Blob.prototype, 'arrayBuffer').mockRejectedValueOnce(new Error('NotReadableError'));
  await expect(saveProjectFile.run()).rejects.toThrow('no room');
  await saveProjectFile.run();
  expect(await savedNames()).toEqual(['Dig']);
});

test('an edit made during an import is given up only with consent, and can be saved meanwhile', async () => {
  vi.mocked(askForText).mockResolvedValue('1');
  vi.mocked(askBeforeLoss).mockResolvedValue(false);
  const refused = importExample();
  // Falls between the start and the end of the import, so there is something to lose when the
  // import is ready to replace the project.
  rename('Pour');
  await refused;
  expect(project()).toMatchObject({ status: 'Import cancelled.', schedule: { activities: [{ name: 'Pour' }] } });

  vi.mocked(askBeforeLoss).mockResolvedValue(true);
  const accepted = importExample();
  rename('Cure');
  // The save is asked for while the import is under way, and still writes Cure, because it takes
  // the project as it was when asked. The store ends with the imported one.
  await Promise.all([accepted, saveProjectFile.run()]);
  expect(project().schedule?.sourceFormat).toBe('xer');
  expect(await savedNames()).toEqual(['Cure']);
});

test('works take turns, also after a failure, and what is reported meanwhile stays in view', async () => {
  const seen: string[] = [];
  const first = announceWork('First…', async () => {
    seen.push(project().status);
    runSchedule();
    throw new Error('No room');
  });
  const second = announceWork('Second…', async () => void seen.push(project().status));
  await expect(first).rejects.toThrow('No room');
  await second;
  // The second text carries the result of the run behind it, since that was neither progress nor
  // the status known when the second work was announced.
  expect(seen).toEqual(['First…', expect.stringMatching(/^Second… · Scheduled: finish/)]);
});
