import type { Group } from 'three';
import { eachInSteps } from '../../../basics/steps';
import type { ModelElement } from '../../../core/model/records';
import { runInSteps } from '../../../ui/timing';
import type { MeshModel, ModelProgress } from '../mesh-model';
import { type Descriptions, elementOf, readDescriptions } from './descriptions';
import { checkIfcFile } from './file-checks';
import type { MeshingNews } from './mesh-products';
import { type Materials, type ProductObject, productObjects, putInPlace } from './objects';
import { sceneOrigin } from './scene-origin';

/** Sets the IFC library to work on a file, and gives the function that ends this. */
export type Mesher = (bytes: Uint8Array, tell: (news: MeshingNews) => void) => () => void;

/** Makes a model of an IFC file. Its descriptions are read here while the mesher is busy with its geometry. */
export async function readIfc(bytes: Uint8Array, mesher: Mesher, progress: ModelProgress): Promise<MeshModel> {
  checkIfcFile(bytes);
  progress('Opening model…');
  let stop = () => {};
  const meshing = new Promise<ProductObject[]>((resolve, reject) => {
    const gather = gatherer(progress, resolve, reject);
    stop = mesher(bytes, (news) => {
      try {
        gather(news);
      } catch (error) {
        reject(error);
      }
    });
  });
  const describing = runInSteps(readDescriptions(bytes), () => {});
  const [products, descriptions] = await Promise.all([meshing.finally(stop), describing]).finally(stop);
  if (products.length === 0) throw new Error('The IFC file holds no 3D geometry that can be shown.');
  return assemble(products, descriptions, progress);
}

/** Takes the news of a mesher, and makes the objects of each batch as it comes. */
function gatherer(
  progress: ModelProgress,
  resolve: (products: ProductObject[]) => void,
  reject: (error: unknown) => void,
): (news: MeshingNews) => void {
  const products: ProductObject[] = [];
  const materials: Materials = new Map();
  return (news) => {
    if ('opened' in news) progress('Reading geometry…');
    else if ('done' in news) resolve(products);
    else if ('failure' in news) reject(new Error(news.failure));
    else
      for (const product of productObjects(news.batch, materials))
        if (products.push(product) % 2000 === 0) progress(`Reading geometry… ${products.length} elements`);
  };
}

async function assemble(
  products: ProductObject[],
  descriptions: Descriptions,
  progress: ModelProgress,
): Promise<MeshModel> {
  const { metresPerUnit } = descriptions;
  const origin = sceneOrigin(products, metresPerUnit);
  const elements: ModelElement[] = [];
  const objects = new Map<string, Group>();
  progress(`Reading properties for ${products.length} elements…`);
  const steps = eachInSteps(products, (made, place) => {
    putInPlace(made, metresPerUnit, origin);
    const element = elementOf(made.product, descriptions);
    const first = objects.get(element.id);
    if (first) first.add(...made.group.children);
    else {
      made.group.userData.id = element.id;
      objects.set(element.id, made.group);
      elements.push(element);
    }
    if ((place + 1) % 500 === 0) progress(`Reading properties… ${place + 1}/${products.length}`);
  });
  await runInSteps(steps, () => {});
  return { elements, objects };
}
