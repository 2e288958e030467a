/*
 * Takes a project with links, a group, a path and section cuts through a series of changed model
 * issues, in IFC and glTF, and expects its work to stay at the same elements and places. Each
 * round saves the project as text, opens it in an emptied store and imports the next issue, so the
 * matching has only what the project file carries. Ids and cut positions may change on the way, so
 * results are compared by element names and in metres.
 */
import { beforeEach, expect, test, vi } from 'vitest';
import type { Point3 } from '../../core/model/records';
import { wholeOf } from '../../core/model/segments';
import { exampleProject } from '../../core/schedule/example-project.fixture';
import { ifcFile } from '../../interchange/models/ifc/ifc-file.fixture';
import { restingBoxOf } from '../../interchange/models/main-box';
import { cubePrimitive, gltfFile } from '../../interchange/models/meshes/mesh-files.fixture';
import { parseProjectFile, projectParts, serializeProjectFile } from '../../interchange/project-file';
import { projectStore } from '../../state/project-store';
import { askBeforeLoss } from '../../ui/dialogs/questions';
import { importModelFile } from './import-model';
import { applyProjectFile } from './project-file';
import { replaceProject } from './replace-project';

vi.mock('../../ui/dialogs/questions');
vi.mock('../../interchange/models/ifc/load-ifc', async () => ({
  loadIfc: (await import('../../interchange/models/ifc/read-ifc.fixture')).loadIfcHere,
}));
vi.stubGlobal('document', { hidden: true });
vi.stubGlobal('self', globalThis);
vi.stubGlobal('ProgressEvent', Event);

interface Box {
  name: string;
  globalId: string;
  center: Point3;
  size: Point3;
}

const project = projectStore.getState;
const walls = ['A', 'B', 'C', 'D'];
/** At its height above the sea, and away from the file's origin. */
const wallAt = (name: string, x: number): Box => ({
  ...{ name, globalId: `${name}${x}`.padEnd(22, '0') },
  ...{ center: [x, 113.85, 0], size: [0.5, 3, 4] },
});
const building = walls.map((name, place) => wallAt(name, 2340 + place));
/**
 * The walls stand from 112.35 to 115.35 and the pile reaches from 102.35 to 112.35, so adding it
 * makes the model's box 10 m deeper while the walls stay put.
 */
const pile: Box = { ...wallAt('Pile', 2341), center: [2341, 107.35, 0], size: [0.5, 10, 0.5] };
const moved = (boxes: readonly Box[], ...way: Point3) =>
  boxes.map((box) => ({ ...box, center: box.center.map((metres, axis) => metres + way[axis]) as Point3 }));
/**
 * Thirty walls share one name and differ in their global ids. At x from 2345 to 2374, they stretch
 * the box to one side.
 */
const wing = Array.from({ length: 30 }, (_, place) => wallAt('Wing', 2345 + place));

const ifc = (boxes: readonly Box[]) => ifcFile({ boxes });
const gltf = (boxes: readonly Box[]) => {
  // A node is placed by its lowest corner: wall A, centred at 2340, 113.85, 0, gets the
  // translation 2339.75, 112.35, -2.
  const corner = ({ center, size }: Box) => center.map((middle, axis) => middle - size[axis] / 2);
  return gltfFile({
    nodes: boxes.map((box) => ({ name: box.name, mesh: 0, scale: box.size, translation: corner(box) })),
  });
};

/** What is seen at a height of the model's box, and where an element stands, in the scene. */
const heightOf = (fraction: number) => {
  // A cut's position is a share of the box, so it must change with the box to stay at one height.
  // Half of the 3 m walls is 1.5 m; with the pile below, the same place is 11.5 of 13 m, about
  // 0.885.
  const { min, max } = project().modelIssue!.box;
  return min[1] + fraction * (max[1] - min[1]);
};
const standing = (id: string) => {
  const { modelShapes, segments } = project();
  const objects = modelShapes && 'objects' in modelShapes ? modelShapes.objects : new Map();
  const { min } = restingBoxOf(objects.get(wholeOf(segments, id))!);
  // Rounds to millimetres. Adding 0 turns -0 into 0, which `toEqual` would take for a different
  // number.
  return min.toArray().map((metres) => Math.round(metres * 1000) / 1000 + 0);
};

/** All that was saved, by the names of elements and in metres. */
function whatIsSaved() {
  const { elements, links, groups, paths, presentation, view3d } = project();
  const named = (id: string) => [elements.find((element) => element.id === id)?.name, ...standing(id)];
  const [{ camera, view }] = presentation.viewpoints;
  const heights = [view, presentation.animations[0].view[0].view, view3d].map(({ cuts }) => heightOf(cuts[0].pos));
  return {
    links: links.map(({ elementId, activityId }) => [activityId, ...named(elementId)]),
    members: [...groups, ...paths].map(({ elementIds }) => elementIds.map(named)),
    points: paths[0].points,
    camera,
    heights: heights.map((metres) => Math.round(metres * 1000) / 1000),
  };
}

function saveAndOpen(): void {
  const text = serializeProjectFile(projectParts(project()));
  // Without the reset, `applyProjectFile` would find the last issue still loaded and could keep
  // it.
  projectStore.setState(projectStore.getInitialState());
  applyProjectFile(parseProjectFile(text));
}

beforeEach(() => {
  vi.resetAllMocks();
  projectStore.setState(projectStore.getInitialState());
  replaceProject(exampleProject({ A: {}, B: {}, C: {}, D: {} }));
});

test.each([
  ['ifc', ifc],
  ['gltf', gltf],
])('what was saved for an %s file stays at its elements and places in the next issues', async (format, fileOf) => {
  const load = async (name: string, boxes: readonly Box[]) =>
    importModelFile(`${name}.${format}`, new Uint8Array(await fileOf(boxes)));
  await load('january', building);
  const { setLinks, setGroups, setPaths, setPresentation, setView3d, elements, schedule } = project();
  const ids = elements.map(({ id }) => id);
  const half = (number: number) => ({
    ...{ id: `${ids[1]}#x${number}of2`, parentId: ids[1], name: `Half ${number}`, axis: 'x' as const },
    ...{ from: (number - 1) / 2, to: number / 2 },
  });
  project().setParts({ segments: [half(1), half(2)] });
  // The halves take the place of the second wall, which makes five links for four activities: the
  // fifth goes to the first activity again.
  const linked = [ids[0], half(1).id, half(2).id, ids[2], ids[3]];
  setLinks(
    linked.map((elementId, place) => ({
      elementId,
      activityId: schedule!.activities[place % 4].id,
      profileId: 'install',
    })),
  );
  setGroups([{ id: 'g', name: 'Group', color: '#7c3aed', elementIds: [ids[3], half(1).id] }]);
  setPaths([
    {
      id: 'p',
      name: 'Path',
      activityId: 'A',
      elementIds: [ids[0]],
      points: [
        [0, 0, 0],
        [5, 0, 0],
      ],
      orient: false,
    },
  ]);
  const view = { cuts: [{ id: 'c', axis: 'y' as const, pos: 0.5, flip: false, on: true }], box: null };
  const camera = { pos: [9, 9, 9] as Point3, target: [0, 1, 0] as Point3, fov: 45 };
  setView3d(view);
  setPresentation({
    viewpoints: [{ id: 'v', name: 'View', time: null, camera, view, createdAt: '' }],
    animations: [{ id: 'a', name: 'Film', duration: 9, camera: [], time: [], view: [{ t: 0, view }] }],
  });
  const before = whatIsSaved();
  expect(before.heights).toEqual([1.5, 1.5, 1.5]);

  // The order matters, as each issue starts from what the one before has left. The second February
  // adds the pile under an unchanged file name. March puts the wing between the first wall and the
  // others, which shifts their places in the file. June brings the foot of the walls down to 0,
  // and July moves the whole model 400 km along two axes.
  const issues: [string, Box[]][] = [
    ['january', building],
    ['february', building],
    ['february', [pile, ...building]],
    ['march', [pile, building[0], ...wing, ...building.slice(1)]],
    ['april', building],
    ['may', moved(building, 0, 50, 0)],
    ['june', moved([pile, ...building], 30, -112.35, 0)],
    ['july', moved([pile, ...building], 400_000, 0, -400_000)],
    ['august', moved(building, 30, 0, 0)],
  ];
  for (const [name, boxes] of issues) {
    saveAndOpen();
    // Opening has cleared the cuts of the view, and `whatIsSaved` reads the first one, so the
    // saved viewpoint supplies it again.
    setView3d(project().presentation.viewpoints[0].view);
    await load(name, boxes);
    expect(whatIsSaved()).toEqual(before);
    expect(project().status).toMatch(/ 5 existing links kept\.$/);
    // Importing the same issue again must leave the very same objects: `toBe` fails even for an
    // equal copy.
    const parts = projectParts(project());
    await load(name, boxes);
    for (const [part, value] of Object.entries(parts)) expect(project()[part as keyof typeof parts]).toBe(value);
  }
  expect(askBeforeLoss).not.toHaveBeenCalled();
});

test('one of many parts that share a shape of several materials is found by its own name', async () => {
  const load = (...names: string[]) => {
    const meshes = [{ name: 'Window', primitives: [cubePrimitive, cubePrimitive] }];
    return importModelFile('a.gltf', gltfFile({ nodes: names.map((name) => ({ name, mesh: 0 })), meshes }));
  };
  await load('West', 'East');
  // The number after # follows the node's place in the file: East has 1 behind West, and 2 once
  // South comes first. The nodes share one mesh, so its name can't tell them apart.
  project().setLinks([{ elementId: 'a.gltf#1.1', activityId: 'A', profileId: 'install' }]);
  await load('South', 'West', 'East');
  expect(project().links[0].elementId).toBe('a.gltf#2.1');
});
