import { BoxGeometry, Group, Mesh, MeshLambertMaterial } from 'three';
import { roundTo } from '../../basics/numbers';
import type { ElementState, Point3 } from '../../core/model/records';
import type { DrawnElement, Easel, Look } from './look';
import { Painter } from './painter';

export const hidden: ElementState = { visible: false, color: null, transparency: 0 };
export const ghost: ElementState = { visible: true, color: '#9aa5b1', transparency: 0.85 };
export const underWay: ElementState = { visible: true, color: '#2e9d4f', transparency: 0.25 };

/** An element as a loader makes it: a group at the origin, with geometry that stands in its place. */
export function block(centre: Point3, size: Point3 = [2, 2, 2]): Group {
  return new Group().add(new Mesh(new BoxGeometry(...size).translate(...centre), new MeshLambertMaterial()));
}

/** An easel that only notes what it is told. */
export class RecordingEasel implements Easel {
  elements: readonly DrawnElement[] = [];
  looks: Look[] = [];
  strokes = 0;

  setElements(elements: readonly DrawnElement[]): void {
    this.elements = elements;
    this.looks = [];
  }

  setLook(place: number, look: Look): void {
    this.looks[place] = look;
    this.strokes++;
  }
}

/** A painter with some objects, and the look that its easel has of each element. */
export function paintedScene(objectsById: Record<string, Group>) {
  const easel = new RecordingEasel();
  const painter = new Painter(easel);
  const objects = new Map(Object.entries(objectsById));
  painter.setObjects(objects);
  const look = (id: string) => {
    painter.settle();
    return easel.looks[painter.entries.get(id)!.place];
  };
  const show = (states: Record<string, ElementState>, motions: Record<string, [Point3, yaw: number]> = {}) =>
    painter.applyFrame(
      new Map(Object.entries(states)),
      new Map(Object.entries(motions).map(([id, [offset, yaw]]) => [id, { offset, yaw }])),
    );
  return { easel, painter, objects, look, show };
}

/** A point without its rounding errors. */
export function rounded(point: readonly number[] | undefined | null): number[] | undefined {
  return point?.map((value) => roundTo(value, 3));
}
