/*
 * Checks the outline edits on projects written as short texts. A text such as "s .A B" becomes a
 * schedule, an edit runs on it, and the outline of the result is usually turned back into a text
 * to compare, so that a case shows rows, levels and order at a glance. Later cases change the
 * schedule by hand for what a text can't say: codes that differ from ids, rows without places, ids
 * shared by both kinds of row, and several projects open together.
 */
import { describe, expect, test } from 'vitest';
import { cutActivitySet } from '../../edits/activity-sets';
import type { RowRef } from '../../edits/row-places';
import { mergeProjects } from '../../merged-projects/merge';
import { at, exampleAssignment, exampleProject } from '../../schedule/example-project.fixture';
import type { OutlineRow } from '../../schedule/outline';
import type { Schedule, WbsNode } from '../../schedule/schedule';
import { copyRows, pasteRows } from './copied-rows';
import { deleteRows } from './delete-rows';
import { indentRows } from './indent-rows';
import { insertSummaryTask } from './insert-summary';
import { moveRowsBetween } from './move-rows';
import { outdentRows } from './outdent-rows';
import { currentOutlineRows } from './outline-rows';

/** Rows in their places by their codes, tasks in capitals and summary tasks in small letters, with a dot for each level. */
function project(text: string, links: string[] = [], rest: Partial<Schedule> = {}): Schedule {
  const tasks: Record<string, { wbsId: string | null; seq: number }> = {};
  const wbs: WbsNode[] = [];
  const above: string[] = [];
  // The place is the position in the whole text, so tasks and summary tasks share one numbering
  // and siblings may have gaps between their places.
  for (const [seq, row] of text.split(' ').entries()) {
    const code = row.replaceAll('.', '');
    const depth = row.length - code.length;
    // For "..A" the depth is 2 and the parent is the last summary task at depth 1. At depth 0 the
    // lookup finds nothing, which gives null.
    const parentId = above[depth - 1] ?? null;
    if (code === code.toUpperCase()) tasks[code] = { wbsId: parentId, seq };
    else {
      // Deeper entries of an earlier branch are not cleared, so a text must not skip a level.
      above[depth] = code;
      wbs.push({ id: code, parentId, code, name: '', seq });
    }
  }
  return exampleProject(tasks, links, { wbs, ...rest });
}

/**
 * Reads the order from the rows that the edits themselves use, and prints codes rather than ids,
 * so a changed code shows up in the result.
 */
function outline(schedule: Schedule): string {
  const codes = new Map(schedule.wbs.map(({ id, code }) => [id, code]));
  const codeOf = (row: OutlineRow) => (row.kind === 'wbs' ? codes.get(row.id)! : row.activity.code);
  return currentOutlineRows(schedule)
    .map((row) => '.'.repeat(row.depth) + codeOf(row))
    .join(' ');
}

const now = at('2026-03-02');
/**
 * The ids follow from how the project is built: a summary task has its code as its id, a task has
 * "id-" before it.
 */
const refs = (codes: string): RowRef[] =>
  codes
    .split(' ')
    .map((code) => (code === code.toUpperCase() ? { kind: 'activity', id: `id-${code}` } : { kind: 'wbs', id: code }));

describe('Indent', () => {
  test.each<[string, string, string | null, string]>([
    ['B', 'A B C', 'A .B C', 'the task above becomes its summary task, in its place'],
    ['B C D', 'A B C D E', 'A .B .C .D E', 'rows that follow each other come under the same one'],
    ['A B C', 'A B C', 'A .B .C', 'the first row stays, and the others go under it'],
    ['B D', 'A B C D', 'A .B C .D', 'rows apart come under those right above them'],
    ['B C', 's .A B C t', 's .A .B .C t', 'tasks come last under the summary task above'],
    ['A', 'A B', null, 'the first row stays'],
    ['A', 's .A .B', null, 'so does the first under a summary task'],
    ['t u', 's .A t u v', 's .A .t .u v', 'summary tasks come last under the one above'],
    ['t', 's .A .t u', 's .A ..t u', 'under a task where that stands above'],
    ['t A u v', 's t .A .B .u .v', 's .t ..A ..B ..u ..v', 'a branch moves as a whole'],
  ])('%s in %s gives %s: %s', (selected, before, after) => {
    const schedule = project(before);
    const result = indentRows(schedule, refs(selected));
    if (after === null) {
      // The very same object must come back, not an equal copy, when nothing moves.
      expect(result.schedule).toBe(schedule);
      expect(result.message).toBe('Nothing to indent under: the task is already the first at its level.');
    } else expect(outline(result.schedule)).toBe(after);
  });

  test('tells how many links and assignments go with the task above', () => {
    const assignments = [exampleAssignment('A', 'r'), exampleAssignment('B', 'r')];
    const { schedule, dropped, moved } = indentRows(
      project('A B C', ['A FS B', 'C FS A', 'B FS C'], { assignments }),
      refs('B'),
    );
    // A turns into a summary task and loses its two links and its assignment, which makes 3. The
    // link from B to C and the assignment of B are left.
    expect([dropped, moved, schedule.relationships.length, schedule.assignments.length]).toEqual([3, 1, 1, 1]);
    expect(schedule.wbs[0]).toMatchObject({ code: 'A', name: 'Activity A', parentId: null });
  });
});

// In the second case s is emptied and becomes a task, but it keeps its code and so prints as
// before. In the third, u and A are selected under s, so they go along with it and keep their
// levels below it.
test.each([
  ['A', 'r .s ..A ..B C', 'r .s ..B .A C'],
  ['u A t', 'r s .u .A .t v', 'r s u A t v'],
  ['s u A', 'r .s ..u ...A t', 'r s .u ..A t'],
  ['A r', 'A r', null],
])('Outdent of %s in %s gives %s', (selected, before, after) => {
  const schedule = project(before);
  const result = outdentRows(schedule, refs(selected), now);
  if (after === null) {
    expect(result.schedule).toBe(schedule);
    expect(result.message).toBe('The task is already at the top outline level.');
  } else expect(outline(result.schedule)).toBe(after);
});

test('a summary task that has nothing left under it is a task again, where it came from no P6 element', () => {
  const outdented = (rest: Partial<Schedule>) =>
    outdentRows(project('A s .B C', [], { dataDate: now, ...rest }), refs('B'), now).schedule;
  expect(outline(outdented({}))).toBe('A s B C');
  // The empty objects stand for A, B and C: the list must have four entries, and the task made
  // from s is added at the end.
  expect(outdented({})).toMatchObject({
    wbs: [],
    activities: [{}, {}, {}, { code: 's', type: 'task', start: at('2026-03-02 08:00') }],
  });
  expect(outdented({ sourceFormat: 'xer' }).wbs).toHaveLength(1);
});

describe('Insert Summary', () => {
  // The number in the new code is one more than the count of summary tasks: w, s5, u, v and x are
  // five, which gives S6. In the second case C isn't selected but stays under t.
  test.each([
    ['B C', 'w .A .B .C .s5 .u .v x', 'w .A .S6 ..B ..C .s5 .u .v x'],
    ['B t C', 's .A .B .t ..C D', 's .A .S3 ..B ..t ...C D'],
    ['t', 's .A t u', 's .A S4 .t u'],
  ])('over %s in %s gives %s', (selected, before, after) => {
    const schedule = project(before);
    expect(outline(insertSummaryTask(schedule, refs(selected)).schedule)).toBe(after);
  });
});

// The columns are the moved rows, the project, the row above, the row below and the outcome.
// Between B and t, A had depth 0 and so leaves the branch to stand behind s. Between C and the
// end, B had depth 1 and so stays under t. The last but one would put s under itself, so nothing
// changes.
test.each<[string, string, string | null, string | null, string]>([
  ['C', 'A B C D', 'A', 'B', 'A C B D'],
  ['A C', 'A B C D', 'D', null, 'B D A C'],
  ['A', 'A s .B t', 'B', 't', 's .B A t'],
  ['B', 's .A .B t .C', 'C', null, 's .A t .C .B'],
  ['t', 's .A t .B', null, 's', 't .B s .A'],
  ['A', 's A t .B', 's', 'A', 's A t .B'],
  ['s', 's .t ..A B', 't', 'A', 's .t ..A B'],
  ['A', 'A s .t ..B C', 'B', 'C', 's .t ..B A C'],
])('%s of %s between %s and %s: %s', (selected, before, above, below, after) => {
  const row = (code: string | null) => (code === null ? null : refs(code)[0]);
  expect(outline(moveRowsBetween(project(before), refs(selected), row(above), row(below)))).toBe(after);
});

describe('codes', () => {
  /** The project with other codes for some summary tasks, by their ids. */
  const coded = (text: string, codes: Record<string, string>) => {
    const schedule = project(text);
    // Ids stay as they were, so rows are still selected by the letters of the text while the
    // outline prints the new codes.
    return { ...schedule, wbs: schedule.wbs.map((node) => ({ ...node, code: codes[node.id] ?? node.code })) };
  };
  const wbsRow = (id: string): RowRef => ({ kind: 'wbs', id });

  test('of summary tasks stay under another one, unless one there has the same', () => {
    const schedule = coded('r .s .t u .v .w', { v: 's' });
    const moved = moveRowsBetween(schedule, refs('v w'), wbsRow('t'), wbsRow('u'));
    // Under r there is already an s, so v gets another code, while w keeps its own.
    expect(outline(moved)).toBe('r .s .t .4 .w u');
    // At the top level no sibling has the code s, so v keeps it; the s under r doesn't count.
    expect(outline(outdentRows(schedule, refs('v'), now).schedule)).toBe('r .s .t u .w s');
  });

  test('of pasted summary tasks are those that were cut, and new ones only beside their source', () => {
    const schedule = coded('r .s ..A u .v', { v: 's' });
    const copied = copyRows(schedule, { tasks: new Set(['id-A']), summaries: new Set(['s']) });
    // The copy stands beside its source under r and needs a new code. The s under u is no sibling
    // and plays no part.
    expect(outline(pasteRows(schedule, copied, wbsRow('r'), wbsRow('s')).schedule)).toBe('r .2 ..A-0010 .s ..A u .s');
    const left = deleteRows(schedule, { tasks: new Set(['id-A']), summaries: new Set(['s']) });
    const cut = cutActivitySet(copied, schedule, left);
    // With the sources gone, both codes come back as they were, even though u still has an s under
    // it.
    expect(outline(pasteRows(left, cut, null, wbsRow('r')).schedule)).toBe('s .A r u .s');
  });

  test('of tasks and summary tasks that turn into each other are not those of others beside them', () => {
    const emptied = coded('A s .B', { s: 'A' });
    // The emptied summary task has the code A, which a task already has, so the task made from it
    // gets another.
    expect(outline(outdentRows(emptied, refs('B'), now).schedule)).toBe('A A-0010 B');
    // The other way round, task A becomes a summary task beside one that has the code A.
    expect(outline(indentRows(coded('s A B', { s: 'A' }), refs('B')).schedule)).toBe('A 2 .B');
  });
});

test('a project in which no row has a place keeps the order that it has on the screen', () => {
  // The tasks have no places, so their dates give the order C, B, A, and A comes under B.
  const unplaced = exampleProject(
    { A: { start: at('2026-03-11') }, B: { start: at('2026-03-10') }, C: { start: at('2026-03-09') } },
    [],
    { wbs: [{ id: 's', parentId: null, code: 's', name: '', seq: 3 }] },
  );
  const { schedule } = indentRows(unplaced, refs('A'));
  expect(outline(schedule)).toBe('C B .A s');
  // A row that has a place already is left untouched, down to the same object.
  expect(schedule.wbs[0]).toBe(unplaced.wbs[0]);
  // With equal dates for all tasks, the order can hold only if the edit has written it down as
  // places.
  const starts = schedule.activities.map((task) => ({ ...task, start: at('2026-03-31') }));
  expect(outline({ ...schedule, activities: starts })).toBe('C B .A s');
});

test('any number of rows go between the same two', () => {
  let schedule = project('A B');
  for (let count = 0; count < 100; count++) schedule = insertSummaryTask(schedule, refs('B')).schedule;
  const inserted = outline(schedule).split(' ');
  // Each round wraps B once more: A stays at depth 0, the 100 new summary tasks take depths 0 to
  // 99, and B ends at 100.
  expect(inserted.map((row) => row.lastIndexOf('.') + 1)).toEqual([
    0,
    ...Array.from({ length: 101 }, (_, place) => place),
  ]);
});

test('a task and a summary task may share an id', () => {
  const { activities, ...rest } = project('A B s t');
  const schedule = { ...rest, activities: activities.map((task) => ({ ...task, id: task.code === 'A' ? 's' : 't' })) };
  const texts = ({ schedule }: { schedule: Schedule }) => [
    ...schedule.activities.map(({ code, wbsId }) => `${code} in ${wbsId}`),
    ...schedule.wbs.map(({ code, parentId }) => `${code} in ${parentId}`),
  ];
  // Task B has the id t as well, and must not move when the summary task t is selected.
  expect(texts(indentRows(schedule, [{ kind: 'wbs', id: 't' }]))).toEqual([
    'A in null',
    'B in null',
    's in null',
    't in s',
  ]);
});

test('projects that are open together keep what is theirs', () => {
  const merged = mergeProjects(['s .A', 's .A'].map((text) => ({ schedule: project(text) })));
  const band: RowRef = { kind: 'wbs', id: 'p2~__root' };
  expect(() => indentRows(merged, [band])).toThrow('stands for a whole project');
  expect(() => insertSummaryTask(merged, [band])).toThrow('stands for a whole project');
  // The summary task stands right under the row of its project, so one level up would be outside
  // of it.
  expect(() => outdentRows(merged, [{ kind: 'wbs', id: 'p2~s' }], now)).toThrow('would leave its project');
  const fromP6 = mergeProjects([
    { schedule: project('s .A') },
    { schedule: project('s .A', [], { sourceFormat: 'xer' }) },
  ]);
  const emptied = outdentRows(
    fromP6,
    [
      { kind: 'activity', id: 'p1~id-A' },
      { kind: 'activity', id: 'p2~id-A' },
    ],
    now,
  );
  // Both summary tasks named s are emptied. The one of the first project becomes a task, while the
  // one from P6 stays, though nothing is under it.
  expect(emptied.schedule.wbs.map(({ id }) => id)).toEqual(['p1~__root', 'p2~__root', 'p2~s']);
});
