import { expect, test, vi } from 'vitest';
import { exampleProject } from '../../core/schedule/example-project.fixture';
import { bridgeTables, xerText } from '../../interchange/xer/example-file.fixture';
import { pickFile } from '../../platform/files';
import { projectStore } from '../../state/project-store';
import { runCommand } from '../command';
import { assignBaseline } from './assign-baseline';
import { importSchedule } from './import-schedule';
import { replaceProject } from './replace-project';

vi.mock('../../ui/dialogs/questions');
vi.mock('../../platform/files');
vi.stubGlobal('document', { hidden: true });

test.each([
  ['takes the place of', 'TOWER', importSchedule, ['BRIDGE', 0], 'Imported BRIDGE'],
  ['is no update of', 'BRIDGE', importSchedule, ['BRIDGE', 1], 'The file holds no activities of BRIDGE.'],
  ['is no baseline of', 'TOWER', assignBaseline, ['TOWER', 1], 'The file holds no activities of BRIDGE.'],
])('a file without activities %s the open project %s', async (_, projectCode, command, expected, status) => {
  replaceProject(exampleProject({ A: {} }, [], { projectCode }));
  const { TASK, ...withoutTasks } = bridgeTables;
  vi.mocked(pickFile).mockResolvedValue(new File([xerText(withoutTasks)], 'empty.xer'));
  await runCommand(command);
  const { schedule, status: said } = projectStore.getState();
  expect([schedule!.projectCode, schedule!.activities.length]).toEqual(expected);
  expect(said).toContain(status);
});
