/*
 * Checks which project code and name the open plan bears after a series of imports, depending on
 * whether a file, a rename or a start in the program gave them. Short texts become plans, which
 * are written as real XER or XML bytes and read back through the import, so writer and reader are
 * tested together. The open plan lives in one shared store, which is emptied before each test, and
 * the mocked questions are answered with yes.
 */
import { beforeEach, expect, test, vi } from 'vitest';
import { exampleProject } from '../../core/schedule/example-project.fixture';
import type { Schedule } from '../../core/schedule/schedule';
import { writeMspXml } from '../../interchange/mspdi/write-schedule';
import { exportXer } from '../../interchange/xer/write-schedule';
import { projectStore } from '../../state/project-store';
import { askBeforeLoss, askToConfirm } from '../../ui/dialogs/questions';
import { enterMemoryPlace } from '../database/memory-place.fixture';
import { createReflection, mergeOpenReflection } from '../database/reflections';
import { importScheduleBytes } from './import-schedule';
import { openProjectFromBackend } from './open-from-backend';
import { replaceProject } from './replace-project';
import { saveProjectToBackend } from './save-to-backend';

vi.mock('../../ui/dialogs/questions');
vi.stubGlobal('document', { hidden: true });

type Format = 'xer' | 'xml';

/**
 * Holds only after a plan was taken or begun, since the store starts each test with null.
 */
const open = () => projectStore.getState().schedule!;
const namesOf = ({ projectCode, projectName }: Schedule) => `${projectCode}, ${projectName}`;

/** A plan that is called as a text such as "T-1, Tower" says. */
function called(names: string): Schedule {
  // The text must hold ", " exactly once: "Copy of MINE, My tower" gives the code "Copy of MINE"
  // and the name "My tower", and a third piece would be lost.
  const [projectCode, projectName] = names.split(', ');
  return exampleProject({ A: {}, B: {} }, [], { projectCode, projectName });
}

function take(format: Format, names: string): Promise<void> {
  const plan = called(names);
  // The XML writer returns text that has to be encoded, while the XER writer returns its bytes in
  // a result object.
  const bytes = format === 'xml' ? new TextEncoder().encode(writeMspXml(plan)) : exportXer(plan).bytes;
  return importScheduleBytes(`plan.${format}`, bytes);
}

function rename(names: string): void {
  const { projectCode, projectName } = called(names);
  // The plan built from the text only serves to split it; the open schedule keeps everything but
  // its code and name.
  projectStore.getState().commit({ ...open(), projectCode, projectName }, 'Rename');
}

/** How often an update was told to be one from another project, perhaps. */
const warnings = () =>
  vi.mocked(askBeforeLoss).mock.calls.filter(([question]) => question.startsWith('Update ')).length;

// The reset also wipes the recorded calls, which warnings() counts, and the answers, so consent
// has to be given after it.
beforeEach(() => {
  vi.resetAllMocks();
  vi.mocked(askToConfirm).mockResolvedValue(true);
  vi.mocked(askBeforeLoss).mockResolvedValue(true);
  projectStore.setState({ schedule: null });
});

// Code and name are judged apart. After a rename to "MINE, Tower" the code is the user's and
// stays, while the name is still the file's and follows it, which ends in "MINE, Tower 3".
test.each<[Format, string, string, string]>([
  ['xer', 'T-1, Tower', 'T-3, Tower 3', 'its files'],
  ['xml', 'T-1, Tower', 'T-3, Tower 3', 'its files'],
  ['xer', 'MINE, My tower', 'MINE, My tower', 'here'],
  ['xml', 'MINE, My tower', 'MINE, My tower', 'here'],
  ['xer', 'MINE, Tower', 'MINE, Tower 3', 'here and its files'],
  ['xml', 'T-1, My tower', 'T-3, My tower', 'here and its files'],
])('a plan from an %s file that is called %s is later called %s, as by %s', async (format, here, later) => {
  await take(format, 'T-1, Tower');
  rename(here);
  // An export comes back first.
  for (const names of [here, 'T-1, Tower', 'T-1, Tower 2', 'T-3, Tower 3']) await take(format, names);
  expect(namesOf(open())).toBe(later);
  // Only the last issue has nothing in common with the one before.
  expect(warnings()).toBe(1);
});

test.each<[string, () => Promise<void> | void]>([
  ['was begun here', () => replaceProject(called('MINE, My tower'))],
  ['came from P6', () => take('xer', 'MINE, My tower')],
])('a plan that %s keeps its names, whatever files of Microsoft Project are called', async (_, begin) => {
  await begin();
  for (const names of ['MINE, My tower', 'Copy of MINE, My tower', 'House, Sent by Ann', 'House, Sent by Ann']) {
    await take('xml', names);
    expect(namesOf(open())).toBe('MINE, My tower');
  }
  // Four files cause one warning: the third shares neither code nor name with the second, and the
  // fourth repeats the third.
  expect(warnings()).toBe(1);
});

test.each<Format>(['xer', 'xml'])(
  'a plan that was begun here keeps its names once an %s file had them',
  async (format) => {
    replaceProject(called('MINE, My tower'));
    // The first file bears the names the plan already has. If that made them the file's names,
    // "T-1, Tower" would replace them next.
    for (const names of ['MINE, My tower', 'T-1, Tower', 'T-2, Tower 2']) await take(format, names);
    expect(namesOf(open())).toBe('MINE, My tower');
  },
);

test.each<[Format, string, string]>([
  ['xer', 'T-1, Tower', 'T-2, Tower 2'],
  ['xml', 'T-1, Tower', 'T-2, Tower 2'],
  ['xer', 'MINE, My tower', 'MINE, My tower'],
])(
  'a copy from an %s file and its source, %s, never get the names of each other, and that is called %s by its next file',
  async (...row) => {
    const [format, here, later] = row;
    await take(format, 'T-1, Tower');
    rename(here);
    const place = enterMemoryPlace({ source: open() });
    await createReflection('source');
    // The first id is the source's, the second the copy's.
    const [, copy] = place.ids();
    await openProjectFromBackend(copy);
    const names = namesOf(open());
    // The copy gets its own export, two issues of the source's file and its own export again, and
    // must keep its names through all four.
    for (const issue of [names, 'T-1, Tower', 'T-2, Tower 2', names]) {
      await take(format, issue);
      // The status is compared too, so that an import which did not update the copy cannot pass
      // merely because the names stayed.
      expect([namesOf(open()), projectStore.getState().status]).toEqual([
        names,
        expect.stringMatching(/^Updated .*-R:/),
      ]);
    }
    await saveProjectToBackend();
    await mergeOpenReflection();
    expect(namesOf(place.schedule('source'))).toBe(here);
    await openProjectFromBackend('source');
    // A file with the copy's names reaches the source after the merge and must not rename it. The
    // next file does, unless the user had chosen the source's names, as in the third row.
    await take(format, names);
    expect(namesOf(open())).toBe(here);
    await take(format, 'T-2, Tower 2');
    expect(namesOf(open())).toBe(later);
  },
);
