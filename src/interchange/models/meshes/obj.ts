import {
  BufferAttribute,
  BufferGeometry,
  Color,
  Group,
  type Material,
  Mesh,
  MeshLambertMaterial,
  ShapeUtils,
  SRGBColorSpace,
  Vector2,
  Vector3,
} from 'three';
import { entryOf } from '../../../basics/grouping';
import { type Steps, stages } from '../../../basics/steps';
import { defaultColor } from './materials';
import { inRanges } from './surface';
import { eachLine } from './text-lines';

/** The lists of the file that faces point into, with three numbers for each entry. */
interface Lists {
  positions: number[];
  normals: number[];
  /** Ends after the last vertex that has a colour. */
  colors: number[];
}

/** An object or group of the file. */
interface Part {
  name: string;
  /** For each corner of a triangle, its entry in the lists; NaN where it names none. */
  vertices: number[];
  normals: number[];
  /** From which corner on a material applies. */
  runs: { start: number; material: string }[];
}

/**
 * A mesh for each object or group of an OBJ file that has faces. The 3D library's reader cannot pause, rounds site
 * coordinates to decimetres, and drops the faces of an object that has one loose line.
 */
export function* readObj(bytes: Uint8Array): Steps<Group> {
  const [reading, building] = stages([9, 1]);
  const lists: Lists = { positions: [], normals: [], colors: [] };
  const parts = yield* reading(readParts(bytes, lists));
  const root = yield* building(buildMeshes(parts, lists));
  if (isOnMap(lists.positions)) root.rotation.x = -Math.PI / 2;
  return root;
}

/** The format does not say what is up. Mostly y is, but surveys and civil programs write east, north and height. */
function isOnMap(positions: readonly number[]): boolean {
  let leastY = Number.POSITIVE_INFINITY;
  let mostZ = 0;
  for (let at = 0; at < positions.length; at += 3) {
    if (Math.abs(positions[at + 1]) < leastY) leastY = Math.abs(positions[at + 1]);
    if (Math.abs(positions[at + 2]) > mostZ) mostZ = Math.abs(positions[at + 2]);
  }
  return leastY > Math.max(100_000, 300 * mostZ);
}

function* readParts(bytes: Uint8Array, lists: Lists): Steps<Part[]> {
  const parts: Part[] = [];
  let part: Part | null = null;
  let name = '';
  let material = '';
  yield* eachLine(bytes, (keyword, words) => {
    if (keyword === 'v') addVertex(lists, words);
    else if (keyword === 'vn') lists.normals.push(Number(words[0]), Number(words[1]), Number(words[2]));
    else if (keyword === 'usemtl') material = words.join(' ');
    else if (keyword === 'o' || keyword === 'g') {
      name = words.join(' ') || (part ? '' : name);
      part = null;
    } else if (keyword === 'f') {
      if (!part) {
        part = { name, vertices: [], normals: [], runs: [] };
        parts.push(part);
      }
      if (part.runs.at(-1)?.material !== material) part.runs.push({ start: part.vertices.length, material });
      addFace(part, words, lists);
    }
  });
  return parts;
}

const color = new Color();

function addVertex({ positions, colors }: Lists, words: readonly string[]): void {
  const [x, y, z, red, green, blue] = words.map(Number);
  if (blue >= 0) {
    while (colors.length < positions.length) colors.push(Number.NaN);
    const full = Math.max(red, green, blue) > 1 ? 255 : 1;
    color.setRGB(red / full, green / full, blue / full, SRGBColorSpace).toArray(colors, colors.length);
  }
  positions.push(x, y, z ?? Number.NaN);
}

function addFace(part: Part, words: readonly string[], lists: Lists): void {
  const vertices: number[] = [];
  const normals: number[] = [];
  for (const word of words) {
    if (word.startsWith('#')) break;
    const [vertex, , normal] = word.split('/');
    vertices.push(listEntry(vertex, lists.positions));
    normals.push(listEntry(normal, lists.normals));
  }
  for (const corner of triangulate(vertices, lists.positions)) {
    part.vertices.push(vertices[corner]);
    part.normals.push(normals[corner]);
  }
}

/** Entries are counted from 1, or backwards from the last one so far. */
function listEntry(word: string | undefined, list: readonly number[]): number {
  const number = Number(word);
  return number < 0 ? list.length / 3 + number : number - 1;
}

/** The corners of the triangles that fill a face. A fan would spill over the inner corner of an L-shaped slab. */
function triangulate(vertices: readonly number[], positions: readonly number[]): number[] {
  if (vertices.length <= 3) return vertices.length === 3 ? [0, 1, 2] : [];
  const first = new Vector3().fromArray(positions, vertices[0] * 3);
  const points = vertices.map((vertex) => new Vector3().fromArray(positions, vertex * 3).sub(first));
  const fan = points.slice(2).map((point, place) => points[place + 1].clone().cross(point));
  const normal = fan.reduce((sum, area) => sum.add(area), new Vector3()).normalize();
  if (!fan.some((area) => area.dot(normal) < 0)) return fan.flatMap((_, place) => [0, place + 1, place + 2]);

  const across = points
    .find((point) => point.lengthSq() > 0)!
    .clone()
    .normalize();
  const along = normal.cross(across);
  const outline = points.map((point) => new Vector2(point.dot(across), point.dot(along)));
  return ShapeUtils.triangulateShape(outline, []).flat();
}

function* buildMeshes(parts: readonly Part[], lists: Lists): Steps<Group> {
  const root = new Group();
  const materials = new Map<string, Material>();
  const shares = stages(parts.map((part) => part.vertices.length));
  for (const [place, part] of parts.entries()) {
    const geometry = yield* shares[place](geometryOf(part, lists));
    const used = part.runs.map(({ start, material: name }, run) => {
      geometry.addGroup(start, (part.runs[run + 1]?.start ?? part.vertices.length) - start, run);
      // Their colours stand in another file.
      const color = geometry.hasAttribute('color') ? '#ffffff' : defaultColor;
      return entryOf(materials, `${color} ${name}`, () => new MeshLambertMaterial({ name, color }));
    });
    const mesh = new Mesh(geometry, used.length === 1 ? used[0] : used);
    mesh.name = part.name;
    root.add(mesh);
  }
  return root;
}

function* geometryOf({ vertices, normals }: Part, lists: Lists): Steps<BufferGeometry> {
  const geometry = new BufferGeometry();
  const copies: { entries: number[]; list: number[]; values: Float32Array | Float64Array }[] = [];
  const add = (name: string, entries: number[], list: number[], Values: typeof Float32Array | typeof Float64Array) => {
    if (Number.isNaN(list[entries[0] * 3] ?? Number.NaN) && name !== 'position') return;
    const values = new Values(entries.length * 3);
    geometry.setAttribute(name, new BufferAttribute(values, 3));
    copies.push({ entries, list, values });
  };
  add('position', vertices, lists.positions, Float64Array);
  add('normal', normals, lists.normals, Float32Array);
  add('color', vertices, lists.colors, Float32Array);
  yield* inRanges(vertices.length, (from, to) => {
    for (const { entries, list, values } of copies) {
      for (let corner = from; corner < to; corner++) {
        for (let axis = 0; axis < 3; axis++) values[corner * 3 + axis] = list[entries[corner] * 3 + axis];
      }
    }
  });
  return geometry;
}
