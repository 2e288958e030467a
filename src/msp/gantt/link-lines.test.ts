/*
 * Checks the ways that links take between two bars and the SVG paths that remain of them inside an
 * area. The turns are tested on bare points. The paths go through a helper that builds a project,
 * stacks its tasks on rows of 21 pixels and draws just the third row, so that each case shows
 * whether a link is skipped, cut or drawn.
 */
import { expect, test } from 'vitest';
import type { Activity, RelationshipType } from '../../core/schedule/activity';
import { at, exampleProject } from '../../core/schedule/example-project.fixture';
import type { MspSheetContext, MspSheetRow } from '../../core/tasks/sheet/records';
import { timescaleOver } from '../../panes/gantt/timescale';
import { linkLines, linkTurns } from './link-lines';

/** The middles of two rows, one below the other. */
const [upper, lower] = [10.5, 31.5];

// FS needs 6 pixels of room to enter from above or below: from 50 to 56 it turns down at 56 + 3 =
// 59 and stops at 31.5 - 6 = 25.5. At 55 it has to go around, through 21, the edge between both
// rows.
test.each<[RelationshipType, number, number, number, number, string]>([
  ['FS', 50, upper, 56, lower, '59 25.5'],
  ['FS', 50, lower, 56, upper, '59 16.5'],
  ['FS', 50, upper, 55, lower, '56 21 47 31.5 54'],
  ['SS', 50, upper, 55, lower, '42 21 47 31.5 54'],
  ['SS', 50, lower, 90, upper, '42 21 82 10.5 89'],
  ['FF', 50, upper, 90, lower, '98 31.5 91'],
  ['FF', 90, upper, 50, lower, '98 31.5 51'],
  ['SF', 50, upper, 90, lower, '42 21 98 31.5 91'],
])('%s from (%d, %d) to (%d, %d) goes by %s', (type, x1, y1, x2, y2, way) => {
  expect(linkTurns(type, { x: x1, y: y1 }, { x: x2, y: y2 }).join(' ')).toBe(way);
});

/** The lines around the third row, of tasks that stand below each other, with 10 pixels a day. */
function linesOf(tasks: Record<string, Partial<Activity>>, links: string[], marksCritical = false) {
  const schedule = exampleProject(tasks, links);
  // The rows hold just the fields that linkLines reads, hence the cast. A task with the code
  // 'hidden' keeps its links in the schedule but gets no row.
  const rows = schedule.activities
    .filter(({ code }) => code !== 'hidden')
    .map((a) => ({ kind: 'task', key: a.id, id: a.id, a, fig: a }) as unknown as MspSheetRow);
  // The end is exclusive: only position 2 is drawn, which lies from 42 to 63 pixels.
  const view = { rows, first: 2, end: 3, context: { s: schedule } as MspSheetContext };
  const scale = timescaleOver(at('2026-03-01'), 60, 10, 0);
  return linkLines(view, scale, { left: 0, top: 42, width: 600, height: 21 }, marksCritical);
}

/**
 * From 10 to 30 pixels, as the scale begins on 1 March.
 */
const early = { start: at('2026-03-02'), finish: at('2026-03-04') };
/**
 * From 100 to 200 pixels, so an FS link from an early task comes down at 103, drawn at 103.5.
 */
const late = { start: at('2026-03-11'), finish: at('2026-03-21') };

// A FS E passes through from row 0 to row 4, while A FS B stays above and D FF E below. The
// undated task has a row but no bar end, and the hidden one no position. Paths count from the top
// of the area and are cut a pixel outside it, at -1 and 22.
test('of the links between shown tasks with dates, those that touch or cross the drawn rows are drawn, as far as they do', () => {
  const tasks = { A: early, B: late, C: early, D: late, E: late, undated: {}, hidden: early };
  const crossing = linesOf(tasks, ['A FS E', 'A FS B', 'D FF E', 'A FS undated', 'hidden FS D']);
  expect(crossing.plain).toEqual({ lines: 'M103.5 -1V22', arrowheads: '' });
  expect(linesOf(tasks, ['C FS D']).plain.lines).toBe('M30.5 10.5H103.5M103.5 10.5V22');
  expect(linesOf(tasks, ['B SS C']).plain.arrowheads).toBe('M9.5 10.5l-5 -3.5v7z');
});

// All four links come down at 103.5. Only A FS E joins two critical tasks, so the other three
// share the plain line.
test('lines on the very same pixels are drawn once, and those between critical tasks apart', () => {
  const critical = { ...early, critical: true };
  const tasks = { A: critical, B: early, C: early, D: late, E: { ...late, critical: true } };
  const links = ['A FS D', 'B FS D', 'B FS E', 'A FS E'];
  const line = 'M103.5 -1V22';
  const { plain, critical: marked } = linesOf(tasks, links, true);
  expect([plain.lines, marked.lines]).toEqual([line, line]);
  expect(linesOf(tasks, links).critical.lines).toBe('');
});
