/*
 * Tests how listRows places projects while their schedules are still being read and after. The
 * helpers build list entries and figures, and placesOf reduces the rows to their places.
 */
import { expect, test } from 'vitest';
import { exampleProject } from '../../core/schedule/example-project.fixture';
import { extrasOf, listRows, type ProjectListRow } from './project-extras';

const entry = (id: string, version: number) => {
  return { id, code: id, name: id, dataDate: null, version, updatedAt: '', updatedBy: null };
};

const filedIn = (...eps: string[]) => extrasOf(exampleProject({ A: {} }, [], { eps }));
const read = (left: number, figures: Record<string, ReturnType<typeof filedIn> | null>) => {
  return { figures: new Map(Object.entries(figures)), left, failed: 0 };
};
/**
 * A project at the top level gives '', one without a known place undefined.
 */
const placesOf = (rows: readonly ProjectListRow[]) => rows.map(({ eps }) => eps?.join());

test('while projects are read, all stay where they stand; then they move all at once', () => {
  const entries = [entry('A', 1), entry('B', 1)];
  const atFirst = listRows(entries, read(1, { A: filedIn('CIV') }));
  expect(placesOf(atFirst)).toEqual(['CIV', undefined]);
  const figures = { A: filedIn('RAIL'), B: filedIn('CIV') };
  // One is left to read, so the places come from atFirst, even the unknown one of B, whose figures
  // are there already.
  const meanwhile = listRows(entries, read(1, figures), atFirst);
  expect(placesOf(meanwhile)).toEqual(['CIV', undefined]);
  expect(meanwhile[1].extras).toBe(figures.B);
  expect(placesOf(listRows(entries, read(0, figures), meanwhile))).toEqual(['RAIL', 'CIV']);
});

test('what cannot be read goes on standing apart; a project without a schedule lies at the top', () => {
  const entries = [entry('A', 1), entry('B', 1)];
  const before = listRows(entries, read(2, {}));
  // B has null for its figures; A is absent from them.
  expect(placesOf(listRows(entries, read(0, { B: null }), before))).toEqual([undefined, '']);
});
