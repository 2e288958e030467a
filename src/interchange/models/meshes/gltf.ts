import { LoadingManager, Mesh, type Object3D, Texture } from 'three';
import { MeshoptDecoder } from 'three/addons/libs/meshopt_decoder.module.js';
import { DRACO_GLTF_CONFIG, DRACOLoader } from 'three/addons/loaders/DRACOLoader.js';
import { type GLTF, GLTFLoader, type GLTFLoaderPlugin, type GLTFParser } from 'three/addons/loaders/GLTFLoader.js';
import { closedManager } from './closed-manager';
import { defaultColor } from './materials';

const advice = 'A .gltf file must hold its buffers inside; use .glb if it does not.';
const noDecoder = 'The reader for compressed models could not be started. Check the connection and try again.';

class OutsideAddress extends Error {}

/** The scene of a glTF file, as text or binary. The Draco decoder is fetched only for a file that needs it. */
export async function readGltf(file: ArrayBuffer, extension: string): Promise<Object3D> {
  const manager = closedManager((address) => {
    throw new OutsideAddress(address);
  });
  let isDecoderMissing = false;
  const decoderFiles = new LoadingManager();
  decoderFiles.onError = () => {
    isDecoderMissing = true;
  };
  const draco = new DRACOLoader(decoderFiles).setDecoderPath(DRACO_GLTF_CONFIG);
  const loader = new GLTFLoader(manager)
    .setDRACOLoader(draco)
    .setMeshoptDecoder(MeshoptDecoder)
    .register(colorMapsOnly);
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

function sceneOf({ scene, parser }: GLTF): Object3D {
  if (!scene) throw new Error('No scene');
  scene.traverse((object) => {
    // The reader makes names fit for animations: "Wall 1.2" becomes "Wall_12". Link rules need them as they were.
    if (typeof object.userData.name === 'string') object.name = object.userData.name;
    const hasNoMaterial = object instanceof Mesh && parser.associations.get(object.material)?.materials === undefined;
    if (hasNoMaterial && !object.material.vertexColors) object.material.color.set(defaultColor);
  });
  return scene;
}

/**
 * Spares the decoding of pictures that are never shown, and lets none fail the model: one that cannot be had stays
 * an empty texture. Under this name it takes the place of the reader's own part, which gives up at compressed ones.
 */
function colorMapsOnly(parser: GLTFParser): GLTFLoaderPlugin {
  const { textures, materials = [] } = parser.json as {
    textures: { extensions?: Record<string, unknown> }[];
    materials?: { pbrMetallicRoughness?: { baseColorTexture?: { index: number } } }[];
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
