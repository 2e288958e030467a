import type { Object3D } from 'three';
import type { ModelElement } from '../../core/model/records';
import type { DemoBox } from '../samples/boxes';

/** The 3D object of each element, by its id. Nobody moves, recolours or hides them once they are made. */
export type ModelObjects = ReadonlyMap<string, Object3D>;

/** What a model file holds. */
export interface MeshModel {
  elements: ModelElement[];
  /** Groups of meshes whose geometry stands in its place, in metres, with y pointing up. */
  objects: ModelObjects;
  /** Of mesh files: the factor that brought the file's coordinates to metres. */
  scaled?: number;
  /** Tells the planner of a factor other than 1, and why it was taken. */
  scaleNote?: string;
}

/** The geometry of a model. A sample's stays plain boxes until it is shown, which spares other layouts the 3D library. */
export type ModelShapes = { objects: ModelObjects } | { boxes: readonly DemoBox[] };

/** Takes a text that tells how far the loading of a model is. By throwing, it ends the loading. */
export type ModelProgress = (text: string) => void;

/** The names of mesh files. Every other model file is read as IFC. */
export const modelFilePattern = /\.(glb|gltf|obj|stl|fbx)$/i;
