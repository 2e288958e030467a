import { type Box3, type Object3D, type PerspectiveCamera, Plane, Ray, Vector3 } from 'three';
import type { Point3 } from '../../../core/model/records';
import { ownBox, type ViewerEntry } from '../entries';
import { isAtRest } from '../paint';
import type { Painter } from '../painter';
import { rayAtRest } from '../placement';
import { distanceToObject } from './mesh-hit';

export interface ScreenPoint {
  clientX: number;
  clientY: number;
}

export interface ElementHit {
  id: string;
  point: Point3;
}

/** In metres. A point on a surface may come out a little before or behind it. */
const surfaceTolerance = 1e-3;

type ScreenArea = Pick<DOMRect, 'left' | 'top' | 'width' | 'height'>;

/** The ray from the camera through a point of the area that its picture fills. */
export function rayThrough({ clientX, clientY }: ScreenPoint, area: ScreenArea, camera: PerspectiveCamera): Ray {
  const x = ((clientX - area.left) / (area.width || 1)) * 2 - 1;
  const y = 1 - ((clientY - area.top) / (area.height || 1)) * 2;
  // Unprojecting a point would round it by where the depth range happens to begin and end.
  const [wide, , , , , high, , , right, up] = camera.projectionMatrix.elements;
  const direction = new Vector3((x + right) / wide, (y + up) / high, -1).applyQuaternion(camera.quaternion);
  return new Ray(camera.position.clone(), direction.normalize());
}

/**
 * The first element on a ray that is neither hidden nor ghosted. Clips and cuts do not count, so where a part of a split
 * element is hidden, it is the first other part.
 */
export function hit(painter: Painter, ray: Ray): ElementHit | null {
  const counts = (entry: ViewerEntry) => entry.look.visible && !painter.isGhosted(entry);
  const found = firstOnRay(painter, ray, counts);
  if (!found) return null;
  const isThere = (entry: ViewerEntry) =>
    entry.object === found.entry.object && counts(entry) && isInSlice(entry, ray, found.distance);
  const { id } = (found.entry.segment && painter.entriesOf().find(isThere)) || found.entry;
  return { id, point: ray.at(found.distance, new Vector3()).toArray() };
}

/** Whether `hit` passes through a ghosted element on this ray. */
export function meetsGhost(painter: Painter, ray: Ray): boolean {
  const found = firstOnRay(painter, ray);
  return found !== null && painter.isGhosted(found.entry);
}

/** How far along a ray the first thing is drawn, ghosted or not. */
export function distanceToModel(painter: Painter, ray: Ray): number | null {
  return firstOnRay(painter, ray)?.distance ?? null;
}

/** Where a ray meets the ground at height 0. */
export function groundPoint(ray: Ray): Point3 | null {
  const point = ray.intersectPlane(new Plane(new Vector3(0, 1, 0), 0), new Vector3());
  return point && [point.x, 0, point.z];
}

interface Meeting {
  entry: ViewerEntry;
  distance: number;
}

/** Tries the boxes of all visible elements, then the triangles of the nearest, until no box can hold a nearer one. */
function firstOnRay(painter: Painter, ray: Ray, counts?: (entry: ViewerEntry) => boolean): Meeting | null {
  painter.settle();
  const turned = new Ray();
  const rayFor = (entry: ViewerEntry) => (isAtRest(entry.look) ? ray : rayAtRest(entry, ray, turned));
  const boxes: Meeting[] = [];
  for (const entry of painter.entries.values()) {
    if (!entry.look.visible) continue;
    const distance = distanceToBox(entry.box, rayFor(entry));
    if (distance < Infinity && (!counts || counts(entry))) boxes.push({ entry, distance });
  }
  // The sort is stable, so the parts of a split element stay in their order.
  boxes.sort((a, b) => a.distance - b.distance);

  let first: Meeting | null = null;
  const tried = new Set<Object3D>();
  for (const { entry, distance: boxDistance } of boxes) {
    if (first && boxDistance > first.distance) break;
    if (isAtRest(entry.look)) {
      if (tried.has(entry.object)) continue;
      tried.add(entry.object);
    }
    const distance = distanceToObject(entry.object, rayFor(entry));
    if (distance < (first?.distance ?? Infinity)) first = { entry, distance };
  }
  return first;
}

/** Whether a point of the ray lies in a part's slice of its element, wherever that has been moved. */
function isInSlice(part: ViewerEntry, ray: Ray, distance: number): boolean {
  const point = rayAtRest(part, ray, new Ray()).at(distance, new Vector3());
  return ownBox(part).distanceToPoint(point) < surfaceTolerance;
}

const boxPoint = new Vector3();

function distanceToBox(box: Box3, ray: Ray): number {
  if (!ray.intersectBox(box, boxPoint)) return Infinity;
  return box.containsPoint(ray.origin) ? 0 : boxPoint.distanceTo(ray.origin);
}
