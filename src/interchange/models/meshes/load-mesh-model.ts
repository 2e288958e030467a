/*
 * Turns the meshes of a file into scaled and placed geometry, grouped by element. The scene from
 * loadMeshFormat passes through the stages of buildModel: find the meshes, read their surfaces,
 * measure, name, and only then place. This order is needed because scale and origin follow from
 * the measured boxes, and placing needs both. The stages share one list of shapes, whose boxes
 * start empty and are filled by measuring.
 */
import { Box3, Group, Matrix4, Mesh, type Object3D, Vector3 } from 'three';
import { entryOf } from '../../../basics/grouping';
import { sum } from '../../../basics/numbers';
import { eachInSteps, type Steps, stages } from '../../../basics/steps';
import { withProgress } from '../../../basics/texts';
import type { ModelElement, ModelIssue, Point3 } from '../../../core/model/records';
import { runInSteps } from '../../../ui/timing';
import { mainBox } from '../main-box';
import { checkTriangleCount, type MeshModel, type ModelProgress } from '../mesh-model';
import { placesOf, sceneOrigin } from '../scene-origin';
import { describeElement, type FoundMesh, findMeshes } from './elements';
import { extensionOf, loadMeshFormat } from './formats';
import { modelMaterials } from './materials';
import { measure, placedGeometry, placementsOf } from './placing';
import { readSurface, type Surface } from './surface';
import { scaleOf } from './units';

/** The model in a glTF, GLB, OBJ, STL or FBX file, in metres and standing on the ground at the origin, unless that is kept. */
export async function loadMeshModel(
  name: string,
  bytes: Uint8Array,
  progress?: ModelProgress,
  kept: ModelIssue | null = null,
): Promise<MeshModel> {
  const showing = (text: string) => (share: number) => progress?.(withProgress(text, share));
  const reading = 'Reading the model…';
  progress?.(reading);
  const { root, unit } = await loadMeshFormat(name, bytes, showing(reading));
  return runInSteps(buildModel(name, root, unit, kept), showing('Placing the elements…'));
}

/** A mesh of the file that has something to show, and where it stands: once, or once for each instance. */
interface Shape {
  found: FoundMesh;
  /**
   * Shared by shapes of the same geometry, so no step may change it for one of them.
   */
  surface: Surface;
  placements: Matrix4[];
  /** Around all its placements, once they are measured. */
  box: Box3;
}

function* buildModel(
  fileName: string,
  root: Object3D,
  unit: number | undefined,
  kept: ModelIssue | null,
): Steps<MeshModel> {
  // Relative weights for the progress: placing counts for 10 parts of 19.
  const [finding, reading, measuring, naming, placing] = stages([2, 4, 2, 1, 10]);
  const meshes = yield* finding(findMeshes(root, fileName));
  const shapes = yield* reading(readShapes(meshes));
  if (shapes.length === 0) throw new Error('The file has no meshes.');
  // Checked before placing, which makes a geometry for each placement and would exhaust the memory
  // first.
  checkTriangleCount(sum(shapes.map(triangleCount)));

  yield* measuring(eachPlacement(shapes, ({ surface, box }, placement) => measure(surface, placement, box)));
  // Stray shapes far from the rest must not decide the unit or the origin.
  const box = mainBox(shapes.map((shape) => shape.box));
  const { scaled, ...note } = scaleOf(Math.max(...box.getSize(new Vector3()).toArray()), unit);
  // The middle of the underside, already in metres.
  const foot = box.getCenter(new Vector3()).setY(box.min.y).multiplyScalar(scaled);

  const format = extensionOf(fileName).toUpperCase();
  const elements: ModelElement[] = [];
  const objects = new Map<string, Group>();
  const boxes = new Map<string, Box3>();
  yield* naming(
    eachInSteps(shapes, ({ found, box }) => {
      // The first mesh found with an id describes the element; later ones only widen its box and
      // add geometry.
      if (!objects.has(found.id)) {
        objects.set(found.id, new Group());
        elements.push(describeElement(found, format));
      }
      entryOf(boxes, found.id, () => new Box3()).union(box);
    }),
  );
  const places = placesOf(boxes, scaled);
  const origin = sceneOrigin({ elements, places, origin: foot.toArray() }, kept);
  // Scales first and then shifts, since the origin is in metres: a point p ends at p * scaled -
  // origin.
  const toModel = new Matrix4()
    .makeTranslation(...(origin.map((metres) => -metres) as Point3))
    .scale(new Vector3(scaled, scaled, scaled));

  // Made once for the whole model, so that meshes can share materials.
  const materialsOf = modelMaterials();
  yield* placing(
    eachPlacement(shapes, function* ({ found, surface }, placement) {
      // The clone is needed because premultiply changes the matrix in place.
      const geometry = yield* placedGeometry(surface, placement.clone().premultiply(toModel));
      objects.get(found.id)!.add(new Mesh(geometry, materialsOf(found.mesh.material, geometry)));
    }),
  );
  return { elements, objects, places, origin, ...note };
}

function* readShapes(meshes: readonly FoundMesh[]): Steps<Shape[]> {
  const shapes: Shape[] = [];
  const surfaces = new Map<object, Surface>();
  // Weighted by vertex count, so large meshes take a larger share of the progress.
  const parts = stages(meshes.map(({ mesh }) => mesh.geometry.getAttribute('position')?.count ?? 0));
  for (const [place, found] of meshes.entries()) {
    const { mesh } = found;
    // Meshes of one geometry look alike, unless bones or morph targets bend them.
    const source = 'skeleton' in mesh || mesh.morphTargetInfluences ? mesh : mesh.geometry;
    if (!surfaces.has(source)) surfaces.set(source, yield* parts[place](readSurface(mesh)));
    const shape = { found, surface: surfaces.get(source)!, placements: placementsOf(mesh), box: new Box3() };
    // Shapes without triangles are dropped, which is how a file of only points or lines ends up
    // with no meshes.
    if (triangleCount(shape) > 0) shapes.push(shape);
  }
  return shapes;
}

/**
 * Three corners make a triangle, and each placement shows them all again.
 */
function triangleCount({ surface, placements }: Shape): number {
  return (surface.corners.length / 3) * placements.length;
}

/**
 * Runs the work for each shape at each placement and yields the share done, weighted by corners.
 * With one shape of 36 corners at two places, all is 72, and halfway through the second the share
 * is (36 + 0.5 * 36) / 72 = 0.75.
 */
function* eachPlacement(shapes: readonly Shape[], work: (shape: Shape, placement: Matrix4) => Steps): Steps {
  const all = 3 * sum(shapes.map(triangleCount));
  let done = 0;
  for (const shape of shapes) {
    const weight = shape.surface.corners.length;
    for (const placement of shape.placements) {
      for (const share of work(shape, placement)) yield (done + share * weight) / all;
      done += weight;
    }
  }
}
