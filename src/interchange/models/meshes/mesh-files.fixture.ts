import { Buffer } from 'node:buffer';

/** A cube from 0 to 1: bit 0 of a corner's number is its x, bit 1 its y, bit 2 its z. */
const cubeCorners = Array.from({ length: 8 }, (_, corner) => [corner & 1, (corner >> 1) & 1, corner >> 2]);
/** Anticlockwise as seen from outside. */
const cubeFaces = ['0231', '4576', '0154', '2673', '0462', '1375'].map((face) => [...face].map(Number));
const cubeTriangles = cubeFaces.flatMap(([a, b, c, d]) => [a, b, c, a, c, d]);

/** A PNG file of one red pixel. */
export const redPicture =
  'iVBORw0KGgoAAAANSUhEUgAAAAEAAAABCAIAAACQd1PeAAAADElEQVR4nGP4z8AAAAMBAQDJ/pLvAAAAAElFTkSuQmCC';

type Values = Float32Array | Uint16Array | Int16Array;
const componentTypes = { Float32Array: 5126, Uint16Array: 5123, Int16Array: 5122 } as Record<string, number>;

export interface GltfContent {
  /** Nodes that are no other's children stand in the scene. */
  nodes: ({ children?: number[] } & Record<string, unknown>)[];
  /** Accessors from number 3 on, each with its own part of the buffer. Before them: the cube's corners, triangles, uv. */
  data?: { type: string; values: Values; count: number; byteStride?: number; normalized?: boolean }[];
  /** Any other part of the file. Unless `meshes` is given, mesh 0 is the cube. */
  [part: string]: unknown;
}

export const cubePrimitive = { attributes: { POSITION: 0, TEXCOORD_0: 2 }, indices: 1 };

/** A glTF file that holds its buffer. */
export function gltfFile(content: GltfContent): Buffer<ArrayBuffer> {
  const { json, buffer } = gltfParts(content);
  const uri = `data:application/octet-stream;base64,${buffer.toString('base64')}`;
  return Buffer.from(JSON.stringify({ buffers: [{ byteLength: buffer.length, uri }], ...json }));
}

export function glbFile(content: GltfContent): Buffer<ArrayBuffer> {
  const { json, buffer } = gltfParts(content);
  const text = padded(Buffer.from(JSON.stringify({ buffers: [{ byteLength: buffer.length }], ...json })), ' ');
  const numbers = (...values: number[]) => Buffer.from(new Uint32Array(values).buffer);
  const head = [Buffer.from('glTF'), numbers(2, 28 + text.length + buffer.length)];
  const chunk = (kind: string, bytes: Buffer) => [numbers(bytes.length), Buffer.from(kind), bytes];
  return Buffer.concat([...head, ...chunk('JSON', text), ...chunk('BIN\0', buffer)]);
}

/** The parts of a glTF file that give the cube a picture. */
export function texturedCube(uri: string) {
  return {
    meshes: [{ primitives: [{ ...cubePrimitive, material: 0 }] }],
    materials: [{ pbrMetallicRoughness: { baseColorTexture: { index: 0 } } }],
    textures: [{ source: 0 }],
    images: [{ uri }],
  };
}

const bufferOf = (base64: string) => ({
  byteLength: Buffer.byteLength(base64, 'base64'),
  uri: `data:application/octet-stream;base64,${base64}`,
});
const cornersAccessor = { type: 'VEC3', componentType: 5126, count: 8, min: [0, 0, 0], max: [1, 1, 1] };

/** The cube as Draco's encoder packs it. */
const dracoBuffer = bufferOf(
  'RFJBQ08CAgEBAAAACAwACwAAA19LFQEBEAH/AAABAAkDAAACAQEBAAMDASABIAMAsEKcIAIFCAAAAAD/AAAAAAAAAAAAAAAAAAAAAACAPwg=',
);

/** The parts of a glTF file whose cube cannot be had without the Draco decoder. */
export const dracoCube = {
  extensionsUsed: ['KHR_draco_mesh_compression'],
  buffers: [dracoBuffer],
  bufferViews: [{ buffer: 0, byteLength: dracoBuffer.byteLength }],
  accessors: [cornersAccessor, { type: 'SCALAR', componentType: 5123, count: 36 }],
  meshes: [
    {
      primitives: [
        {
          attributes: { POSITION: 0 },
          indices: 1,
          extensions: { KHR_draco_mesh_compression: { bufferView: 0, attributes: { POSITION: 0 } } },
        },
      ],
    },
  ],
};

/** The corners of the cube as meshopt's encoder packs them. */
const meshoptBuffer = bufferOf(
  'oAAAAT//AAD/////////AT//AAB+fX59fn1+AAABDMwAAP///wEMzAAAfn1+AAABAMAAAP8BAMAAAH4AAAAAAAAAAAAAAAAAAAAAAAAAAAAAAAAAAAAAAAAAAA==',
);

/** The parts of a glTF file whose cube cannot be had without the meshopt decoder. */
export const meshoptCube = {
  extensionsUsed: ['EXT_meshopt_compression'],
  buffers: [meshoptBuffer, bufferOf(Buffer.from(cubeTriangles).toString('base64')), { byteLength: 96 }],
  bufferViews: [
    {
      buffer: 2,
      byteLength: 96,
      extensions: {
        EXT_meshopt_compression: {
          buffer: 0,
          byteLength: meshoptBuffer.byteLength,
          byteStride: 12,
          count: 8,
          mode: 'ATTRIBUTES',
        },
      },
    },
    { buffer: 1, byteLength: 36 },
  ],
  accessors: [
    { ...cornersAccessor, bufferView: 0 },
    { type: 'SCALAR', componentType: 5121, count: 36, bufferView: 1 },
  ],
  meshes: [{ primitives: [{ attributes: { POSITION: 0 }, indices: 1 }] }],
};

/** An OBJ file with one cube. */
export function objCube(size: number, from = 0): string {
  const vertices = cubeCorners.map((corner) => `v ${corner.map((part) => from + part * size).join(' ')}`);
  return ['o Cube', ...vertices, ...cubeFaces.map((face) => `f ${face.map((at) => at - 8).join(' ')}`), ''].join('\n');
}

export function textStlCube(size: number, from = 0): string {
  const vertices = cubeTriangles.map((at) => `vertex ${cubeCorners[at].map((part) => from + part * size).join(' ')}`);
  const facets = Array.from({ length: 12 }, (_, place) => vertices.slice(place * 3, place * 3 + 3).join('\r\n'));
  const body = facets.map((facet) => `facet normal 0 0 0\r\nouter loop\r\n${facet}\r\nendloop\r\nendfacet\r\n`);
  return `solid cube\r\n${body.join('')}endsolid cube`;
}

/** It begins like a text file, as those of some writers do. */
export function binaryStlCube(size: number): Buffer<ArrayBuffer> {
  const file = Buffer.alloc(84 + 12 * 50);
  file.write('solid cube');
  file.writeUInt32LE(12, 80);
  for (const [place, part] of cubeTriangles.flatMap((at) => cubeCorners[at]).entries()) {
    file.writeFloatLE(part * size, 96 + Math.floor(place / 9) * 50 + (place % 9) * 4);
  }
  return file;
}

interface FbxCube {
  size: number;
  from?: number;
  centimetresPerUnit: number;
  /** The address of its texture, and the picture itself if the file holds it. */
  texture?: { address: string; base64?: string };
}

/** An FBX file, as text, with one cube named "Wall 1.2". */
export function fbxCube({ size, from = 0, centimetresPerUnit, texture }: FbxCube): string {
  const block = (head: string, ...lines: string[][]) => [`${head} {`, ...lines.flat().map((line) => `\t${line}`), '}'];
  const list = (name: string, values: number[]) => block(`${name}: *${values.length}`, [`a: ${values}`]);
  const unit = `P: "UnitScaleFactor", "double", "Number", "",${centimetresPerUnit}`;
  const uvKind = ['MappingInformationType: "ByVertice"', 'ReferenceInformationType: "Direct"'];
  const address = [`RelativeFilename: "${texture?.address}"`, `FileName: "${texture?.address}"`];
  const picture = texture?.base64 ? ['Content: ,', ` "${texture.base64}"`] : [];
  return [
    '; FBX 7.4.0 project file',
    block('FBXHeaderExtension: ', ['FBXVersion: 7400']),
    block('GlobalSettings: ', block('Properties70: ', [unit])),
    block(
      'Objects: ',
      block(
        'Geometry: 1, "Geometry::", "Mesh"',
        list(
          'Vertices',
          cubeCorners.flat().map((part) => from + part * size),
        ),
        list(
          'PolygonVertexIndex',
          cubeFaces.flatMap(([a, b, c, d]) => [a, b, c, -d - 1]),
        ),
        block('LayerElementUV: 0', uvKind, list('UV', Array(16).fill(0))),
      ),
      block('Model: 2, "Model::Wall 1.2", "Mesh"'),
      block('Material: 3, "Material::Brick", ""', ['ShadingModel: "lambert"']),
      texture
        ? [...block('Texture: 4, "Texture::", ""', address), ...block('Video: 5, "Video::", "Clip"', address, picture)]
        : [],
    ),
    block(
      'Connections: ',
      ['C: "OO",2,0', 'C: "OO",1,2', 'C: "OO",3,2'],
      texture ? ['C: "OP",4,3, "DiffuseColor"', 'C: "OO",5,4'] : [],
    ),
  ]
    .flat()
    .join('\n');
}

function gltfParts({ nodes, data = [], ...others }: GltfContent) {
  const all: typeof data = [
    { type: 'VEC3', values: new Float32Array(cubeCorners.flat()), count: 8 },
    { type: 'SCALAR', values: new Uint16Array(cubeTriangles), count: 36 },
    { type: 'VEC2', values: new Float32Array(16), count: 8 },
    ...data,
  ];
  const chunks = all.map(({ values }) => padded(Buffer.from(values.buffer), '\0'));
  const children = new Set(nodes.flatMap((node) => node.children ?? []));
  let end = 0;
  const json = {
    asset: { version: '2.0' },
    scenes: [{ nodes: [...nodes.keys()].filter((node) => !children.has(node)) }],
    nodes,
    meshes: [{ primitives: [cubePrimitive] }],
    bufferViews: chunks.map(({ length }, place) => {
      end += length;
      return { buffer: 0, byteOffset: end - length, byteLength: length, byteStride: all[place].byteStride };
    }),
    accessors: all.map(({ values, byteStride: _stride, ...accessor }, bufferView) => ({
      ...accessor,
      bufferView,
      componentType: componentTypes[values.constructor.name],
      min: [0, 0, 0],
      max: [1, 1, 1],
    })),
    ...others,
  };
  return { json, buffer: Buffer.concat(chunks) };
}

function padded(bytes: Buffer, filler: string): Buffer {
  return Buffer.concat([bytes, Buffer.alloc((4 - (bytes.length % 4)) % 4, filler)]);
}
