/*
 * Checks when choosing another layout asks about changes to the current one, and what each answer
 * does to the current and the saved layouts. The layout store is the real one, while the questions
 * are mocked so that a test can set the answers beforehand. Every test starts from a saved layout
 * "Weekly" that equals the classic one, changes the store, calls chooseLayout and then reads the
 * store again.
 */
import { beforeEach, expect, test, vi } from 'vitest';
import type { P6Layout } from '../../core/layouts/layout';
import { classicLayout, standardLayouts } from '../../core/layouts/standard-layouts';
import { p6LayoutStore } from '../../state/p6-layout-store';
import { askBeforeLoss, askForText, askToSave } from '../../ui/dialogs/questions';
import { chooseLayout } from './choose-layout';

// The mocked questions answer undefined until they are given a value, so a test that reaches one
// must have an answer ready.
vi.mock('../../ui/dialogs/questions');

/**
 * Kept as a function because the state has to be read anew after each change.
 */
const layouts = p6LayoutStore.getState;
const critical = standardLayouts.find(({ name }) => name === 'Critical Path')!;
const savedGrouping = () => layouts().saved.map(({ name, groupBy }) => `${name} by ${groupBy}`);

// The order matters: the classic layout is opened before saving, or "Weekly" would be a copy of
// whatever the last test left open. The mocks are reset so that calls do not add up across tests.
// Unless a test says otherwise, changes are dropped and a replacement is agreed to.
beforeEach(() => {
  for (const { name } of layouts().saved) layouts().remove(name);
  layouts().open(classicLayout);
  layouts().saveAs('Weekly');
  vi.mocked(askToSave).mockReset().mockResolvedValue('drop');
  vi.mocked(askForText).mockReset();
  vi.mocked(askBeforeLoss).mockReset().mockResolvedValue(true);
});

test.each<[string, Partial<P6Layout>]>([
  ['nothing', {}],
  ['panes and the zoom', { zoom: 3, network: true, lower: 'none', lowerTab: 'codes', tableWidth: 500 }],
  ['what a dialog has only written down', { wbsPathLabels: false, sort: [{ field: 'start', desc: false }] }],
])('where %s has changed, another layout follows without a question', async (_, change) => {
  layouts().set(change);
  expect(await chooseLayout(critical)).toBe(true);
  expect(layouts().layout).toEqual(critical);
  expect(askToSave).not.toHaveBeenCalled();
});

// Here saveSizes does the keeping: the width of 200 is written as "Weekly" is left and is there
// again on the return.
test('the widths of a layout of one’s own are kept without a question', async () => {
  const columns = [{ id: 'code', width: 200 }, ...classicLayout.columns.slice(1)];
  layouts().set({ columns });
  await chooseLayout(critical);
  expect(await chooseLayout(layouts().saved[0])).toBe(true);
  expect(layouts().layout).toMatchObject({ name: 'Weekly', columns });
  expect(askToSave).not.toHaveBeenCalled();
});

// With null the planner stays: chooseLayout gives false and "Weekly" remains current, still saved
// by wbs.
test.each([
  ['save', 'Critical Path', 'Weekly by status'],
  ['drop', 'Critical Path', 'Weekly by wbs'],
  [null, 'Weekly', 'Weekly by wbs'],
] as const)('changes to a saved layout: with the answer %s, %s is shown', async (answer, shown, saved) => {
  vi.mocked(askToSave).mockResolvedValue(answer);
  layouts().set({ groupBy: 'status' });
  expect(await chooseLayout(critical)).toBe(answer !== null);
  expect(vi.mocked(askToSave).mock.calls).toEqual([['Save the changes to the layout "Weekly"?']]);
  expect([layouts().layout.name, ...savedGrouping()]).toEqual([shown, saved]);
});

test('a saved layout that is chosen again comes back with the changes that were just saved', async () => {
  vi.mocked(askToSave).mockResolvedValue('save');
  layouts().set({ groupBy: 'status' });
  // The argument is the saved layout as it was before the save. Opening that very object would
  // bring back the grouping by wbs, so this holds only if the layout is looked up again by name.
  await chooseLayout(layouts().saved[0]);
  expect(layouts().layout.groupBy).toBe('status');
});

// A free name is added, a taken one is replaced only on agreement, and no name at all saves
// nothing.
test.each([
  ['Mine', true, ['Weekly by wbs', 'Mine by status']],
  ['Weekly', true, ['Weekly by status']],
  ['Weekly', false, ['Weekly by wbs']],
  [null, true, ['Weekly by wbs']],
])('a changed built-in layout is saved under a new name: %s, replacing %s', async (name, replaces, saved) => {
  vi.mocked(askToSave).mockResolvedValue('save');
  vi.mocked(askForText).mockResolvedValue(name);
  vi.mocked(askBeforeLoss).mockResolvedValue(replaces);
  // "Weekly" is unchanged at this point, so this passes without a question and makes a built-in
  // layout the current one.
  await chooseLayout(classicLayout);
  layouts().set({ groupBy: 'status' });
  // Giving no name or refusing the replacement counts as staying, although the first answer was to
  // save.
  const isLeft = name !== null && replaces;
  expect(await chooseLayout(critical)).toBe(isLeft);
  expect([layouts().layout.name, savedGrouping()]).toEqual([isLeft ? critical.name : classicLayout.name, saved]);
});
