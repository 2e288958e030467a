/*
 * Runs listing, editing, deleting and late saving together against a place that is only a Map.
 * Before each test a new backend object goes into configStore, and reloadDashboards fills
 * reportsStore from it. Tests then change the shown dashboard, flush the queue that changesOf
 * finds, and compare names() on the page with storedNames() in the Map. A new backend object makes
 * the page forget its list, whereas the queue is found again by place and person; several tests
 * turn on that difference.
 */
import { beforeEach, describe, expect, it, vi } from 'vitest';
import type { Dashboard } from '../../core/reports/dashboard/dashboard';
import { configStore } from '../../state/config-store';
import { projectStore } from '../../state/project-store';
import type { StorageBackend } from '../../storage/backend';
import { changeDashboard, chooseSlices, undoEdit } from './edit-dashboard';
import { reportsStore, setEditing, shownDashboard } from './reports-store';
import { changesOf } from './saved-changes';
import {
  applyWizardResult,
  createFromTemplate,
  deleteDashboard,
  reloadDashboards,
  saveAsTemplate,
} from './stored-dashboards';

// Without a yes, deleteDashboard returns before it has touched anything.
vi.mock('../../ui/dialogs/questions', () => ({ askBeforeLoss: async () => true }));

const board = (id: string, more: Partial<Dashboard> = {}): Dashboard => ({
  ...{ id, name: id, projectId: null, widgets: [], updatedAt: '' },
  ...more,
});

let stored: Map<string, Dashboard>;
let backend: StorageBackend;

/**
 * The expected order is by name here, but by first insertion in storedNames: once A is called
 * Theirs, this gives B, Theirs and the other Theirs, B.
 */
const names = () => reportsStore.getState().dashboards?.map(({ name }) => name);
const storedNames = () => [...stored.values()].map(({ name }) => name);
const rename = (name: string, id?: string) => changeDashboard((dashboard) => ({ ...dashboard, name }), id);
const choose = (value: string) =>
  changeDashboard((dashboard) => ({ ...dashboard, slices: [{ dimension: 'wbs1', values: [value] }] }));
const refuse = () => Promise.reject(new Error('The place is offline.'));
const saidInRed = { message: { text: expect.stringContaining('The place is offline.'), tone: 'failed' } };

/** An answer of the place that comes when the test says so. */
function held<Value>() {
  let answer!: (value: Value) => void;
  const promise = new Promise<Value>((resolve) => {
    answer = resolve;
  });
  return { promise, answer };
}

beforeEach(async () => {
  stored = new Map(['A', 'B'].map((id) => [id, board(id)]));
  backend = {
    ...configStore.getState().backend,
    place: 'test',
    listDashboards: async () => [...stored.values()],
    getDashboard: async (id) => stored.get(id) ?? null,
    listProjects: async () => [],
    saveDashboard: async (dashboard) => void stored.set(dashboard.id, dashboard),
    deleteDashboard: async (id) => void stored.delete(id),
  };
  configStore.setState({ backend });
  await reloadDashboards();
});

it('shows the first dashboard that is no template, and keeps the shown one', async () => {
  stored = new Map([board('A', { isTemplate: true }), board('B'), board('C')].map((one) => [one.id, one]));
  // Another object makes reloadDashboards drop the list it holds; otherwise A, shown since
  // beforeEach, would stay shown.
  configStore.setState({ backend: { ...backend } });
  await reloadDashboards();
  expect(reportsStore.getState()).toMatchObject({ shownId: 'B', isEditing: false });
  stored.delete('B');
  await reloadDashboards();
  expect(shownDashboard()?.id).toBe('C');
  stored.delete('C');
  await reloadDashboards();
  expect(shownDashboard()?.id).toBe('A');
});

it('says so when the dashboards cannot be listed, and lists them when asked again', async () => {
  const other: StorageBackend = { ...backend, listDashboards: refuse };
  configStore.setState({ backend: other });
  await reloadDashboards();
  expect(reportsStore.getState()).toMatchObject({ dashboards: null, hasFailedListing: true, ...saidInRed });
  other.listDashboards = backend.listDashboards;
  await reloadDashboards();
  expect(reportsStore.getState()).toMatchObject({ hasFailedListing: false, shownId: 'A', message: null });
});

it('keeps a change that is not saved yet, or was made meanwhile, over an older answer', async () => {
  const answer = held<Dashboard[]>();
  const old = [...stored.values()];
  backend.listDashboards = () => answer.promise;
  rename('A1');
  // Runs as far as the pending answer before it returns, so the listing has already noted that A
  // is unsaved and which dashboards it knew. A1 then survives the old answer as an unsaved change,
  // and B1 because its object was not among those known.
  const loading = reloadDashboards();
  rename('B1', 'B');
  await changesOf(backend).flush();
  answer.answer(old);
  await loading;
  expect([names(), storedNames()]).toEqual([
    ['A1', 'B1'],
    ['A1', 'B1'],
  ]);
});

it('undoes no change that somebody else has made since', async () => {
  rename('A1');
  await changesOf(backend).flush();
  await reloadDashboards();
  undoEdit();
  expect(names()).toEqual(['A', 'B']);
  await changesOf(backend).flush();
  rename('A2');
  await changesOf(backend).flush();
  // Replaces what the undo step was made on, so undoEdit must leave Theirs alone, while above it
  // could still turn A1 back into A after a reload.
  stored.set('A', board('A', { name: 'Theirs' }));
  await reloadDashboards();
  undoEdit();
  expect(names()).toEqual(['B', 'Theirs']);
});

it('deletes for good, whatever was still to be saved or listed', async () => {
  const answer = held<Dashboard[]>();
  backend.listDashboards = () => answer.promise;
  const loading = reloadDashboards();
  const dashboard = shownDashboard()!;
  rename('A1');
  await deleteDashboard(dashboard);
  // A is off the list by now, so this finds nothing to change and queues no save that would bring
  // it back.
  rename('A2', dashboard.id);
  await changesOf(backend).flush();
  // This answer was asked for before the deletion and still names A; deletedIds keeps it out.
  answer.answer([board('A'), board('B')]);
  await loading;
  expect([names(), storedNames(), shownDashboard()?.id]).toEqual([['B'], ['B'], 'B']);
});

it('gives back a dashboard that could not be deleted, with its changes', async () => {
  rename('A1');
  // deleteDashboard takes A off the list and drops its queued change before it asks the place, so
  // after this refusal it has to put both back. The flush below stores A1 only if the change was
  // resumed.
  backend.deleteDashboard = refuse;
  await deleteDashboard(shownDashboard()!);
  expect(reportsStore.getState()).toMatchObject({ shownId: 'A', isBusy: false, ...saidInRed });
  await changesOf(backend).flush();
  expect([names(), storedNames()]).toEqual([
    ['A1', 'B'],
    ['A1', 'B'],
  ]);
});

it('says in red what could not be saved, until it is', async () => {
  const save = backend.saveDashboard;
  // Both save before they add to the list, so a refusal leaves just A and B there. Each run clears
  // the message first, so the red text is its own.
  for (const work of [() => createFromTemplate('status'), () => saveAsTemplate(shownDashboard()!)]) {
    backend.saveDashboard = refuse;
    await work();
    expect([names(), reportsStore.getState()]).toMatchObject([['A', 'B'], saidInRed]);
  }
  backend.saveDashboard = save;
  await saveAsTemplate(shownDashboard()!);
  expect(reportsStore.getState()).toMatchObject({
    shownId: 'A',
    message: { text: 'Saved "A (template)" under My templates.', tone: 'done' },
  });
});

it('tells of a change that could not be saved until it is, whatever else there is to say', async () => {
  const { saveDashboard } = backend;
  let isOffline = true;
  // Asks isOffline at each save, so the place can come back without a new backend object, which
  // would reset unsaved on the next reload.
  backend = { ...backend, saveDashboard: (dashboard) => (isOffline ? refuse() : saveDashboard(dashboard)) };
  configStore.setState({ backend });
  await reloadDashboards();
  rename('A1');
  await changesOf(backend).flush();
  await reloadDashboards();
  expect(reportsStore.getState().unsaved?.text).toBe('“A1” could not be saved: The place is offline.');
  isOffline = false;
  await changesOf(backend).flush();
  expect(reportsStore.getState().unsaved).toBeNull();
});

describe('after the session has ended', () => {
  const signIn = async (name: string) => {
    const user = { email: `${name}@site.example`, name, role: 'planner' as const };
    // A new object with a working save, as after a new sign-in. For a person seen before,
    // changesOf still gives the old queue, whose saves then move on to this backend.
    backend = { ...backend, user, saveDashboard: async (dashboard) => void stored.set(dashboard.id, dashboard) };
    configStore.setState({ backend });
    await reloadDashboards();
    return backend;
  };
  const loseSession = async () => {
    backend.saveDashboard = refuse;
    rename('A1');
    await changesOf(backend).flush();
  };

  it('saves what could not be saved as soon as the same person has signed in again', async () => {
    await signIn('Ann');
    await loseSession();
    await signIn('Ben');
    await changesOf(backend).flush();
    // Ann's A1 waits in her own queue, neither shown to Ben nor stored under his name.
    expect([names(), storedNames()]).toEqual([
      ['A', 'B'],
      ['A', 'B'],
    ]);
    await signIn('Ann');
    await changesOf(backend).flush();
    expect([names(), storedNames(), changesOf(backend).unsaved().size]).toEqual([['A1', 'B'], ['A1', 'B'], 0]);
  });

  it('makes a copy of it beside what others have stored since', async () => {
    await signIn('Ann');
    await loseSession();
    // Their clock is slow.
    stored.set('A', board('A', { name: 'Theirs', updatedAt: '2000-01-01T00:00:00.000Z' }));
    await signIn('Ann');
    await changesOf(backend).flush();
    // The late save meets Theirs and only queues the copy, so it takes another flush to store it.
    await changesOf(backend).flush();
    const copy = expect.stringMatching(/^A1 \(changes by Ann, .*\d\d:\d\d\)$/);
    expect([names(), storedNames()]).toEqual([
      [copy, 'B', 'Theirs'],
      ['Theirs', 'B', copy],
    ]);
    expect(reportsStore.getState()).toMatchObject({
      unsaved: null,
      copies: [expect.stringMatching(/^“Theirs” has been changed elsewhere since\..*“A1 \(changes by Ann/)],
    });
    // The copy has taken over as the shown dashboard, so a rename without an id goes to it and not
    // to Theirs.
    rename('Mine');
    await changesOf(backend).flush();
    expect(storedNames()).toEqual(['Theirs', 'B', 'Mine']);
  });

  // In both rows the dashboard still has the stateMark it had before the changes, so keepBeside
  // drops the change and puts Theirs in its place.
  it.each([
    ['taken back', () => loseSession().then(undoEdit)],
    ['chosen in a slicer', async () => choose('Civil')],
  ])('makes no copy of what was only %s', async (_, change) => {
    await signIn('Ann');
    backend.saveDashboard = refuse;
    await change();
    await changesOf(backend).flush();
    stored.set('A', board('A', { name: 'Theirs' }));
    await signIn('Ann');
    await changesOf(backend).flush();
    expect([names(), storedNames()]).toEqual([
      ['B', 'Theirs'],
      ['Theirs', 'B'],
    ]);
  });
});

it('sends no changes of a viewer, who hears of it when customising', async () => {
  const viewer = { email: 'vic@site.example', name: 'Vic', role: 'viewer' } as const;
  backend = { ...backend, user: viewer };
  configStore.setState({ backend });
  await reloadDashboards();
  chooseSlices([{ dimension: 'wbs1', values: ['Civil'] }]);
  expect(reportsStore.getState().message).toBeNull();
  setEditing(true);
  rename('A1');
  expect(reportsStore.getState().message).toMatchObject({ tone: 'failed' });
  // The new name shows on the page alone; nothing waits to be sent.
  expect([names(), changesOf(backend).unsaved().size]).toEqual([['A1', 'B'], 0]);
});

it('makes a dashboard for the open project from an own template, and sets the shown one up', async () => {
  // With a version, this counts as the stored copy of the open project, so p1 wins over the
  // template's p0.
  projectStore.setState({ copies: [{ place: 'test', id: 'p1', version: 1 }] });
  stored.set('T', board('T', { name: 'Weekly (template)', isTemplate: true, projectId: 'p0' }));
  await reloadDashboards();
  await createFromTemplate('T');
  expect(shownDashboard()).toMatchObject({ name: 'Weekly', projectId: 'p1' });
  expect(shownDashboard()).not.toHaveProperty('isTemplate');
  expect(reportsStore.getState().isEditing).toBe(true);

  const setup = { projectId: null, baselineId: 'b1', schedule: null };
  // Without a template the wizard only sets up the shown dashboard: projectId and baselineId are
  // taken, the name is not.
  await applyWizardResult({ ...setup, name: 'Ignored' });
  expect(shownDashboard()).toMatchObject({ name: 'Weekly', projectId: null, baselineId: 'b1' });
  undoEdit();
  expect(shownDashboard()).toMatchObject({ projectId: 'p1' });
  await applyWizardResult({ ...setup, template: 'planning', name: 'Site' });
  expect(shownDashboard()).toMatchObject({ name: 'Site', baselineId: 'b1', widgets: { length: 11 } });
});
