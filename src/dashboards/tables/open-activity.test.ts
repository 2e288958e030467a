/*
 * Clicks an activity as a dashboard table would and checks where the project store ends up. Each
 * click first lays out the same start: the open project, the dashboards view and three collapsed
 * bands. It then calls openActivityFromWidget with the schedule that the widget shows, which may
 * differ from the open one, and returns the state left behind.
 */
import { expect, test, vi } from 'vitest';
import { exampleProject } from '../../core/schedule/example-project.fixture';
import type { Schedule } from '../../core/schedule/schedule';
import { configStore } from '../../state/config-store';
import { p6UiStore } from '../../state/p6-ui-store';
import { projectStore } from '../../state/project-store';
import { reportsStore } from '../state/reports-store';
import { openActivityFromWidget } from './open-activity';

vi.stubGlobal('window', new EventTarget());

const open = exampleProject({ A100: { wbsId: 'below' }, A200: {} }, [], {
  wbs: [wbsNode('top', null), wbsNode('below', 'top'), wbsNode('other', null)],
});

function wbsNode(id: string, parentId: string | null): Schedule['wbs'][number] {
  return { id, parentId, code: id, name: id, seq: 0 };
}

function click(schedule: Schedule, activityId: string, findText = '') {
  projectStore.getState().setSchedule(open);
  projectStore.getState().setGanttFilter({ text: findText });
  projectStore.setState({ view: 'dashboards', leftTab: 'cost', collapsedWbs: new Set(['top', 'below', 'other']) });
  openActivityFromWidget(schedule, activityId);
  return projectStore.getState();
}

test('an activity of the open project is selected in the schedule, whose bands above it are opened', () => {
  configStore.getState().update({ mode: '4d' });
  // This schedule is built anew and is not the open object, so the activity must be recognised by
  // what the two share. A100 lies in below, under top: both bands open, and other stays collapsed.
  expect(click(exampleProject({ A100: {} }), 'id-A100')).toMatchObject({
    selectedActivity: 'id-A100',
    view: 'workspace',
    leftTab: 'gantt',
    collapsedWbs: new Set(['other']),
  });
});

test('in the P6 layout, its Activities window comes to the front', () => {
  configStore.getState().update({ mode: 'p6' });
  // Something else has to be in front first, or the switch would prove nothing.
  p6UiStore.getState().show('resources');
  expect(click(open, 'id-A200')).toMatchObject({ selectedActivity: 'id-A200', view: 'workspace' });
  expect(p6UiStore.getState().window).toBe('activities');
});

test.each(['4d', 'p6'] as const)(
  'the status line of the %s layout tells of an activity that a filter hides',
  (mode) => {
    configStore.getState().update({ mode });
    // The filter lets A100 through and hides A200, which is selected all the same.
    const { selectedActivity, status } = click(open, 'id-A200', 'A100');
    expect(selectedActivity).toBe('id-A200');
    expect(status).toMatch(/^A200 is selected, but the current filter/);
  },
);

// In the second row the project id and activity id agree, and only the code, X1 instead of A100,
// gives the mismatch away.
test.each([
  ['of a project with another id', exampleProject({ A100: {} }, [], { projectId: '2' }), 'id-A100'],
  ['of an unrelated project under the same id', exampleProject({ A100: { code: 'X1' } }), 'id-A100'],
  ['that the open project has no more', exampleProject({ A900: {} }), 'id-A900'],
])('an activity %s stays where it is, and the page says so too', (_, schedule, activityId) => {
  const { selectedActivity, view, status } = click(schedule, activityId);
  expect({ selectedActivity, view }).toEqual({ selectedActivity: null, view: 'dashboards' });
  expect(status).toBe('That activity belongs to another project: open the project first, then click it again.');
  expect(reportsStore.getState().message).toEqual({ text: status, tone: 'failed' });
});
