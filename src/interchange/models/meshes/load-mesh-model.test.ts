/*
 * Feeds small mesh files, mostly built in memory by the fixture, through loadMeshModel and checks
 * the elements, triangles, materials and error sentences that come out. The helpers look only at
 * the finished model: meshesOf flattens its groups, boxOf and trianglesOf read the placed
 * geometry, and standing gives the box to expect. The stubbed globals must be in place before the
 * first load, since the readers look them up while they run.
 */
import { Box3, type BufferGeometry, type Mesh, type MeshLambertMaterial, Triangle, Vector3 } from 'three';
import { describe, expect, test, vi } from 'vitest';
import type { MeshModel } from '../mesh-model';
import { flattenUserData } from './elements';
import { loadMeshModel } from './load-mesh-model';
import {
  binaryStlCube,
  cubePrimitive,
  fbxCube,
  type GltfContent,
  glbFile,
  gltfFile,
  meshoptCube,
  objCube,
  textStlCube,
  texturedCube,
} from './mesh-files.fixture';

// Packs FBX files in the test's own thread, with the function that the worker calls; the other
// exports of the module stay real, so unpackFbx is tested too.
vi.mock('./fbx', async (original) => ({ ...(await original()), readFbx: (await import('./pack-fbx')).packFbx }));
// A hidden page makes withPauses skip its delay after a batch of nodes.
vi.stubGlobal('document', { hidden: true });
// GLTFLoader takes URL from self when it loads a picture.
vi.stubGlobal('self', globalThis);
// FileLoader makes such events while it reads a response, even for a data address; a plain Event
// will do.
vi.stubGlobal('ProgressEvent', Event);

/**
 * Buffer.from copies small contents into Node's shared pool, so the bytes are often a view into a
 * larger buffer. This also tries wholeBuffer, which must cut them out before a parser sees them.
 */
const load = (name: string, content: string | Uint8Array) => loadMeshModel(name, Buffer.from(content));
const loadGlb = (content: GltfContent) => load('tower.glb', glbFile(content));
const meshesOf = ({ objects }: MeshModel) =>
  [...objects.values()].flatMap((group) => group.children as Mesh<BufferGeometry, MeshLambertMaterial>[]);
/**
 * Rounds to four decimals. Adding 0 turns -0 into 0, which toEqual would otherwise tell apart.
 */
const rounded = (point: Vector3) => point.toArray().map((part) => Math.round(part * 1e4) / 1e4 + 0);

/**
 * Needs no matrices, because the loader writes the placement into the vertices and leaves the
 * meshes themselves unmoved. It relies on the bounding boxes having been computed by the loader.
 */
function boxOf(model: MeshModel): number[][] {
  const box = meshesOf(model).reduce((all, { geometry }) => all.union(geometry.boundingBox!), new Box3());
  return [rounded(box.min), rounded(box.max)];
}

/**
 * The box of something centred on the origin in x and z with its foot at y = 0: standing(2, 10, 4)
 * runs from (-1, 0, -2) to (1, 10, 2).
 */
const standing = (x: number, y = x, z = x) => [
  [-x / 2, 0, -z / 2],
  [x / 2, y, z / 2],
];

/**
 * Reads the corners through the index, so their order shows which way a triangle faces.
 */
function trianglesOf({ index, attributes }: BufferGeometry): Triangle[] {
  const corners = (at: number) => [index!.getX(at * 3), index!.getX(at * 3 + 1), index!.getX(at * 3 + 2)] as const;
  return Array.from({ length: index!.count / 3 }, (_, at) =>
    new Triangle().setFromAttributeAndIndices(attributes.position, ...corners(at)),
  );
}

/**
 * At this distance neighbouring 32-bit floats lie 0.5 apart, so a cube of 0.31 keeps its shape
 * only if the offset is taken off in double precision.
 */
const far = 7_411_000.123;
/**
 * The node scales the unit cube first and then shifts it, so the cube reaches from `from` to `from
 * + size` on all three axes.
 */
const cubeAt = (size: number, from = 0) => ({
  nodes: [{ mesh: 0, scale: [size, size, size], translation: [from, from, from] }],
});

// Without a stated unit, the size decides: 5000 is read as centimetres and gives 50 m, while 3000
// stays in metres. A unit stated by an FBX file outweighs the size, so 5000 at 100 cm per unit
// stays 5000 m.
test.each([
  ['a.glb', glbFile(cubeAt(3000)), 3000, undefined],
  ['a.gltf', gltfFile(cubeAt(5000)), 50, 'Scaled by 0.01 (the file looks like centimetres).'],
  ['meshopt.gltf', gltfFile({ ...cubeAt(7), ...meshoptCube }), 7, undefined],
  ['a.STL', binaryStlCube(25_000), 25, 'Scaled by 0.001 (the file looks like millimetres).'],
  ['a.fbx', fbxCube({ size: 200, centimetresPerUnit: 1 }), 2, 'Scaled by 0.01 (the file is in centimetres).'],
  ['feet.fbx', fbxCube({ size: 10, centimetresPerUnit: 30.48 }), 3.048, 'Scaled by 0.3048 (the file is in feet).'],
  ['road.fbx', fbxCube({ size: 5000, centimetresPerUnit: 100 }), 5000, undefined],
  ['far.glb', glbFile(cubeAt(0.31, far)), 0.31, undefined],
  ['far.fbx', fbxCube({ size: 0.31, from: far, centimetresPerUnit: 100 }), 0.31, undefined],
  ['far.obj', objCube(0.31, far), 0.31, undefined],
  ['far.stl', textStlCube(0.31, far), 0.31, undefined],
])('%s stands on the origin at its true size', async (name, content, metres, note) => {
  const model = await load(name, content);
  expect(boxOf(model)).toEqual(standing(metres));
  expect(model.scaleNote).toBe(note);
});

test('the z of an STL file points up', async () => {
  // Upright, the third vertex (0, 4, 10) becomes (0, 10, -4). The foot of the box is then (1, 0,
  // -2), and taking it off leaves (-1, 10, -2).
  const file = 'solid\nvertex 0 0 0\nvertex 2 0 0\nvertex 0 4 10\nendsolid';
  const [{ geometry }] = meshesOf(await load('a.stl', file));
  expect(rounded(trianglesOf(geometry)[0].c)).toEqual([-1, 10, -2]);
});

test('an OBJ file in east, north and height stands upright', async () => {
  // The extents in the file are 2, 4 and 10 along x, y and z; the expected box is 2 wide, 10 high
  // and 4 deep, so z has become the height.
  const file = 'v 500000 5400000 400\nv 500002 5400000 400\nv 500000 5400004 410\nf 1 2 3';
  expect(boxOf(await load('a.obj', file))).toEqual(standing(2, 10, 4));
});

test('a marker at the survey point bears neither on the unit nor on the place of the building', async () => {
  // The faces of objCube count back from the latest vertex, so the repeated texts each use their
  // own eight corners. The last cube, at zero, is the marker.
  const model = await load('a.obj', objCube(0.31, far).repeat(5) + objCube(1));
  expect(model.elements).toHaveLength(6);
  // A Map keeps the order of insertion, so the first five groups are the building. Had the marker
  // counted, the box would span thousands of kilometres and its centre would lie far from both.
  expect(boxOf({ ...model, objects: new Map([...model.objects].slice(0, 5)) })).toEqual(standing(0.31));
});

test('colours in the older manner of glTF are kept, and a faulty animation does no harm', async () => {
  // The animation points at accessor 9, which does not exist; loading succeeds only because
  // stillAndPlain empties the list before anything reads it.
  const model = await loadGlb({
    ...cubeAt(1),
    meshes: [{ primitives: [{ ...cubePrimitive, material: 0 }] }],
    materials: [{ extensions: { KHR_materials_pbrSpecularGlossiness: { diffuseFactor: [1, 0, 0, 1] } } }],
    animations: [
      { channels: [{ sampler: 0, target: { node: 0, path: 'scale' } }], samplers: [{ input: 9, output: 9 }] },
    ],
  });
  expect(meshesOf(model)[0].material.color.getHexString()).toBe('ff0000');
});

describe('elements', () => {
  test('take id, type and properties from their nearest ancestors, and meshes of one id form one', async () => {
    // The cladding shares the id W with the wall through another key. The slab's empty GlobalId
    // does not count as an id, so it gets one made from the file name and its path in the tree.
    const model = await loadGlb({
      nodes: [
        { name: 'Level 1', children: [1, 2, 3], extras: { Category: 'Walls', Zone: 'A', Pset: { Fire: 60 } } },
        { mesh: 0, name: 'Wall 1.2', extras: { id: 7, GlobalId: 'W', Zone: 'B' } },
        { mesh: 0, name: 'Its cladding', extras: { guid: 'W' } },
        { mesh: 0, extras: { GlobalId: '', IfcType: 'IfcSlab' } },
      ],
      meshes: [{ primitives: [{ ...cubePrimitive, material: 0 }] }],
      materials: [{ name: 'Brick', pbrMetallicRoughness: { baseColorFactor: [1, 0, 0, 1] } }],
    });
    // Nested values are joined by dots and turned into text. The wall's own Zone B replaces the A
    // of its parent.
    const inherited = { Category: 'Walls', 'Pset.Fire': '60', Format: 'GLB', Parent: 'Level 1', Material: 'Brick' };
    const properties = { ...inherited, id: '7', GlobalId: 'W', Zone: 'B', Name: 'Wall 1.2' };
    // The slab is the second element but has number 3, as the cladding merged into W came before
    // it.
    expect(model.elements).toEqual([
      { id: 'W', expressId: 1, ifcType: 'Walls', name: 'Wall 1.2', properties },
      expect.objectContaining({ id: 'tower.glb#0.2', expressId: 3, ifcType: 'IfcSlab', name: 'Level 1' }),
    ]);
    expect(model.objects.get('W')?.children).toHaveLength(2);
    // The set compares materials by identity, so a second material of the same red would show up
    // as another entry.
    const materials = new Set(meshesOf(model).map((mesh) => mesh.material));
    expect([...materials].map(({ color }) => color.getHexString())).toEqual(['ff0000']);
  });

  // The id of the STL mesh has nothing behind the #, and its foundBy is empty; the other two are
  // at place 0 and are found by name.
  test.each([
    ['pier.stl', binaryStlCube(1), 'pier.stl#', { Name: 'pier', Format: 'STL' }],
    ['a.obj', `usemtl Red brick\n${objCube(1)}`, 'a.obj#0', { Name: 'Cube', Format: 'OBJ', Material: 'Red brick' }],
    [
      'a.fbx',
      fbxCube({ size: 1, centimetresPerUnit: 1 }),
      'a.fbx#0',
      { Name: 'Wall 1.2', Format: 'FBX', Material: 'Brick' },
    ],
  ])('of %s have no properties but the stated ones', async (name, content, id, properties) => {
    const { elements } = await load(name, content);
    expect(elements).toEqual([
      {
        id,
        expressId: 1,
        ifcType: 'Mesh',
        name: properties.Name,
        foundBy: id.endsWith('#') ? '' : properties.Name,
        properties,
      },
    ]);
  });

  test('keep three levels of user data, whatever its keys', () => {
    // JSON.parse makes __proto__ an ordinary key, which an object literal would not. The null is
    // dropped, as are the name and the value e on the fourth level.
    const userData = '{"name":"x","__proto__":"p","constructor":[false,null],"a":{"b":{"c":1,"d":{"e":2}}}}';
    expect(Object.entries(flattenUserData(JSON.parse(userData)))).toEqual([
      ['__proto__', 'p'],
      ['constructor.0', 'false'],
      ['a.b.c', '1'],
    ]);
  });
});

describe('geometry', () => {
  const withAttributes = (attributes: object) => [{ primitives: [{ attributes, indices: 1 }] }];
  const eightTimes = (values: number[]) => Array(8).fill(values).flat();

  test('instances each stand in their place', async () => {
    // Accessor 3 moves the unit cube by 0 and by 9 along x, so together they reach from 0 to 10,
    // yet remain one element.
    const model = await loadGlb({
      nodes: [{ mesh: 0, extensions: { EXT_mesh_gpu_instancing: { attributes: { TRANSLATION: 3 } } } }],
      data: [{ type: 'VEC3', count: 2, values: new Float32Array([0, 0, 0, 9, 0, 0]) }],
    });
    expect(boxOf(model)).toEqual(standing(10, 1, 1));
    expect(model.elements).toHaveLength(1);
  });

  test('a skinned mesh takes the pose of its bones', async () => {
    // All corners hang with full weight on joint 0, which is node 1; its scale of 4 in y must
    // reach the mesh although the mesh's own node has none.
    const model = await loadGlb({
      nodes: [{ mesh: 0, skin: 0 }, { scale: [1, 4, 1] }],
      skins: [{ joints: [1] }],
      meshes: withAttributes({ POSITION: 0, JOINTS_0: 3, WEIGHTS_0: 4 }),
      data: [
        { type: 'VEC4', count: 8, values: new Uint16Array(32) },
        { type: 'VEC4', count: 8, values: new Float32Array(eightTimes([1, 0, 0, 0])) },
      ],
    });
    expect(boxOf(model)).toEqual(standing(1, 4, 1));
  });

  test('quantised and interleaved values become plain ones, colours too', async () => {
    // Four numbers a corner: x, y, z and a filler, so that three 16-bit values sit in a stride of
    // 8 bytes. Ignoring the stride would take fillers for coordinates. Normalised, 32,767 stands
    // for 1.
    const corners = [0, 1, 2, 3, 4, 5, 6, 7].flatMap((at) => [at & 1, (at >> 1) & 1, at >> 2, 0]);
    const quantised = { count: 8, normalized: true, byteStride: 8, type: 'VEC3' };
    const model = await loadGlb({
      ...cubeAt(12),
      meshes: withAttributes({ POSITION: 3, COLOR_0: 4 }),
      data: [
        { ...quantised, values: new Int16Array(corners.map((part) => part * 32_767)) },
        { ...quantised, values: new Uint16Array(eightTimes([0, 65_535, 0, 0])) },
      ],
    });
    const [{ geometry, material }] = meshesOf(model);
    expect(boxOf(model)).toEqual(standing(12));
    expect([...geometry.attributes.color.array.slice(0, 3), material.vertexColors]).toEqual([0, 1, 0, true]);
  });

  test('a mirrored mesh faces outwards', async () => {
    // A negative scale on one axis reverses the winding, so the corners must be swapped for the
    // triangles to face out again.
    const [{ geometry }] = meshesOf(await loadGlb({ nodes: [{ mesh: 0, scale: [-2, 2, 2] }] }));
    for (const [at, triangle] of trianglesOf(geometry).entries()) {
      const normal = new Vector3().fromBufferAttribute(geometry.attributes.normal, geometry.index!.getX(at * 3));
      expect(rounded(normal)).toEqual(rounded(triangle.getNormal(new Vector3())));
      // The centre of the cube is (0, 1, 0) and its faces lie 1 away, so an outward normal gives 1
      // and an inward one -1. The subtraction changes the triangle, hence it comes after
      // getNormal.
      expect(normal.dot(triangle.a.sub(new Vector3(0, 1, 0)))).toBeCloseTo(1);
    }
  });

  test('triangles at no real place are left out, and the materials of the others stay theirs', async () => {
    // Vertices 9 and 10 are not finite and 99 does not exist, so the three faces of Lost vanish.
    // Kept still has index 2, after the cube's own material and Lost.
    const broken = 'v NaN 0 0\nv 1e999 0 0\nusemtl Lost\nf 1 2 9\nf 1 2 10\nf 1 2 99\nusemtl Kept\nf 1 2 3\nl 1 2';
    const model = await load('a.obj', objCube(2) + broken);
    expect(boxOf(model)).toEqual(standing(2));
    expect(meshesOf(model)[0].geometry.groups).toEqual([
      { start: 0, count: 36, materialIndex: 0 },
      { start: 36, count: 3, materialIndex: 2 },
    ]);
  });

  test('an L-shaped face is filled without spilling over', async () => {
    // The outline encloses a 2 by 2 square less a 1 by 1 corner, an area of 3. A plain fan from
    // the first corner would give 0.5 + 0.5 + 2 + 1 = 4. The backslash continues the face on the
    // next line.
    const outline = ['2 0 1', '1 0 1', '1 0 2', '0 0 2', '0 0 0', '2 0 0'].map((corner) => `v ${corner}\n`).join('');
    const [{ geometry }] = meshesOf(await load('a.obj', `${outline}f 1 2 3 \\\n4 5 6`));
    expect(trianglesOf(geometry).reduce((sum, triangle) => sum + triangle.getArea(), 0)).toBeCloseTo(3);
  });

  test('a text of many steps loses no line', async () => {
    // A line lost or split between two steps would leave some cube without its 36 indices.
    const model = await load('a.obj', objCube(1.000001).replaceAll('\n', '\r\n').repeat(2000));
    expect(meshesOf(model).map(({ geometry }) => geometry.index!.count)).toEqual(Array(2000).fill(36));
  });
});

test('no address in a file is called, and a model whose texture is missing is grey', async () => {
  const fetched = vi.spyOn(globalThis, 'fetch');
  vi.spyOn(console, 'error').mockImplementation(() => {});
  for (const uri of ['https://example.com/a.bin', '//example.com/a.bin', 'a.bin']) {
    // The given buffers replace the embedded one. 232 is the true length of the cube's data: 96
    // bytes of corners, 72 of indices and 64 of uv.
    const outside = gltfFile({ ...cubeAt(1), buffers: [{ byteLength: 232, uri }] });
    await expect(load('a.gltf', outside)).rejects.toThrow(/another file.*use \.glb if it does not\.$/);
    const [{ material }] = meshesOf(await loadGlb({ ...cubeAt(1), ...texturedCube(uri) }));
    expect([material.map, material.color.getHexString()]).toEqual([null, 'b8bec7']);
  }
  expect(fetched).not.toHaveBeenCalled();
});

/**
 * One mesh of 10,000 triangles at 3000 places makes 30 million, so the limit must count instances
 * and not just what the file stores.
 */
const manyInstances = {
  nodes: [{ mesh: 0, extensions: { EXT_mesh_gpu_instancing: { attributes: { TRANSLATION: 3 } } } }],
  meshes: [{ primitives: [{ ...cubePrimitive, indices: 4 }] }],
  data: [
    { type: 'VEC3', count: 3000, values: new Float32Array(9000) },
    { type: 'SCALAR', count: 30_000, values: new Uint16Array(30_000) },
  ],
};

test.each([
  ['a.dwg', 'x', 'Unsupported 3D format: a.dwg'],
  ['empty.glb', '', 'The file is empty.'],
  ['lines.glb', glbFile({ ...cubeAt(1), meshes: [{ primitives: [{ ...cubePrimitive, mode: 1 }] }] }), 'no meshes.'],
  ['points.obj', 'v 0 0 0\nv 1 1 1\np 1 2', 'The file has no meshes.'],
  ['page.obj', '<html>Not found</html>', 'The file has no meshes.'],
  ['cut.glb', glbFile(cubeAt(1)).subarray(0, -100), 'cut off, damaged'],
  ['cut.gltf', gltfFile(cubeAt(1)).subarray(0, -100), 'cut off, damaged'],
  ['cut.stl', binaryStlCube(1).subarray(0, -100), 'cut off, damaged'],
  ['cut-text.stl', textStlCube(1).slice(0, -100), 'cut off, damaged'],
  ['page.fbx', '<html>Not found</html>', 'cut off, damaged'],
  ['old.fbx', fbxCube({ size: 1, centimetresPerUnit: 1 }).replace('7400', '6100'), 'too old'],
  ['forest.glb', glbFile(manyInstances), 'more than 20 million triangles'],
])('%s ends in a sentence', async (name, content, sentence) => {
  // A string given to toThrow need only be part of the message, so the table can hold fragments.
  await expect(load(name, content)).rejects.toThrow(sentence);
});
