import {
  Box3,
  Box3Helper,
  BufferGeometry,
  Group,
  Line,
  LineBasicMaterial,
  Mesh,
  MeshBasicMaterial,
  type Object3D,
  SphereGeometry,
  Vector3,
} from 'three';
import type { EquipmentPath, Point3 } from '../../core/model/records';
import { releaseObjects } from './release';

const pathColor = '#7c3aed';
const draftColor = '#ff7a00';
const outlineColor = '#e10600';

/** What is drawn over the model: the equipment paths and the outline of the section box. */
export class Overlay {
  /** The box around the paths. */
  readonly pathBox = new Box3();

  private readonly paths = new Group();
  private readonly outline = new Group();

  constructor(parent: Object3D) {
    parent.add(this.paths, this.outline);
  }

  setPaths(paths: readonly Pick<EquipmentPath, 'points'>[], draft: readonly Point3[]): void {
    const drawings = paths.flatMap(({ points }) => pathDrawing(points, pathColor));
    refill(this.paths, [...drawings, ...pathDrawing(draft, draftColor)]);
    this.pathBox.setFromObject(this.paths);
  }

  setOutline(bounds: Box3 | null): void {
    refill(this.outline, bounds ? [new Box3Helper(bounds, outlineColor)] : []);
  }

  dispose(): void {
    this.setPaths([], []);
    this.setOutline(null);
  }
}

function refill(group: Group, objects: readonly Object3D[]): void {
  releaseObjects(group.children);
  group.clear();
  for (const object of objects) group.add(object);
}

/** A line through the points and a ball on each, seen through whatever stands before them. */
function pathDrawing(points: readonly Point3[], color: string): Object3D[] {
  if (points.length === 0) return [];
  // See-through elements are drawn after all solid things, so only what counts as see-through can come after them.
  const onTop = { color, depthTest: false, transparent: true };
  const places = points.map(([x, y, z]) => new Vector3(x, y + 0.05, z));
  const ballShape = new SphereGeometry(0.35, 12, 8);
  const ballMaterial = new MeshBasicMaterial(onTop);
  const balls = places.map((place) => {
    const ball = new Mesh(ballShape, ballMaterial);
    ball.position.copy(place);
    ball.renderOrder = 11;
    return ball;
  });
  if (places.length < 2) return balls;
  // Measured from its first point, the line stays exact however far from the origin the site lies.
  const course = new BufferGeometry().setFromPoints(places.map((place) => place.clone().sub(places[0])));
  const line = new Line(course, new LineBasicMaterial(onTop));
  line.position.copy(places[0]);
  line.renderOrder = 10;
  return [line, ...balls];
}
