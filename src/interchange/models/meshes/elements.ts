import { Mesh, type Object3D } from 'three';
import { textOf } from '../../../basics/keyed-texts';
import { eachInSteps, type Steps } from '../../../basics/steps';
import type { ModelElement } from '../../../core/model/records';

/** The keys of the user data under which design tools write an element's id, the most trusted first. */
const elementIdKeys = ['GlobalId', 'globalId', 'IfcGUID', 'guid', 'GUID', 'ElementId', 'UniqueId', 'id'];
const typeKeys = ['IfcType', 'ifcType', 'Category', 'category'];

type Properties = Record<string, string>;

/** A mesh of a file, with what it and its ancestors tell about its element. */
export interface FoundMesh extends Pick<ModelElement, 'id' | 'foundBy'> {
  mesh: Mesh;
  /** Counted from 1. */
  number: number;
  properties: Properties;
}

/** The meshes of a tree, parents before children. The world matrices are brought up to date on the way. */
export function* findMeshes(root: Object3D, fileName: string): Steps<FoundMesh[]> {
  root.updateMatrixWorld(true);
  const objects: Object3D[] = [];
  root.traverse((object) => objects.push(object));

  const meshes: FoundMesh[] = [];
  const handedDown = new Map<Object3D, { path: string; inherited: Properties }>();
  yield* eachInSteps(objects, (object) => {
    const { path, inherited } = handedDown.get(object) ?? { path: '', inherited: {} };
    const properties = { ...inherited, ...flattenUserData(object.userData) };
    for (const [place, child] of object.children.entries()) {
      handedDown.set(child, { path: path ? `${path}.${place}` : `${place}`, inherited: properties });
    }
    if (!(object instanceof Mesh)) return;
    const givenId = firstText(properties, elementIdKeys);
    const identity = givenId ? { id: givenId } : { id: `${fileName}#${path}`, foundBy: nameAt(object, path) };
    meshes.push({ mesh: object, number: meshes.length + 1, properties, ...identity });
  });
  return meshes;
}

/** The record of the element whose first mesh this is. */
export function describeElement({ mesh, number, properties, ...identity }: FoundMesh, format: string): ModelElement {
  const name = nearestName(mesh);
  const parent = mesh.parent?.parent ? nearestName(mesh.parent) : '';
  const material = Array.isArray(mesh.material) ? '' : String(mesh.material.name);
  return {
    ...identity,
    expressId: number,
    ifcType: firstText(properties, typeKeys) ?? 'Mesh',
    name: name || `${format} mesh ${number}`,
    properties: {
      ...properties,
      Name: name,
      Format: format,
      ...(parent && { Parent: parent }),
      ...(material && { Material: material }),
    },
  };
}

/** The plain values in the first three levels of user data, as texts under dotted keys. */
export function flattenUserData(userData: unknown): Properties {
  const entries: [string, string][] = [];
  const take = (value: unknown, prefix: string, depth: number) => {
    if (value === null || value === undefined || depth > 3) return;
    if (typeof value !== 'object') {
      if (prefix) entries.push([prefix, String(value)]);
      return;
    }
    for (const [key, inner] of Object.entries(value)) {
      if (key !== 'name') take(inner, prefix ? `${prefix}.${key}` : key, depth + 1);
    }
  };
  take(userData, '', 0);
  return Object.fromEntries(entries);
}

/** What a mesh is found by in other files. All windows of one type can share its own name, but not that of their nodes. */
function nameAt(mesh: Mesh, path: string): string {
  // The only mesh of a file is found whatever it is called.
  return path && String(mesh.userData.name || nearestName(mesh));
}

/** The name of an object, or else of its nearest ancestor that has one; empty when none has. */
function nearestName(object: Object3D): string {
  let named = object;
  while (!named.name && named.parent) named = named.parent;
  return named.name;
}

function firstText(properties: Properties, keys: readonly string[]): string | undefined {
  return keys.map((key) => textOf(properties, key)).find(Boolean);
}
