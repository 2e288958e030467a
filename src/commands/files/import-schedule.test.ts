/*
 * Runs schedule files and ready-made schedules through the import, and checks the open project and
 * the status line afterwards. The file picker and the questions are mocked, so a test chooses both
 * the file and the answers. The project store lives on from test to test, so those that depend on
 * what is open replace or clear it first.
 */
import { expect, test, vi } from 'vitest';
import { exampleProject } from '../../core/schedule/example-project.fixture';
import { mspXml } from '../../interchange/mspdi/example-file.fixture';
import { readMspXml } from '../../interchange/mspdi/read-schedule';
import { writeMspXml } from '../../interchange/mspdi/write-schedule';
import { bridgeTables, rows, xerText } from '../../interchange/xer/example-file.fixture';
import { openXerFile, readXerSchedule } from '../../interchange/xer/read-schedule';
import { exportXer } from '../../interchange/xer/write-schedule';
import { pickFile } from '../../platform/files';
import { configStore } from '../../state/config-store';
import { projectStore } from '../../state/project-store';
import { askToConfirm } from '../../ui/dialogs/questions';
import { runCommand } from '../command';
import { assignBaseline } from './assign-baseline';
import { applyImportedSchedule, importSchedule } from './import-schedule';
import { replaceProject } from './replace-project';

vi.mock('../../ui/dialogs/questions');
vi.mock('../../platform/files');
vi.stubGlobal('document', { hidden: true });

// The expected pair is the code of the open project afterwards and its number of activities. An
// empty BRIDGE file replaces TOWER and leaves 0, but with BRIDGE open expectActivities refuses it,
// and the 1 activity stays.
test.each([
  ['takes the place of', 'TOWER', importSchedule, ['BRIDGE', 0], 'Imported BRIDGE'],
  ['is no update of', 'BRIDGE', importSchedule, ['BRIDGE', 1], 'The file holds no tasks of BRIDGE.'],
  ['is no baseline of', 'TOWER', assignBaseline, ['TOWER', 1], 'The file holds no tasks of BRIDGE.'],
])('a file without activities %s the open project %s', async (_, projectCode, command, expected, status) => {
  replaceProject(exampleProject({ A: {} }, [], { projectCode }));
  const { TASK, ...withoutTasks } = bridgeTables;
  vi.mocked(pickFile).mockResolvedValue(new File([xerText(withoutTasks)], 'empty.xer'));
  await runCommand(command);
  const { schedule, status: said } = projectStore.getState();
  expect([schedule!.projectCode, schedule!.activities.length]).toEqual(expected);
  expect(said).toContain(status);
});

test.each([
  ['p6', '2 activities, 1 relationship, 0 resources. Data date 09-Mar-26.'],
  ['4d', '2 tasks, 1 relationship, 0 resources. Data date 09-Mar-26.'],
  ['msp', '2 tasks, 1 link, 0 resources. Status date 09-Mar-26.'],
] as const)('an import is told in the words of the %s layout', async (mode, told) => {
  const { update, config } = configStore.getState();
  update({ mode });
  await applyImportedSchedule(exampleProject({ A: {}, B: {} }, ['A FS B']));
  // The status was already written in the words of the tested layout, so the mode can go back
  // before the check. A failing check then leaves no changed layout to later tests.
  update({ mode: config.mode });
  expect(projectStore.getState().status).toContain(told);
});

test('an import and an update tell that the values of custom fields have no place here', async () => {
  // Of the three fields just the one with the value North counts; an empty or absent value does
  // not. That makes 1 for the single task and 2 for the two resources.
  const ExtendedAttribute = [{ FieldID: 1, Value: 'North' }, { FieldID: 2, Value: '' }, { FieldID: 3 }];
  const more = { Resources: { Resource: [1, 2].map((UID) => ({ UID, Name: 'Crew', ExtendedAttribute })) } };
  const file = new File([mspXml([{ UID: 1, ID: 1, Name: 'Dig', ExtendedAttribute }], more)], 'yard.xml');
  vi.mocked(pickFile).mockResolvedValue(file);
  vi.mocked(askToConfirm).mockReset().mockResolvedValue(true);
  // With nothing open the first round imports. The second finds that project open and, with the
  // yes, updates it. Each read fills a Map of its own, so the counts do not double.
  projectStore.setState({ schedule: null });
  for (const said of ['Imported MSP', 'Updated MSP']) {
    await runCommand(importSchedule);
    const { status } = projectStore.getState();
    expect(status).toContain(said);
    expect(status).toContain(
      'Its custom fields are neither shown nor written back: 1 value of tasks, 2 values of resources.',
    );
  }
});

test('an import and an update tell what P6 has of this project that is not shown, and exports keep it', async () => {
  // The third risk belongs to project 2, so 2 of 3 are told, and just one of the two notes counts.
  // The resource user field in the message is not from these tables but from bridgeTables.
  const unread = {
    PROJRISK: rows('risk_id|proj_id', '1|1', '2|1', '3|2'),
    PROJISSU: rows('issue_id|proj_id', '1|1'),
    FINDATES: rows('fin_dates_id', '1', '2'),
    TASKNOTE: rows('task_id|proj_id|task_notes', '1000|1|<p>Bring boots</p>', '1001|1|ï»¿'),
  };
  vi.mocked(pickFile).mockResolvedValue(new File([xerText({ ...bridgeTables, ...unread })], 'bridge.xer'));
  vi.mocked(askToConfirm).mockReset().mockResolvedValue(true);
  projectStore.setState({ schedule: null });
  for (const said of ['Imported BRIDGE', 'Updated BRIDGE']) {
    await runCommand(importSchedule);
    const { status, schedule } = projectStore.getState();
    expect(status).toContain(said);
    expect(status).toContain(
      'Not shown here, but kept for the export: 2 risks, 1 issue, 2 financial periods, 1 note to resources, 1 resource user field.',
    );
    // The export must hold these tables row for row, also the risk and the note that the status
    // line left out.
    expect(openXerFile(exportXer(schedule!).bytes)).toMatchObject(unread);
  }
});

test('an update that takes links from the model asks for them too, and a no keeps the project', async () => {
  const link = (activityId: string) => ({ elementId: 'wall', activityId, profileId: 'install' });
  const open = exampleProject({ A: {}, B: { id: '2' } });
  // The link to the deleted activity was lost before the update, so lossOfLinks leaves it out: of
  // the 2 working links, the one to B is lost.
  replaceProject(open, { links: [...open.activities.map(({ id }) => link(id)), link('deleted')] });
  const before = projectStore.getState();
  // The yes agrees to the update, the no then refuses the loss of the link. The order follows that
  // of the questions in applyImportedSchedule.
  const asked = vi.mocked(askToConfirm).mockReset().mockResolvedValueOnce(true).mockResolvedValueOnce(false);
  expect(await applyImportedSchedule(exampleProject({ A: {} }))).toBe(false);
  expect(asked.mock.lastCall?.[0]).toContain('The file lacks the tasks of 1 of 2 links.');
  expect(projectStore.getState()).toEqual({ ...before, status: 'Import cancelled.' });
});

test('what is edited while an update from Microsoft Project is worked out stays, and the status line tells of the work', async () => {
  const plan = readXerSchedule(openXerFile(exportXer(exampleProject({ A: {}, B: {} })).bytes));
  replaceProject(plan);
  vi.mocked(askToConfirm).mockReset().mockResolvedValue(true);
  const [dig, pour] = plan.activities;
  const edited = { ...plan, activities: [{ ...dig, codes: { Area: 'North' } }, pour] };
  // Makes an edit in the middle of the update, once its progress text shows. It unsubscribes
  // before setSchedule, since that change notifies the listeners again while the status may still
  // be the same.
  const stop = projectStore.subscribe(({ status }) => {
    if (status !== 'Updating EX…') return;
    stop();
    projectStore.getState().setSchedule(edited);
  });
  await applyImportedSchedule(readMspXml(writeMspXml(plan)));
  expect(projectStore.getState().status).toContain('Updated EX');
  // The code was not in the plan that the update was worked out from. It survives because
  // applyImportedSchedule reads the open schedule again at the end and applies the update to that.
  expect(projectStore.getState().schedule!.activities[0].codes).toEqual({ Area: 'North' });
});
