/*
 * Changes the real project and interface stores, then reads the rows, columns and context of the
 * task sheet straight from their getters, without rendering anything. Each test begins with the
 * task Survey outside the summary task Ground, and Dig under it. Contents are compared by names or
 * keys, while `toBe` checks that an unchanged result is the very same array.
 */
import { beforeEach, expect, test } from 'vitest';
import { exampleProject } from '../core/schedule/example-project.fixture';
import { mspUiStore } from './msp-ui-store';
import { projectStore } from './project-store';
import { sheetColumns, sheetContext, sheetRows } from './task-sheet';

/**
 * A summary task's row has no `a`, so its own name is used.
 */
const names = () => sheetRows().map(({ a, name }) => a?.name ?? name);
const { set } = mspUiStore.getState();

beforeEach(() => {
  const wbs = [{ id: 'S', parentId: null, code: 'S', name: 'Ground', seq: 0 }];
  const activities = { A10: { name: 'Survey' }, A20: { name: 'Dig', wbsId: 'S' } };
  projectStore.getState().setSchedule(exampleProject(activities, [], { wbs }));
  // The search text lives in the project store, so resetting the interface store would leave it in
  // place.
  projectStore.getState().setGanttFilter({ text: '' });
  mspUiStore.setState(mspUiStore.getInitialState());
});

test('the rows are the same list until something changes them', () => {
  const rows = sheetRows();
  // Selection, scale and highlight are not among the row options, but the closed summary tasks
  // are.
  projectStore.getState().selectActivity('id-A10');
  set({ pxPerDay: 24, highlight: 'critical' });
  expect(sheetRows()).toBe(rows);
  projectStore.getState().toggleWbs('S');
  expect(names()).toEqual(['Survey', 'Ground']);
});

test('the search finds tasks by their name or Activity ID and leaves the summary tasks', () => {
  projectStore.getState().setGanttFilter({ text: ' a20' });
  expect(names()).toEqual(['Ground', 'Dig']);
  projectStore.getState().setGanttFilter({ text: 'nothing' });
  expect(names()).toEqual(['Ground']);
});

test('an applied custom filter counts while it exists', () => {
  const rows = [{ join: 'and', field: 'name', test: 'eq', value: 'dig' } as const];
  set({ customFilters: [{ name: 'Digging', rows }], customFilter: 'Digging' });
  expect(names()).toEqual(['Ground', 'Dig']);
  // The name "Digging" stays applied, but no filter bears it now, so nothing is filtered.
  set({ customFilters: [] });
  expect(names()).toEqual(['Survey', 'Ground', 'Dig']);
});

test('the columns are those of the table; beside a baseline, the entry table has no indicators', () => {
  const keys = () => sheetColumns().map(({ key }) => key);
  expect(keys().slice(0, 3)).toEqual(['id', 'ind', 'mode']);
  set({ view: 'tracking', extraCols: { entry: ['gone', 'cost'] } });
  expect([...keys().slice(0, 2), keys().at(-1)]).toEqual(['id', 'mode', 'cost']);
});

test('the column of a custom field is there while the project has the field', () => {
  set({ extraCols: { entry: ['udf:Zone', 'cost'] } });
  expect(sheetColumns().at(-2)?.key).toBe('res');
  const { schedule, commit } = projectStore.getState();
  commit({ ...schedule!, udfDefs: [{ name: 'Zone', type: 'text' }] }, 'Add Zone');
  const columns = sheetColumns();
  expect(columns.at(-2)?.key).toBe('udf:Zone');
  // The edit makes a new schedule and the columns are worked out again; being equal, the former
  // array is returned.
  projectStore.getState().updateActivity('id-A10', { name: 'Measure' });
  expect(sheetColumns()).toBe(columns);
});

test('without a project there is nothing', () => {
  projectStore.getState().setSchedule(null);
  expect([sheetRows(), sheetContext()]).toEqual([[], null]);
});
