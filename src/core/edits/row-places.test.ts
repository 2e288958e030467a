/*
 * Checks that outline rows keep their order through edits of dates, moves and changes of WBS
 * element. A row without a seq stands by its dates, so withKeptRows and withMovedRows first turn
 * the order shown into stored places. With several projects merged, ids carry a prefix such as
 * "p1~", and only the projects concerned get places.
 */
import { expect, test } from 'vitest';
import { mergeProjects } from '../merged-projects/merge';
import { at, exampleProject } from '../schedule/example-project.fixture';
import type { Schedule } from '../schedule/schedule';
import { currentOutlineRows } from '../tasks/outline/outline-rows';
import { patchActivity } from './change-activities';
import { withKeptRows, withMovedRows } from './row-places';
import { deleteWbsElement } from './wbs';

const wbs = ['a', 'b'].map((id, seq) => ({ id, parentId: null, code: id, name: id, seq }));
/**
 * Takes a single digit only, as the zero before it is fixed.
 */
const day = (date: number) => ({ start: at(`2026-03-0${date} 08:00`) });
const outline = (schedule: Parameters<typeof currentOutlineRows>[0]) =>
  currentOutlineRows(schedule)
    .map(({ id }) => id.replace('id-', ''))
    .join(' ');

test('rows stay where they stand also while only some of them have places, as those of projects opened together', () => {
  const project = exampleProject(
    {
      Y: { wbsId: 'a', seq: 1, ...day(9) },
      X: { wbsId: 'a', seq: 2, ...day(2) },
      P: { wbsId: 'b', ...day(2) },
      Q: { wbsId: 'b', ...day(3) },
    },
    [],
    { wbs },
  );
  expect(outline(project)).toBe('a Y X b P Q');
  // An edit of another row is enough.
  for (const edited of ['id-P', 'id-Y']) {
    // P and Q have no seq and get 1 and 2 from the project before the edit, even when the edit is
    // of Y under the other element. P can then start after Q and still stand first.
    const kept = withKeptRows(project, patchActivity(project, edited, day(8)));
    expect(outline(patchActivity(kept, 'id-P', day(9)))).toBe('a Y X b P Q');
  }
});

test('an edit of one of several open projects gives the rows of the others no places', () => {
  const rows = () => exampleProject({ P: { wbsId: 'a', ...day(2) }, Q: { wbsId: 'a', ...day(3) } }, [], { wbs });
  const merged = mergeProjects([{ schedule: rows() }, { schedule: rows() }]);
  const placed = ({ activities }: Schedule) => activities.map(({ seq }) => seq !== undefined);
  expect(placed(withKeptRows(merged, patchActivity(merged, 'p2~id-P', day(8))))).toEqual([false, false, true, true]);
  const move = { rows: [{ kind: 'activity', id: 'p1~id-P' }], parentId: 'p1~b' } as const;
  // P moves, but Q of the same project gets a place too, or its dates could still shift it.
  expect(placed(withMovedRows(merged, [move]))).toEqual([true, true, false, false]);
});

test('an activity that comes into another of several open projects keeps its ID, unless one there has it', () => {
  const rows = (...codes: string[]) =>
    exampleProject(Object.fromEntries(codes.map((code) => [code, { wbsId: 'a' }])), [], { wbs });
  const merged = mergeProjects([{ schedule: rows('P10', 'P20') }, { schedule: rows('P10') }]);
  const codes = ({ activities }: Schedule) => activities.map(({ code }) => code);
  const under = (parentId: string) => withMovedRows(merged, [{ rows: [{ kind: 'wbs', id: 'p1~a' }], parentId }]);
  expect(codes(under('p1~b'))).toEqual(['P10', 'P20', 'P10']);
  // P10 is taken in the second project, so the arrival becomes P30; P20 is free there and stays
  // with the other arrival.
  expect(codes(under('p2~b'))).toEqual(['P30', 'P20', 'P10']);
});

test('an activity that comes under another WBS element stands last there, wherever it stood before', () => {
  const project = exampleProject(
    { A: { wbsId: 'a', seq: 1 }, B: { wbsId: 'b', seq: 4 }, C: { wbsId: 'b', seq: 5 } },
    [],
    { wbs },
  );
  // With its old seq of 1, A would come before B and C, which have 4 and 5.
  expect(outline(patchActivity(project, 'id-A', { wbsId: 'b' }))).toBe('a b B C A');
  expect(outline(patchActivity(project, 'id-B', { wbsId: 'a' }))).toBe('a A B b C');
  expect(outline(deleteWbsElement(project, 'b'))).toBe('B C a A');
});
