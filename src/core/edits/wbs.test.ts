/*
 * Builds small outlines from text, applies one edit to them and compares the resulting outline as
 * text again. Because the outline comes from the listed rows, the order reflects the places of
 * siblings and not their order in the array. Later cases go on editing the result of an earlier
 * one, so codes and places given by one step matter for the next. The last group merges two
 * projects, edits them together and splits them again to see which one took the change.
 */
import { describe, expect, test } from 'vitest';
import { mergeProjects } from '../merged-projects/merge';
import { splitProjects } from '../merged-projects/split';
import { exampleProject } from '../schedule/example-project.fixture';
import type { Schedule, WbsNode } from '../schedule/schedule';
import {
  addWbsElement,
  changeWbsElement,
  deleteWbsElement,
  indentWbsElement,
  moveWbsElement,
  outdentWbsElement,
  wbsRows,
} from './wbs';

/** Elements written as "code place", each with its code for id; a dot more stands for a level down. */
function project(elements: string, rest: Partial<Schedule> = {}): Schedule {
  // Holds the last code seen at each depth, so an element goes below the nearest one before it
  // that is a level up. In "A 1, .X 1, B 2", X finds A at depth 0, while B looks at index -1,
  // finds nothing and gets null.
  const above: string[] = [];
  const wbs = elements.split(', ').map((text): WbsNode => {
    const [, dots, code, seq] = /^(\.*)(\w+) ([\d.]+)$/.exec(text)!;
    above[dots.length] = code;
    return { id: code, parentId: above[dots.length - 1] ?? null, code, name: '', seq: Number(seq) };
  });
  return exampleProject({}, [], { wbs, ...rest });
}

const outline = ({ wbs }: Schedule) =>
  wbsRows(wbs)
    .map(({ node, depth }) => '.'.repeat(depth) + node.code)
    .join(' ');

// Going out adds 0.5 to the parent's place. In "out twice", X gets 1.5 behind A at 1, which leaves
// no room for Y, so the siblings are numbered A 1, X 2, B 3 first and Y then gets 1.5. Equal
// places are numbered before a swap too: three at 9 become 1, 2, 3.
test.each<[string, string, (schedule: Schedule) => Schedule, string]>([
  ['up', 'A 1, B 2, C 3', (s) => moveWbsElement(s, 'C', -1), 'A C B'],
  ['down', 'A 1, B 2, C 3', (s) => moveWbsElement(s, 'A', 1), 'B A C'],
  ['up from the top', 'A 1, B 2', (s) => moveWbsElement(s, 'A', -1), 'A B'],
  ['down among equal places', 'A 9, B 9, C 9', (s) => moveWbsElement(s, 'A', 1), 'B A C'],
  ['down before a pair of equal places', 'B 1, A 2, C 2', (s) => moveWbsElement(s, 'B', 1), 'A B C'],
  ['in', 'A 1, .X 1, B 2', (s) => indentWbsElement(s, 'B'), 'A .X .B'],
  ['in behind two that went in before', 'A 1, .C 9999, .D 10001, B 2', (s) => indentWbsElement(s, 'B'), 'A .C .D .B'],
  ['in without anything before it', 'A 1, .X 1', (s) => indentWbsElement(s, 'X'), 'A .X'],
  ['out', 'A 1, .X 1, .Y 2, B 2', (s) => outdentWbsElement(s, 'X'), 'A .Y X B'],
  ['out twice', 'A 1, .X 1, .Y 2, B 2', (s) => outdentWbsElement(outdentWbsElement(s, 'X'), 'Y'), 'A Y X B'],
  ['out from one of an equal pair', 'A 1, .X 1, B 1', (s) => outdentWbsElement(s, 'X'), 'A X B'],
  ['out at the top', 'A 1, B 2', (s) => outdentWbsElement(s, 'B'), 'A B'],
])('an element moves %s', (_, elements, edit, expected) => {
  const schedule = project(elements);
  const edited = edit(schedule);
  expect(outline(edited)).toBe(expected);
  // An edit without effect must hand back the same object, not an equal copy.
  if (outline(schedule) === expected) expect(edited).toBe(schedule);
});

test('a new element comes last, under the first code that is free', () => {
  const schedule = addWbsElement(project('2 2, 3 3, .1 7'), 'new', null);
  // Two siblings suggest code 3, which is taken, so 4 is used. The place is one more than the last
  // at the top; the 7 below element 3 does not count.
  expect(schedule.wbs.at(-1)).toEqual({ id: 'new', parentId: null, code: '4', name: 'New WBS', seq: 4 });
  expect(outline(addWbsElement(schedule, 'below', 'new'))).toBe('2 3 .1 4 .1');
});

test('an element keeps its code below another parent, unless a sibling there has it', () => {
  const moved = indentWbsElement(project('1 1, 2 2, 3 3'), '3');
  // The new element is 3 at the top, as the old 3 has gone below 2. Following it there, it meets
  // that code again and gets 2, the first one free.
  const second = indentWbsElement(addWbsElement(moved, 'new', null), 'new');
  expect(outline(second)).toBe('1 2 .3 .2');
  const out = outdentWbsElement(second, 'new');
  expect(outline(out)).toBe('1 2 .3 3');
  // Equal codes that came from a file stay.
  const twins = changeWbsElement(out, '1', { code: '3' });
  // Moving among the same siblings makes nobody new there, so both elements with code 3 keep it.
  expect(outline(moveWbsElement(twins, 'new', -1))).toBe('3 3 2 .3');
  // Here the inner 3 is new at the top, where 3 is taken. With four siblings the search starts at
  // 4.
  expect(outline(outdentWbsElement(twins, '3'))).toBe('3 2 4 3');
});

test('an element that names no existing parent is not listed, nor is what it holds', () => {
  const schedule = project('A 1, B 2, .X 1');
  // X still names B, but B is not listed itself, so X drops out with it.
  schedule.wbs[1].parentId = 'gone';
  expect(outline(schedule)).toBe('A');
});

test('an element goes with its money, and its activities move up', () => {
  const amount = { amount: 5, sourceId: 's', id: 'f' };
  // The entry without an element belongs to none, so it has to survive the deletion of X.
  const funding = ['X', null].map((wbsId) => ({ ...amount, wbsId }));
  const schedule = {
    ...project('A 1, .X 1', { funding }),
    activities: exampleProject({ N: { wbsId: 'X' } }).activities,
  };
  expect(() => deleteWbsElement(schedule, 'A')).toThrow('child WBS elements');
  const left = deleteWbsElement(schedule, 'X');
  expect([left.wbs.length, left.activities[0].wbsId, left.funding]).toEqual([1, 'A', [funding[1]]]);
  // Only lists that held money of the element are written back, so no empty list appears where
  // there was none.
  expect(left).not.toHaveProperty('budgetChanges');
  expect(deleteWbsElement(left, 'A').activities[0].wbsId).toBeNull();
});

test('an emptied field is removed, and an equal value changes nothing', () => {
  const schedule = changeWbsElement(project('A 1'), 'A', { originalBudget: 0 });
  expect(schedule.wbs[0].originalBudget).toBe(0);
  // A null for a field that the element lacks counts as equal too.
  expect(changeWbsElement(schedule, 'A', { originalBudget: 0, obsId: null })).toBe(schedule);
  expect(changeWbsElement(schedule, 'A', { originalBudget: undefined }).wbs[0]).not.toHaveProperty('originalBudget');
});

describe('while several projects are open', () => {
  const spendingPlan = [{ wbsId: 'X', month: '2026-03', spending: 5 }];
  const members = [project('A 1, .X 1'), project('A 1, .X 1', { spendingPlan })];
  const merged = mergeProjects(members.map((schedule) => ({ schedule })));
  const second = (schedule: Schedule) => splitProjects(schedule)[1].schedule;

  test('elements come and go in the project that they stand in', () => {
    const grown = addWbsElement(merged, 'new', 'p2~__root');
    // The new element was put below the one that stands for the second project, and comes out at
    // its top level after the split, with code 2 beside A.
    expect(splitProjects(grown).map(({ schedule }) => outline(schedule))).toEqual(['A .X', 'A .X 2']);
    expect(outline(second(indentWbsElement(grown, 'new')))).toBe('A .X .2');
    // The plan is found under the project's own id X, although the merged element is called p2~X.
    expect(second(deleteWbsElement(grown, 'p2~X'))).toMatchObject({ spendingPlan: [] });
  });

  test.each<[string, (schedule: Schedule) => Schedule]>([
    ['a new element beside the projects', (s) => addWbsElement(s, 'new', null)],
    ['an element that would leave its project', (s) => outdentWbsElement(s, 'p2~A')],
    ['a project put into another', (s) => indentWbsElement(s, 'p2~__root')],
    ['a field that the project would not keep', (s) => changeWbsElement(s, 'p2~__root', { status: 'planned' })],
  ])('%s is refused', (_, edit) => {
    // These edits throw instead of returning the schedule unchanged, and each message mentions a
    // project.
    expect(() => edit(merged)).toThrow(/project/);
  });
});
