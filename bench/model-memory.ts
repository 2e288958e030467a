import { mkdtemp, rm, writeFile } from 'node:fs/promises';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import type { Page } from '@playwright/test';
import { fromFileMenu } from '../e2e/files';
import { status } from '../e2e/screen';
import type { Point3 } from '../src/core/model/records';
import { boxGlobalId, ifcFile } from '../src/interchange/models/ifc/ifc-file.fixture';
import { glbFile, redPicture, texturedCube } from '../src/interchange/models/meshes/mesh-files.fixture';
import { buildSampleProject } from '../src/interchange/samples/registry';
import { inBrowser } from './browser';
import { once, type Subject } from './measure';

/** Whether a model that has been replaced gives back all that it took. */
export const modelMemorySubjects: Subject[] = [
  growth('memory after ten models / after one (MB)', 'megabytes', 1.1),
  growth('WebGL buffers and textures after ten models / after one (count)', 'onGraphicsCard', 1),
];

interface InUse {
  megabytes: number;
  onGraphicsCard: number;
}

function growth(name: string, figure: keyof InUse, goal: number): Subject {
  const measure = async () => {
    const { first, tenth } = await loadTen();
    return { subject: tenth[figure], yardstick: first[figure] };
  };
  return { name, goal, measure };
}

const elementCount = 50_000;
const centerOf = (place: number): Point3 => [
  (place % 50) * 2,
  Math.floor(place / 2500) * 2,
  (Math.floor(place / 50) % 50) * 2,
];

/** A project with all elements linked, and their model as an IFC file and as a textured mesh file. */
async function makeFiles() {
  const places = [...Array(elementCount).keys()];
  const sample = buildSampleProject('rc');
  const links = places.map((place) => ({
    ...sample.links[place % sample.links.length],
    elementId: boxGlobalId(place),
  }));
  const project = JSON.stringify({ ...sample, modelFileName: null, links, segments: [], groups: [], paths: [] });
  const ifc = await ifcFile({
    boxes: places.map((place) => ({ name: `Wall ${place}`, center: centerOf(place), size: [1, 1, 1] })),
  });
  const glb = glbFile({
    nodes: places.map((place) => ({ mesh: 0, translation: centerOf(place), extras: { GlobalId: boxGlobalId(place) } })),
    ...texturedCube(`data:image/png;base64,${redPicture}`),
  });
  return { project, ifc, glb };
}

/** The first and the tenth are the IFC model; between them it takes turns with the mesh model. */
const loadTen = once(async () => {
  const { project, ifc, glb } = await makeFiles();
  const folder = await mkdtemp(join(tmpdir(), 'bench-'));
  const open = async (page: Page, entry: RegExp, name: string, content: string | Uint8Array) => {
    await writeFile(join(folder, name), content);
    const [picker] = await Promise.all([page.waitForEvent('filechooser'), fromFileMenu(page, entry)()]);
    // By its path: bytes would pass through the memory of the page.
    await picker.setFiles(join(folder, name));
  };
  try {
    return await inBrowser(async (page) => {
      page.setDefaultTimeout(300_000);
      await page.addInitScript(countWebGlObjects);
      await page.reload();
      await open(page, /^Open project file/, 'project.json', project);
      await status(page).getByText('Opened project').waitFor();
      await page.keyboard.press('End');
      const inUse: InUse[] = [];
      for (let round = 1; round <= 10; round++) {
        const isMesh = round % 2 === 0 && round < 10;
        const name = `model-${round}.${isMesh ? 'glb' : 'ifc'}`;
        await open(page, /^Import 3D model/, name, isMesh ? glb : ifc);
        await status(page).getByText(`Loaded ${name}`).waitFor();
        await page.locator('.viewport canvas').click();
        inUse.push(await measureAtRest(page));
      }
      return { first: inUse[0], tenth: inUse[9] };
    });
  } finally {
    await rm(folder, { recursive: true });
  }
});

type Counted = typeof globalThis & { webGl: { live: number; draws: number } };

/** Runs in the page before the application. What the garbage collector frees some day counts as not given back. */
function countWebGlObjects(): void {
  const counts = { live: 0, draws: 0 };
  (globalThis as Counted).webGl = counts;
  const context = WebGL2RenderingContext.prototype as unknown as Record<string, (...values: unknown[]) => unknown>;
  const watch = (method: string, count: () => void) => {
    const original = context[method];
    context[method] = function (...values) {
      count();
      return original.apply(this, values);
    };
  };
  for (const kind of ['Buffer', 'Texture']) {
    watch(`create${kind}`, () => counts.live++);
    watch(`delete${kind}`, () => counts.live--);
  }
  for (const method of ['drawArrays', 'drawElements']) watch(method, () => counts.draws++);
}

/** A large model comes into the picture bit by bit, so this waits until nothing is drawn any more. */
async function measureAtRest(page: Page): Promise<InUse> {
  const onGraphicsCard = await page.evaluate(async () => {
    const { webGl } = globalThis as Counted;
    for (let quietFrames = 0; quietFrames < 30; ) {
      const { draws } = webGl;
      await new Promise(requestAnimationFrame);
      quietFrames = webGl.draws === draws ? quietFrames + 1 : 0;
    }
    if (webGl.draws === 0) throw new Error('The model was never drawn.');
    return webGl.live;
  });
  const session = await page.context().newCDPSession(page);
  // Array buffers are freed one collection after the objects that held them.
  for (let round = 0; round < 3; round++) await session.send('HeapProfiler.collectGarbage');
  const { usedSize, backingStorageSize } = await session.send('Runtime.getHeapUsage');
  await session.detach();
  return { megabytes: (usedSize + backingStorageSize) / 1_000_000, onGraphicsCard };
}
