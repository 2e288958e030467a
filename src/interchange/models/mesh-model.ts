import type { Object3D } from 'three';
import type { ModelInFile } from '../../core/model/next-issue';
import type { DemoBox } from '../samples/boxes';

/** The 3D object of each element, by its id. Nobody moves, recolours or hides them once they are made. */
export type ModelObjects = ReadonlyMap<string, Object3D>;

/** What a model file holds. */
export interface MeshModel extends ModelInFile {
  /** Groups of meshes whose geometry stands in its place, in metres, with y pointing up. */
  objects: ModelObjects;
  /** Tells the planner of a factor other than 1, and why it was taken. */
  scaleNote?: string;
}

/** The geometry of a model. A sample's stays plain boxes until it is shown, which spares other layouts the 3D library. */
export type ModelShapes = { objects: ModelObjects } | { boxes: readonly DemoBox[] };

/** Takes a text that tells how far the loading of a model is. By throwing, it ends the loading. */
export type ModelProgress = (text: string) => void;

/** Throws a sentence for too many. A few kilobytes of instances can stand for more than a browser has memory for. */
export function checkTriangleCount(count: number): void {
  if (count > mostTriangles)
    throw new Error(`The model has more than ${mostTriangles / 1e6} million triangles, which is too many to show.`);
}

const mostTriangles = 20_000_000;

/** The names of mesh files. Every other model file is read as IFC. */
export const modelFilePattern = /\.(glb|gltf|obj|stl|fbx)$/i;
