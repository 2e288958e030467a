/*
 * Tests how a report is loaded, against a small storage made of plain objects. The helper builds a
 * dashboard and a place with the given projects, runs loadReport and adds the ids that were read
 * to its result. One test follows which projects are read and in what order, the other what each
 * card has left to draw.
 */
import { expect, test, vi } from 'vitest';
import type { Dashboard } from '../../core/reports/dashboard/dashboard';
import type { Widget } from '../../core/reports/widget';
import { at, exampleBaseline, exampleProject } from '../../core/schedule/example-project.fixture';
import type { Schedule } from '../../core/schedule/schedule';
import type { StorageBackend } from '../../storage/backend';
import { loadReport } from './load-report';

/**
 * Given fields win over the defaults. The id is "w" unless a test names another.
 */
const widget = (fields: Partial<Widget>): Widget => ({ id: 'w', kind: 'kpi', title: '', w: 3, h: 1, ...fields });

/** Loads a dashboard from a place with a project for each id, and tells which were read. */
async function load(special: Partial<Dashboard>, projects: Record<string, Schedule | null>, projectId?: string) {
  const dashboard: Dashboard = { id: 'd', name: 'D', projectId: null, updatedAt: '', widgets: [], ...special };
  // Three cases: an id with a schedule, an id whose project has none (null), and an unknown id,
  // for which there is no project at all.
  const getProject = vi.fn(async (id: string) => (id in projects ? { project: { schedule: projects[id] } } : null));
  // Has just the methods that loading a report calls, hence the cast.
  const backend = {
    getDashboard: async (id: string) => (id === dashboard.id ? dashboard : null),
    getProject,
    listProjects: async () => Object.keys(projects).map((id) => ({ id })),
  } as unknown as StorageBackend;
  const report = await loadReport({ dashboardId: 'd', projectId: projectId ?? null, backend });
  return { ...report, read: getProject.mock.calls.map(([id]) => id) };
}

/**
 * Only activity A carries the Area code, so slicing by North leaves A and drops B.
 */
const project = (code: string) => exampleProject({ A: { codes: { Area: 'North' } }, B: {} }, [], { projectCode: code });
const projects = { a: project('A'), b: project('B'), empty: null, c: project('C') };

test('each project is read once, also for the portfolio, and the link names the one that is reported on', async () => {
  const widgets = [widget({ id: '1' }), widget({ id: '2', projectId: 'b' }), widget({ id: '3', projectId: 'gone' })];
  const few = await load({ projectId: 'c', widgets }, projects, 'a');
  // The link names a, which goes before the stored c, so c is never read. The first card has no
  // project of its own and shares the one read of a.
  expect(few.read).toEqual(['a', 'b', 'gone']);
  expect(few.cards.map(({ schedule }) => schedule?.projectCode)).toEqual(['A', 'B', undefined]);
  expect(few).toMatchObject({ dashboard: { projectId: 'a' }, project: { projectCode: 'A' }, portfolio: null });

  const all = await load({ projectId: 'c', widgets: [...widgets, widget({ kind: 'portfolio' })] }, projects);
  // Without a link the stored c comes first, then the projects of the cards. The portfolio goes
  // through a, b, empty and c, and has to read just a and empty.
  expect(all.read).toEqual(['c', 'b', 'gone', 'a', 'empty']);
  // The lines follow the listing and not the order of reading; the project without a schedule gets
  // none.
  expect(all.portfolio!.map(({ code }) => code)).toEqual(['A', 'B', 'C']);
});

test('cards draw what the slicers, their own filter and the baseline of the dashboard leave', async () => {
  // The baseline has dates for A alone, so B ends up with a baselineFinish of null.
  const dates = { A: [at('2026-03-02'), at('2026-03-06')] as [number, number] };
  const tender = exampleBaseline(dates, { id: 'b1' });
  const slices = [{ dimension: 'code:Area', values: ['North'] }];
  const { cards } = await load(
    { projectId: 'a', baselineId: 'b1', slices, widgets: [widget({ id: '1' }), widget({ ignoreSlicers: true })] },
    { a: { ...project('A'), baselines: [tender] } },
  );
  const shown = cards.map(({ schedule }) => schedule!.activities.map((one) => [one.code, one.baselineFinish]));
  // The first card obeys the slicer and keeps A. The second ignores it and keeps both, but still
  // has the baseline of the dashboard.
  expect(shown).toEqual([
    [['A', dates.A[1]]],
    [
      ['A', dates.A[1]],
      ['B', null],
    ],
  ]);
});
