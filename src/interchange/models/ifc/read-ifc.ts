import { Box3, type Group } from 'three';
import { entryOf } from '../../../basics/grouping';
import { eachInSteps, type Steps } from '../../../basics/steps';
import { counted } from '../../../basics/texts';
import type { ModelElement, ModelIssue } from '../../../core/model/records';
import { delayMs, runInSteps } from '../../../ui/timing';
import { checkTriangleCount, type MeshModel, type ModelProgress } from '../mesh-model';
import { placesOf, sceneOrigin } from '../scene-origin';
import { checkIfcFile } from './file-checks';
import type { MeshingNews } from './mesh-products';
import { boxInFile, type Materials, type ProductObject, productObjects, putInPlace } from './objects';
import { ownOrigin } from './own-origin';
import type { ShapeBatch } from './shapes';
import { addProperties, type Descriptions, elementOf, readDescriptions } from './storeys-and-properties';

/** Sets the IFC library to work on a file, and gives the function that ends this. */
export type Mesher = (bytes: Uint8Array, tell: (news: MeshingNews) => void) => () => void;

/** Makes a model of an IFC file. Its descriptions are read here while the mesher is busy with its geometry. */
export async function readIfc(
  bytes: Uint8Array,
  mesher: Mesher,
  progress: ModelProgress,
  kept: ModelIssue | null,
): Promise<MeshModel> {
  checkIfcFile(bytes);
  progress('Opening model…');
  const meshing = startMeshing(bytes, mesher, progress);
  const [products, descriptions] = await Promise.all([meshing.products, inSlices(readDescriptions(bytes))]).finally(
    meshing.stop,
  );
  if (products.length === 0) throw new Error('The IFC file holds no 3D geometry that can be shown.');

  const model = await inSlices(assemble(products, descriptions, kept));
  const count = model.elements.length;
  progress(`Reading properties for ${counted(count, 'element')}…`);
  await delayMs(0);
  await inSlices(
    eachInSteps(model.elements, (element, place) => {
      addProperties(element, descriptions);
      if ((place + 1) % 500 === 0) progress(`Reading properties… ${place + 1}/${count}`);
    }),
  );
  return model;
}

/** Progress is told in counts, so the share of the steps is of no use. */
const inSlices = <Result>(steps: Steps<Result>) => runInSteps(steps, () => {});

/** Starts the mesher, and makes the objects of each batch as it comes. */
function startMeshing(bytes: Uint8Array, mesher: Mesher, progress: ModelProgress) {
  const gathered: ProductObject[] = [];
  const materials: Materials = new Map();
  let triangles = 0;
  const gather = (batch: ShapeBatch) => {
    triangles += batch.indices.length / 3;
    checkTriangleCount(triangles);
    for (const product of productObjects(batch, materials))
      if (gathered.push(product) % 2000 === 0) progress(`Reading geometry… ${counted(gathered.length, 'element')}`);
  };
  let stop = () => {};
  const products = new Promise<ProductObject[]>((resolve, reject) => {
    stop = mesher(bytes, (news) => {
      try {
        if ('opened' in news) progress('Reading geometry…');
        else if ('batch' in news) gather(news.batch);
        else if ('done' in news) resolve(gathered);
        else reject(new Error(news.failure));
      } catch (error) {
        reject(error);
      }
    });
  });
  return { products, stop };
}

/** Names the products and puts them in their places. Those that share an id become one element. */
function* assemble(
  products: ProductObject[],
  { file, metresPerUnit }: Descriptions,
  kept: ModelIssue | null,
): Steps<MeshModel> {
  const elements: ModelElement[] = [];
  const objects = new Map<string, Group>();
  const boxes = new Map<string, Box3>();
  yield* eachInSteps(products, (made) => {
    const element = elementOf(made.product, file);
    const first = objects.get(element.id);
    if (first) first.add(...made.group.children);
    else {
      made.group.userData.id = element.id;
      objects.set(element.id, made.group);
      elements.push(element);
    }
    entryOf(boxes, element.id, () => new Box3()).union(boxInFile(made));
  });
  const places = placesOf(boxes, metresPerUnit);
  const origin = sceneOrigin({ elements, places, origin: ownOrigin(products, metresPerUnit) }, kept);
  yield* eachInSteps(products, (made) => putInPlace(made, metresPerUnit, origin));
  return { elements, objects, places, origin };
}
