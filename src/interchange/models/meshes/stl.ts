import { BufferAttribute, BufferGeometry, Mesh, MeshLambertMaterial } from 'three';
import type { Steps } from '../../../basics/steps';
import { defaultColor } from './materials';
import { inRanges } from './surface';
import { eachLine } from './text-lines';

const headLength = 84;
const triangleLength = 50;
const damaged = 'The file is cut off, damaged or not in the format STL.';

/**
 * The one mesh of an STL file, binary or text. The 3D library's reader cannot pause, and rounds site coordinates to
 * decimetres. The normals in the file are left out, since many writers leave them at zero.
 */
export function* readStl(bytes: Uint8Array, name: string): Steps<Mesh> {
  const view = new DataView(bytes.buffer, bytes.byteOffset, bytes.length);
  const count = bytes.length < headLength ? Number.POSITIVE_INFINITY : view.getUint32(headLength - 4, true);
  // A binary file may begin with "solid" too. The letters of a text, taken for a count, give an impossible length.
  const isBinary = headLength + count * triangleLength <= bytes.length;
  const positions = yield* isBinary ? readBinary(view, count) : readText(bytes);
  const geometry = new BufferGeometry().setAttribute('position', new BufferAttribute(positions, 3));
  const mesh = new Mesh(geometry, new MeshLambertMaterial({ color: defaultColor }));
  mesh.name = name;
  // The format comes from CAD and 3D printing, where z points up.
  mesh.rotation.x = -Math.PI / 2;
  return mesh;
}

function* readBinary(view: DataView, count: number): Steps<Float32Array> {
  const positions = new Float32Array(count * 9);
  yield* inRanges(count, (from, to) => {
    for (let triangle = from; triangle < to; triangle++) {
      const afterNormal = headLength + triangle * triangleLength + 12;
      for (let part = 0; part < 9; part++)
        positions[triangle * 9 + part] = view.getFloat32(afterNormal + part * 4, true);
    }
  });
  return positions;
}

function* readText(bytes: Uint8Array): Steps<Float64Array> {
  const positions: number[] = [];
  let isWhole = false;
  yield* eachLine(bytes, (word, [x, y, z]) => {
    const keyword = word.toLowerCase();
    if (keyword === 'vertex') positions.push(Number(x), Number(y), Number(z));
    if (keyword === 'vertex' || keyword.startsWith('endsolid')) isWhole = keyword !== 'vertex';
  });
  if (!isWhole) throw new Error(damaged);
  return new Float64Array(positions);
}
