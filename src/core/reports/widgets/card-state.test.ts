/*
 * Checks what is said of a card before it is drawn: its line of notes and the reason for showing
 * nothing. The helper `said` slices the project first, takes the page's checks from the whole
 * project and hands both to `cardState`. The two example projects have the same kind of work, one
 * with baseline dates and one without.
 */
import { expect, test } from 'vitest';
import { at, exampleBaseline, exampleProject } from '../../schedule/example-project.fixture';
import type { Schedule } from '../../schedule/schedule';
import type { Dashboard } from '../dashboard/dashboard';
import { applySlices } from '../progress/slices';
import type { Widget, WidgetKind } from '../widget';
import { exampleWidget } from '../widget.fixture';
import { cardState, notesText, pageState } from './card-state';

const [start, finish] = [at('2026-03-02'), at('2026-03-20')];
const work = { start, finish, totalFloatHours: 0, status: 'in-progress', percentComplete: 50 } as const;
const agreed = { ...work, baselineStart: start, baselineFinish: finish };
const wbs = ['Civil', 'Electrical'].map((name, seq) => ({ id: name, code: name, name, parentId: null, seq }));
/**
 * One activity in each WBS, so that a slice by "wbs1" can keep one of them, or neither.
 */
const planned = exampleProject({ A: { ...agreed, wbsId: 'Civil' }, B: { ...agreed, wbsId: 'Electrical' } }, [], {
  wbs,
});
const unplanned: Schedule = exampleProject({ A: { ...work, wbsId: 'Civil' } }, [], { wbs });

/** What is said of a card of a project: its notes, then why there is nothing to show. */
function said(kind: WidgetKind, special: Partial<Widget>, project: Schedule | null, page: Partial<Dashboard> = {}) {
  const widget = exampleWidget(kind, special);
  const schedule = project && applySlices(project, page.slices);
  // `pageState` gets the unsliced project, so filters cannot make a baseline seem to be missing.
  const { notes, missing } = cardState(widget, schedule, pageState(page, project));
  return [notesText(notes), missing];
}

test('a card that has nothing to show says why, and nothing else of its figures', () => {
  const slices = [{ dimension: 'wbs1', values: ['Piping'] }];
  const late = { metric: 'late' };
  expect(said('kpi', late, planned)).toEqual(['', null]);
  expect(said('kpi', late, null)).toEqual(['', 'No project selected for this widget.']);
  // "Piping" is no WBS of the example, so the slice leaves nothing.
  expect(said('kpi', late, planned, { slices })).toEqual(['', 'The chosen filters leave no activity.']);
  expect(said('progress', {}, planned, { slices })).toEqual(['', 'The chosen filters leave no activity.']);
  expect(said('progress', {}, unplanned)).toEqual(['', 'Needs a baseline: Baseline assigned missing.']);
  // Of a project of its own, the dashboard's checks know nothing.
  expect(said('progress', { projectId: 'p' }, unplanned)).toEqual(['By duration · Current dates (no baseline)', null]);
  // A text card needs no project, so neither the null schedule nor the slices give a reason.
  expect(said('text', {}, null, { slices })).toEqual(['', null]);
  // The activities have no baseline dates of their own here; the stored baseline that the
  // dashboard names is enough for the check.
  const tender = exampleBaseline({ A: [start, finish] }, { id: 'b' });
  expect(said('progress', {}, { ...unplanned, baselines: [tender] }, { baselineId: 'b' })).toEqual([
    'By duration',
    null,
  ]);
});

test('what is true of the whole project is said of every part of it', () => {
  const project = {
    ...planned,
    activities: [planned.activities[0], { ...planned.activities[1], baselineFinish: null, baselineStart: null }],
  };
  // The slice leaves the one activity without baseline dates. The note on current dates still
  // stays away, because the project as a whole has a baseline.
  const slices = [{ dimension: 'wbs1', values: ['Electrical'] }];
  expect(said('progress', { projectId: 'p' }, project, { slices })).toEqual(['By duration', null]);
});

test('typed weights are named, also those of groups that the project lacks', () => {
  const typed = (weightage: Record<string, number>) => said('progress', { weightage }, planned)[0];
  expect(typed({ Civil: 3, Electrical: 1 })).toBe('Weights as typed');
  expect(typed({ Civil: 3, 'Building 1': 1 })).toBe(
    'Weights as typed · Typed but without work in this project: Building 1',
  );
  // With no typed weight that fits a group, the basis is named in place of "Weights as typed".
  expect(typed({ 'Building 1': 1 })).toBe('By duration · Typed but without work in this project: Building 1');
  // A dial tells by them what is planned, not what is done.
  const dial = { metric: 'actualPct', weightage: { Civil: 3, Electrical: 1 } };
  expect(said('gauge', dial, planned)[0]).toBe('By duration · Plan: weights as typed');
});
