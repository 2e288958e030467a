import {
  type BufferGeometry,
  type Group,
  Loader,
  LoadingManager,
  type Material,
  Mesh,
  type MeshPhongMaterial,
  type Object3D,
  SkinnedMesh,
  Texture,
  type TypedArray,
  Vector3,
} from 'three';
import { FBXLoader } from 'three/addons/loaders/FBXLoader.js';
import { entryOf } from '../../../basics/grouping';

/** What is needed of an FBX file, in values that can leave a worker. What was shared in the file stays shared. */
export interface PackedFbx {
  /** Parents before children, the root first. */
  objects: PackedObject[];
  /** The length of the file's unit in metres, if it states one. */
  unit: number | undefined;
}

interface PackedObject {
  /** Its place in the list. */
  parent: number | undefined;
  name: string;
  matrix: number[];
  mesh?: { geometry: PackedGeometry; material: PackedMaterial | PackedMaterial[] };
}

/** The reader lists the corners of all triangles, without an index. */
export interface PackedGeometry extends Pick<BufferGeometry, 'groups'> {
  attributes: { name: string; array: TypedArray; itemSize: number }[];
}

export interface PackedMaterial {
  name: string;
  color: number;
  map: PackedTexture | null;
}

export interface PackedTexture extends Pick<Texture, 'wrapS' | 'wrapT'> {
  /** Null when the file does not hold it. */
  picture: ImageBitmap | null;
  offset: number[];
  repeat: number[];
}

/** Reads an FBX file, or throws one sentence. It takes long and cannot pause. */
export async function packFbx(file: ArrayBuffer): Promise<PackedFbx> {
  const pictures = new PicturesInside();
  const root = parse(file, new LoadingManager().addHandler(/./, pictures));
  await Promise.all(pictures.decodings);
  root.updateMatrixWorld(true);

  const geometries = new Map<object, PackedGeometry>();
  const materials = new Map<Material, PackedMaterial>();
  const materialOf = (material: MeshPhongMaterial) => entryOf(materials, material, () => packMaterial(material));
  const packMesh = (mesh: Mesh<BufferGeometry, MeshPhongMaterial | MeshPhongMaterial[]>) => ({
    geometry: entryOf(geometries, mesh instanceof SkinnedMesh ? mesh : mesh.geometry, () => packGeometry(mesh)),
    material: Array.isArray(mesh.material) ? mesh.material.map(materialOf) : materialOf(mesh.material),
  });

  const objects: PackedObject[] = [];
  const places = new Map<Object3D | null, number>();
  root.traverse((object) => {
    places.set(object, objects.length);
    objects.push({
      parent: places.get(object.parent),
      // The reader makes names fit for animations: "Wall 1.2" becomes "Wall_12". Link rules need them as they were.
      name: String(object.userData.originalName ?? object.name),
      matrix: object.matrix.elements,
      ...(object instanceof Mesh && { mesh: packMesh(object) }),
    });
  });
  const centimetres = Number(root.userData.unitScaleFactor);
  return { objects, unit: centimetres > 0 && Number.isFinite(centimetres) ? centimetres / 100 : undefined };
}

/** Takes the place of the reader's texture loader, which would call any address that a file names. */
class PicturesInside extends Loader {
  private readonly pictures = new Map<string, Promise<ImageBitmap | null>>();
  readonly decodings: Promise<unknown>[] = [];

  override load(address: string): Texture {
    const texture = new Texture<ImageBitmap | null>();
    if (!/^(data|blob):/.test(address)) return texture;
    const picture = entryOf(this.pictures, address, () => decode(address).catch(() => null));
    this.decodings.push(picture.then((image) => Object.assign(texture, { image })));
    return texture;
  }
}

async function decode(address: string): Promise<ImageBitmap> {
  return createImageBitmap(await (await fetch(address)).blob(), { imageOrientation: 'flipY' });
}

function parse(file: ArrayBuffer, manager: LoadingManager): Group {
  try {
    return inDoublePrecision(() => new FBXLoader(manager).parse(file, ''));
  } catch (cause) {
    const isOld = cause instanceof Error && cause.message.includes('version not supported');
    const message = isOld
      ? 'The file is in a version of FBX that is too old; export it as FBX 2011 or later.'
      : 'The file is cut off, damaged or not in the format FBX.';
    throw new Error(message, { cause });
  }
}

/**
 * The reader cuts vertices to 32 bits, which rounds site coordinates to half metres, and has no setting against it. So
 * it is handed the wider kind of array while it runs; nothing else runs meanwhile.
 */
function inDoublePrecision<Result>(work: () => Result): Result {
  const narrow = Float32Array;
  Object.assign(globalThis, { Float32Array: Float64Array });
  try {
    return work();
  } finally {
    Object.assign(globalThis, { Float32Array: narrow });
  }
}

function packGeometry(mesh: Mesh): PackedGeometry {
  const { attributes, groups } = mesh.geometry;
  const isSkinned = mesh instanceof SkinnedMesh;
  // Bones do not travel, so their pose does; the normals of the file would not fit it.
  const names = isSkinned ? ['color', 'uv'] : ['position', 'normal', 'color', 'uv'];
  const packed = names
    .filter((name) => attributes[name])
    .map((name) => {
      const { array, itemSize } = attributes[name];
      return { name, array: name === 'position' ? array : new Float32Array(array), itemSize };
    });
  if (isSkinned) packed.push({ name: 'position', array: posedPositions(mesh), itemSize: 3 });
  return { attributes: packed, groups };
}

function posedPositions(mesh: Mesh): Float32Array {
  const positions = new Float32Array(mesh.geometry.attributes.position.count * 3);
  const point = new Vector3();
  for (let at = 0; at < positions.length; at += 3) mesh.getVertexPosition(at / 3, point).toArray(positions, at);
  return positions;
}

function packMaterial({ name, color, map }: MeshPhongMaterial): PackedMaterial {
  return {
    name: name === Loader.DEFAULT_MATERIAL_NAME ? '' : name,
    color: color.getHex(),
    map: map && {
      picture: map.image as ImageBitmap | null,
      wrapS: map.wrapS,
      wrapT: map.wrapT,
      offset: map.offset.toArray(),
      repeat: map.repeat.toArray(),
    },
  };
}
