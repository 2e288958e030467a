/*
 * Lays looks over one stored dashboard and compares the whole result. The dashboard is of 'tower'
 * and has a card of 'bridge', so a filter may find its activities in either project. Schedules
 * come from a Map, whose undefined for an unknown id stands for a project still being read.
 */
import { expect, it } from 'vitest';
import type { Dashboard } from '../../core/reports/dashboard/dashboard';
import { exampleBaseline, exampleProject } from '../../core/schedule/example-project.fixture';
import type { Schedule } from '../../core/schedule/schedule';
import { type Look, withLook } from './looks';

const only = (area: string) => [{ dimension: 'code:Area', values: [area] }];
const projects = new Map<string | null, Schedule>([
  [
    'tower',
    exampleProject({ A: { codes: { Area: 'North' } }, B: { codes: { Area: 'South' } } }, [], {
      baselines: [exampleBaseline({}, { id: 'tender' }), exampleBaseline({}, { id: 'contract' })],
    }),
  ],
  ['bridge', exampleProject({ C: { codes: { Area: 'East' } } })],
]);
const stored: Dashboard = {
  ...{ id: 'd', name: 'Weekly', updatedAt: '', projectId: 'tower', baselineId: 'tender', slices: only('North') },
  widgets: [{ id: 'w', kind: 'kpi', title: '', w: 3, h: 1, projectId: 'bridge' }],
};

// `seen` names only what differs from the stored dashboard. 'revised' is no baseline of 'tower',
// so 'tender' stays, yet the empty `slices` are taken, as there is none that finds nothing. 'West'
// is in neither project, so 'North' stays. With 'airport' unread, neither can be ruled out, and
// both are kept.
it.each<[what: string, look: Look, seen: Look]>([
  ['another project', { projectId: 'bridge' }, { projectId: 'bridge' }],
  ['another baseline', { baselineId: 'contract' }, { baselineId: 'contract' }],
  ['the assigned baseline', { baselineId: null }, { baselineId: null }],
  ['a baseline that has been deleted', { baselineId: 'revised', slices: [] }, { slices: [] }],
  ['another filter', { slices: only('South') }, { slices: only('South') }],
  ['a filter of the project of a card', { slices: only('East') }, { slices: only('East') }],
  ['a filter that no activity has any more', { slices: only('West') }, {}],
  [
    'a project that is still being read',
    { projectId: 'airport', baselineId: 'revised', slices: only('West') },
    { projectId: 'airport', baselineId: 'revised', slices: only('West') },
  ],
])('lays %s over what is stored', (_, look, seen) => {
  expect(withLook(stored, look, (id) => projects.get(id))).toEqual({ ...stored, ...seen });
});
