/*
 * Checks what reading a 3D model does to the open project's links, splits, model name and model
 * position, also when a second model or another project arrives during the reading. Models are
 * mostly small texts of cubes that go through the real import, and results are read from the
 * shared project store. Each test starts from the same loaded sample, with questions that get no
 * consent until the test gives it.
 */
import { beforeEach, expect, test, vi } from 'vitest';
import type { ModelIssue, Point3 } from '../../core/model/records';
import { exampleProject } from '../../core/schedule/example-project.fixture';
import { objCube } from '../../interchange/models/meshes/mesh-files.fixture';
import { makeProjectFile, projectParts } from '../../interchange/project-file';
import { buildSampleProject } from '../../interchange/samples/registry';
import { pickFile } from '../../platform/files';
import { projectStore } from '../../state/project-store';
import { askBeforeLoss } from '../../ui/dialogs/questions';
import { importModelFile } from './import-model';
import { applyProjectFile, openProjectFile } from './project-file';
import { loadSample } from './samples';

vi.mock('../../platform/files');
vi.mock('../../ui/dialogs/questions');
vi.stubGlobal('document', { hidden: true });

/**
 * This is the getter itself: each project() call reads the state of that moment, whereas a result
 * kept in a constant stays as it was.
 */
const project = projectStore.getState;
const importText = (name: string, text: string) => importModelFile(name, new TextEncoder().encode(text));
const link = (elementId: string) => ({ elementId, activityId: 'a', profileId: 'install' });
/**
 * The id is the parent's with "/1" added, so partOf('a.obj#1') is what a link to "a.obj#1/1"
 * points at.
 */
const partOf = (parentId: string) => ({ id: `${parentId}/1`, parentId, name: '', axis: 'x' as const, from: 0, to: 1 });

/** Does something once, when the next model is being read. */
function whileReading(action: () => void): void {
  // The listener is removed before the action runs, because the action may start another import
  // whose own status would set it off again.
  const stop = projectStore.subscribe(() => {
    if (!project().status.startsWith('Reading the model')) return;
    stop();
    action();
  });
}

// After the reset askBeforeLoss returns undefined, which counts as a refusal.
beforeEach(() => {
  vi.resetAllMocks();
  loadSample('rc');
});

test('a model keeps the links to its elements and to their parts, and takes others away only with consent', async () => {
  const segments = [partOf('a.obj#1'), partOf('gone')];
  // The file holds two cubes, a.obj#0 and a.obj#1. So "gone" and "gone/1" are the 2 of 4 links at
  // stake, and the part of "gone" is the 1 of 2 splits.
  projectStore.setState({ segments, links: ['a.obj#0', 'a.obj#1/1', 'gone', 'gone/1'].map(link) });
  const before = project();
  await importText('a.obj', objCube(25_000) + objCube(1));
  expect(askBeforeLoss).toHaveBeenCalledExactlyOnceWith(
    expect.stringContaining('the elements of 2 of 4 links and 1 of 2 splits that belong to Demo model.'),
  );
  expect(project()).toEqual({ ...before, status: 'Model not loaded.' });

  vi.mocked(askBeforeLoss).mockResolvedValue(true);
  await importText('a.obj', objCube(25_000) + objCube(1));
  expect(project().links).toEqual(['a.obj#0', 'a.obj#1/1'].map(link));
  // The reading time differs from run to run, so it is set to 0.1 s before the comparison.
  expect(project().status.replace(/\d+\.\d s/, '0.1 s')).toBe(
    'Loaded a.obj: 2 elements in 0.1 s. 2 existing links kept. Scaled by 0.001 (the file looks like millimetres).',
  );
});

test.each(['a.obj', 'a.ifc'])('a failure to read %s changes nothing', async (name) => {
  const before = project();
  // Keeps the expected error out of the test output and records that it was logged once.
  const logged = vi.spyOn(console, 'error').mockImplementation(() => {});
  await importText(name, 'nonsense');
  expect(logged).toHaveBeenCalledExactlyOnceWith(expect.any(Error));
  expect(project()).toEqual({ ...before, status: expect.stringMatching(/^Model load failed: .*\.$/), busy: false });
});

test('a model that is overtaken by another never arrives, and so drops no links', async () => {
  // The link fits last.obj alone; neither of the other two models has that element.
  project().setLinks([link('last.obj#0')]);
  let later: Promise<unknown> | undefined;
  whileReading(() => {
    // Both imports start without waiting for each other while first.obj is still being read, so
    // three readings overlap.
    later = Promise.all([importText('second.obj', objCube(1)), importText('last.obj', objCube(1))]);
  });
  await importText('first.obj', objCube(1));
  // The import of first.obj can end before the others, so their promise has to be awaited before
  // the state is checked.
  await later;
  expect(project()).toMatchObject({ modelFileName: 'last.obj', links: [link('last.obj#0')], busy: false });
});

// Refusal leaves the newly opened sample with all its links; consent brings in a.obj, whose
// elements none of them fit, so 0 remain.
test.each([
  [false, buildSampleProject('gis').links.length],
  [true, 0],
])('a project opened meanwhile takes the model only with consent (%s)', async (consent, links) => {
  vi.mocked(askBeforeLoss).mockResolvedValue(consent);
  whileReading(() => loadSample('gis'));
  await importText('a.obj', objCube(1));
  expect(project().links).toHaveLength(links);
  expect(project().modelFileName === 'a.obj').toBe(consent);
});

test("a project opened over a sample keeps its own model's name and its splits until that model comes", async () => {
  const parts = { modelFileName: 'a.obj', segments: [partOf('a.obj#0')], links: [link('a.obj#0/1')] };
  vi.mocked(pickFile).mockResolvedValue(
    new File([JSON.stringify({ ...buildSampleProject('rc'), ...parts })], 'p.json'),
  );
  await openProjectFile.run();
  expect(project().status).toBe('Opened project (1 link). Model: a.obj. Load the 3D model to see links.');
  expect(projectParts(project())).toMatchObject(parts);
  // No consent is given in this test, so the link and the split must fit the model without a
  // question.
  await importText('a.obj', objCube(1));
  expect(projectParts(project())).toMatchObject(parts);
});

const presentation = {
  viewpoints: [
    {
      ...{ id: 'v', name: 'View', time: null, createdAt: '', view: { cuts: [], box: null } },
      camera: { pos: [9, 9, 9] as Point3, target: [0, 0, 0] as Point3, fov: 45 },
    },
  ],
  animations: [],
};

test('a model stands where the views want it of a project that is opened while it is being read', async () => {
  const box = { min: [-9, -9, -9] as Point3, max: [9, 9, 9] as Point3 };
  // A cube of size 2 would by itself get the origin [1, 0, 1], as the next test shows, so [3, 0,
  // 3] can only come from this stored record.
  const modelIssue: ModelIssue = { origin: [3, 0, 3], box, names: [], landmarks: [] };
  const stored = { ...buildSampleProject('rc'), links: [], modelFileName: 'a.obj', modelIssue, presentation };
  whileReading(() => applyProjectFile(stored));
  await importText('a.obj', objCube(2));
  expect(project().modelIssue?.origin).toEqual([3, 0, 3]);
  expect(project().status).toMatch(/ kept\.$/);
});

test('a project that was stored for another model than the loaded one goes on without where that stands', async () => {
  vi.mocked(askBeforeLoss).mockResolvedValue(true);
  // This cube is ten times the size of the one in a.obj, so an origin carried over from it would
  // show in the result.
  await importText('other.obj', objCube(20));
  const stored = { ...buildSampleProject('rc'), links: [] };
  applyProjectFile({ ...stored, modelFileName: 'a.obj', presentation });
  await importText('a.obj', objCube(2));
  expect(project().modelIssue?.origin).toEqual([1, 0, 1]);
  loadSample('rc');
  expect(project().modelIssue).toBeNull();
});

test('a stored project does not take the elements of another issue for its own', async () => {
  // Names the cubes, so that the same element can be found again at another position in the file.
  const cubes = (...names: string[]) => names.map((name) => objCube(1).replace('Cube', name)).join('');
  vi.mocked(askBeforeLoss).mockResolvedValue(true);
  await importText('a.obj', cubes('Wall', 'Slab'));
  project().setLinks([link('a.obj#0')]);
  const stored = makeProjectFile(projectParts(project()));
  applyProjectFile(stored);
  // The loaded model is still the one the project was stored with, so its two elements stay.
  expect(project().elements).toHaveLength(2);
  await importText('a.obj', cubes('Slab', 'Wall'));
  // Wall has moved from a.obj#0 to a.obj#1, and its link has followed it by name.
  expect(project().links).toEqual([link('a.obj#1')]);
  applyProjectFile(stored);
  // The stored link means Wall by a.obj#0, but in the loaded issue that is Slab. The file name is
  // the same, yet the elements are dropped and the link stays as stored.
  expect(project()).toMatchObject({ elements: [], modelShapes: null, links: [link('a.obj#0')] });
});

test('a project that was stored with the model of the sample before it opens without that', () => {
  const sample = buildSampleProject('rc');
  // The same sample without its links still keeps the loaded elements; it is the other schedule
  // below that makes them go.
  applyProjectFile({ ...sample, links: [] });
  expect(project().elements).not.toEqual([]);
  applyProjectFile({ ...sample, links: [], schedule: exampleProject({ A: {} }) });
  expect(project()).toMatchObject({ elements: [], modelShapes: null, modelFileName: null, rules: [] });
});
