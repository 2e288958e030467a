/*
 * Checks that one cell pasted from a list changes the activities just as typing the same text into
 * that cell does. The typed result is taken first as the expected one. The same text then goes
 * through the import of named rows, through a paste with titles and Activity IDs, and through a
 * paste by position from the focused cell. All of these work on the shared project store, so the
 * untouched project is put back before each of them.
 */
import { beforeEach, expect, test, vi } from 'vitest';
import { resultOf } from '../../basics/steps';
import { columnContext } from '../../core/fields/column-context';
import { columnsById } from '../../core/fields/columns';
import { importActivityRowsInSteps } from '../../core/fields/import-cells';
import { classicLayout } from '../../core/layouts/standard-layouts';
import { at, exampleProject } from '../../core/schedule/example-project.fixture';
import { findActivity } from '../../core/schedule/lookups';
import { configStore } from '../../state/config-store';
import { p6LayoutStore } from '../../state/p6-layout-store';
import { p6UiStore } from '../../state/p6-ui-store';
import { projectStore } from '../../state/project-store';
import { commitSchedule } from '../commit-schedule';
import { typeIntoCell } from './cells';
import { pasteCells } from './paste-cells';

vi.mock('../../platform/clipboard');
vi.stubGlobal('document', { hidden: true });

const [monday, friday] = [at('2026-03-02 08:00'), at('2026-03-06 17:00')];

const project = exampleProject({
  Begun: {
    status: 'in-progress',
    start: monday,
    finish: at('2026-03-11 17:00'),
    actualStart: monday,
    percentComplete: 40,
    physicalPercent: 30,
    remainingDurationHours: 24,
  },
  Done: {
    status: 'complete',
    start: monday,
    finish: friday,
    actualStart: monday,
    actualFinish: friday,
    percentComplete: 100,
    physicalPercent: 100,
    remainingDurationHours: 0,
  },
  Planned: { start: at('2026-03-09 08:00'), finish: at('2026-03-13 17:00') },
  Reached: {
    type: 'milestone',
    status: 'complete',
    hours: 0,
    start: monday,
    finish: monday,
    actualStart: monday,
    actualFinish: monday,
    percentComplete: 100,
  },
});
/**
 * The names stand in alphabetical order, which is also the order of the table that is sorted by
 * code. The paste by position relies on this, because its rows carry no code.
 */
const codes = project.activities.map(({ code }) => code);

const news = {
  od: '12',
  rd: '2',
  pct: '60',
  physicalPct: '50',
  actualStart: '03-Mar-26 10:00',
  actualFinish: '06-Mar-26 15:00',
};
const titles = Object.keys(news).map((id) => {
  const { label, ownTitle = label } = columnsById(project).get(id)!;
  return ownTitle;
});

const activities = () => projectStore.getState().schedule!.activities;

beforeEach(() => {
  configStore.getState().update({ mode: 'p6' });
  // The columns after the code follow the order of the keys above, so a block without titles that
  // starts at the first of them meets the right column in each place.
  const columns = ['code', ...Object.keys(news)].map((id) => ({ id }));
  p6LayoutStore.getState().open({ ...classicLayout, columns, groupBy: 'none', sort: [{ field: 'code' }] });
});

test.each(Object.entries(news))(
  'a list with nothing but one cell under %s does what typing that does',
  async (id, text) => {
    for (const code of codes) {
      projectStore.getState().setSchedule(project);
      const activity = findActivity(project.activities, `id-${code}`)!;
      typeIntoCell(activity, columnsById(project).get(id)!, text, columnContext(project));
      const typed = activities();

      // All cells but one are empty, and an empty cell must change nothing. For Done and rd, the
      // second row is empty, 2, and four more empty cells, while the other rows are empty
      // throughout.
      const rows = codes.map((one) => Object.keys(news).map((column) => (one === code && column === id ? text : '')));
      const header = ['Activity ID', ...titles];
      const list = rows.map((cells, place) => [codes[place], ...cells]);
      const imported = resultOf(importActivityRowsInSteps(project, header, list, { addNew: false }));
      projectStore.getState().setSchedule(project);
      commitSchedule(() => imported.schedule, 'Import');
      expect(activities()).toEqual(typed);

      projectStore.getState().setSchedule(project);
      await pasteCells([header, ...list].map((cells) => cells.join('\t')).join('\n'));
      expect(activities()).toEqual(typed);

      projectStore.getState().setSchedule(project);
      // Begun is the first row and od the first column after the code, so the block covers all
      // activities and all tested columns from there.
      projectStore.getState().setActivitySelection(new Set(['id-Begun']), 'id-Begun');
      p6UiStore.getState().setFocusField('od');
      await pasteCells(rows.map((cells) => cells.join('\t')).join('\n'));
      expect(activities()).toEqual(typed);
    }
  },
);
