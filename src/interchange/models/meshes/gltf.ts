import { LoadingManager, Mesh, type Object3D, Texture } from 'three';
import { MeshoptDecoder } from 'three/addons/libs/meshopt_decoder.module.js';
import { DRACO_GLTF_CONFIG, DRACOLoader } from 'three/addons/loaders/DRACOLoader.js';
import { type GLTF, GLTFLoader, type GLTFLoaderPlugin, type GLTFParser } from 'three/addons/loaders/GLTFLoader.js';
import { missingFileNote } from '../../../platform/missing-files';
import { delayMs } from '../../../ui/timing';
import { defaultColor } from './materials';

const advice = 'A .gltf file must hold its buffers inside; use .glb if it does not.';
const noDecoder = `The reader for compressed models could not be started. ${missingFileNote}`;

class OutsideAddress extends Error {}

/** The scene of a glTF file, as text or binary. The Draco decoder is fetched only for a file that needs it. */
export async function readGltf(
  file: ArrayBuffer,
  extension: string,
  onProgress: (share: number) => void,
): Promise<Object3D> {
  let isDecoderMissing = false;
  const decoderFiles = new LoadingManager();
  decoderFiles.onError = () => {
    isDecoderMissing = true;
  };
  const draco = new DRACOLoader(decoderFiles).setDecoderPath(DRACO_GLTF_CONFIG);
  // Fetched ahead, the decoder could fail to arrive while nobody waits for it, which is an uncaught error.
  draco.preload = () => draco;
  const loader = new GLTFLoader(new LoadingManager().setURLModifier(onlyInside))
    .setDRACOLoader(draco)
    .setMeshoptDecoder(MeshoptDecoder)
    .register(stillAndPlain)
    .register(colorMapsOnly)
    .register((parser) => withPauses(parser, onProgress));
  try {
    return sceneOf(await loader.parseAsync(file, ''));
  } catch (cause) {
    if (cause instanceof OutsideAddress) throw new Error(`The geometry lies in another file. ${advice}`, { cause });
    if (isDecoderMissing) throw new Error(noDecoder, { cause });
    const damaged = 'The file is cut off, damaged or not in the format glTF 2.0.';
    throw new Error(extension === 'gltf' ? `${damaged} ${advice}` : damaged, { cause });
  } finally {
    draco.dispose();
  }
}

/** Any other address would tell a stranger that the file was opened, or be answered by the application's own page. */
function onlyInside(address: string): string {
  if (/^(data|blob):/i.test(address)) return address;
  throw new OutsideAddress(address);
}

interface GltfMaterial {
  pbrMetallicRoughness?: { baseColorFactor?: unknown; baseColorTexture?: { index: number } | undefined };
  extensions?: Record<string, { diffuseFactor?: unknown; diffuseTexture?: { index: number } } | undefined>;
}

/** Drops the animations, which are never played, and restates colours that older writers give in a way now unread. */
function stillAndPlain({ json }: GLTFParser): GLTFLoaderPlugin {
  const name = 'KHR_materials_pbrSpecularGlossiness';
  json.animations = [];
  for (const material of (json.materials ?? []) as GltfMaterial[]) {
    const old = material.extensions?.[name];
    if (old)
      material.pbrMetallicRoughness = { baseColorFactor: old.diffuseFactor, baseColorTexture: old.diffuseTexture };
  }
  return { name };
}

const nodesAtOnce = 300;

/** The reader would make all nodes in one go. It remembers what it has made, so it is asked for the leaves bit by bit. */
function withPauses(parser: GLTFParser, onProgress: (share: number) => void): GLTFLoaderPlugin {
  const { nodes = [] } = parser.json as { nodes?: { children?: number[] }[] };
  const leaves = [...nodes.keys()].filter((node) => !nodes[node].children?.length);
  const beforeRoot = async () => {
    for (let from = 0; from < leaves.length; from += nodesAtOnce) {
      // A failure comes again when the scene asks for that node.
      await Promise.allSettled(
        leaves.slice(from, from + nodesAtOnce).map((node) => parser.getDependency('node', node)),
      );
      onProgress(Math.min(1, (from + nodesAtOnce) / leaves.length));
      // A page that nobody sees would be woken only once a second.
      if (!document.hidden) await delayMs(0);
    }
  };
  return { name: 'pauses', beforeRoot };
}

function sceneOf({ scene, parser }: GLTF): Object3D {
  if (!scene) throw new Error('No scene');
  scene.traverse((object) => {
    object.name = nameInFile(object, parser);
    // The pieces of a mesh, one for each material, belong to the node above them.
    if (parser.associations.get(object)?.nodes === undefined) object.userData.name = object.parent?.userData.name;
    const hasNoMaterial = object instanceof Mesh && parser.associations.get(object.material)?.materials === undefined;
    if (hasNoMaterial && !object.material.vertexColors) object.material.color.set(defaultColor);
  });
  return scene;
}

/** The reader makes names fit for animations: "Wall 1.2" becomes "Wall_12". Link rules need them as they were. */
function nameInFile(object: Object3D, { json, associations }: GLTFParser): string {
  const mesh = associations.get(object)?.meshes;
  const meshName = mesh === undefined ? '' : json.meshes[mesh].name;
  // A name that the reader has made up is better than none, but says less than the parent's.
  return String(object.userData.name || meshName || (object.parent?.userData.name ? '' : object.name));
}

/**
 * Spares the decoding of pictures that are never shown, and lets none fail the model: one that cannot be had stays
 * an empty texture. Under this name it takes the place of the reader's own part, which gives up at compressed ones.
 */
function colorMapsOnly(parser: GLTFParser): GLTFLoaderPlugin {
  const { textures, materials = [] } = parser.json as {
    textures: { extensions?: Record<string, unknown> }[];
    materials?: GltfMaterial[];
  };
  const shown = new Set(materials.map((material) => material.pbrMetallicRoughness?.baseColorTexture?.index));
  const load = async (index: number) => parser.loadTexture(index);
  return {
    name: 'KHR_texture_basisu',
    loadTexture: (index) => {
      if (!shown.has(index)) return Promise.resolve(new Texture());
      // Pictures in newer formats are left to the reader's parts for them.
      const { EXT_texture_webp, EXT_texture_avif } = textures[index].extensions ?? {};
      if (EXT_texture_webp || EXT_texture_avif) return null;
      return load(index).then(
        (texture) => texture ?? new Texture(),
        () => new Texture(),
      );
    },
  };
}
