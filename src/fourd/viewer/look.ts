import type { Box3, Object3D } from 'three';
import type { ClipBox, Point3 } from '../../core/model/records';

/** How an element is drawn, with its state, selection, focus, path and explode all taken into account. */
export interface Look {
  visible: boolean;
  /** Null: the element's own materials, whose own opacity then counts as well. */
  color: string | null;
  opacity: number;
  /** The fractions of the element's box that are drawn. They move and turn with it. */
  clip: ClipBox | null;
  offset: Point3;
  /** Radians about the upright through the centre of the element's box. */
  yaw: number;
}

/** An element at rest. The parts of a split element have one object and one box. */
export interface DrawnElement {
  object: Object3D;
  box: Box3;
}

/** All that the rules of the viewer know of drawing, so that they run without a graphics card. */
export interface Easel {
  /** Takes the place of the elements drawn so far. Each is given its look before the next picture. */
  setElements: (elements: readonly DrawnElement[], modelBox: Box3) => void;
  /** The element is named by its place in the list. */
  setLook: (place: number, look: Look) => void;
}
