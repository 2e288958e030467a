import { HemisphereLight, Mesh, MeshLambertMaterial, PerspectiveCamera, Scene, WebGLRenderer } from 'three';
import { mergeGeometries } from 'three/examples/jsm/utils/BufferGeometryUtils.js';
import { resultOf } from '../src/basics/steps';
import { dayMs } from '../src/basics/time';
import { compileSequence } from '../src/core/model/playback/sequence';
import { profilesWithGrowth } from '../src/core/model/profiles';
import { defaultSimSettings } from '../src/core/model/records';
import { splitElements } from '../src/core/model/splitting';
import { activityDates } from '../src/core/schedule/span';
import { partsChangedInSteps } from '../src/fourd/side/tools/change-parts';
import { ModelViewer } from '../src/fourd/viewer/model-viewer';
import { type Teardown, teardownStore } from '../src/fourd/viewport/teardown-store';
import { viewerFeed } from '../src/fourd/viewport/viewer-feed';
import type { DemoBox } from '../src/interchange/samples/boxes';
import { freshProject, projectStore } from '../src/state/project-store';
import { makeLargeProject } from './large-project';
import { compare, type Figures, median } from './measure';

// This module is bundled to be run in the browser. Each of its exports is one measurement.

const [width, height] = [900, 600];
const rounds = 7;

/** States, paint and picture of the next day, against the picture alone. */
export function playbackFrame(): Figures {
  const { draw, playOn } = largeView();
  const subject = () => {
    playOn();
    draw();
  };
  return compare({ subject, yardstick: draw, rounds });
}

/** A click on another spot of the model each time, against the picture. */
export function click(): Figures {
  const { viewer, draw } = largeView();
  const { left, top } = viewer.canvas.getBoundingClientRect();
  let step = 0;
  const subject = () => {
    step += 3;
    const id = viewer.pick({ clientX: left + width / 2 + step, clientY: top + height / 2 + step });
    if (id === null) throw new Error('The click missed the model.');
  };
  return compare({ subject, yardstick: draw, rounds });
}

/** The finished model with its sky and ground, against its boxes in one buffer and one colour. */
export function stillFrame(): Figures {
  const { viewer, objects, draw } = largeView();
  viewer.applyFrame(new Map());
  const boxes = [...objects.values()].map((box) => (box as Mesh).geometry.clone().applyMatrix4(box.matrixWorld));
  const scene = new Scene().add(new Mesh(mergeGeometries(boxes), new MeshLambertMaterial()), new HemisphereLight());
  const { pos, target, fov } = viewer.getCamera();
  const camera = new PerspectiveCamera(fov, width / height, 1, 5000);
  camera.position.set(...pos);
  camera.lookAt(...target);
  const renderer = new WebGLRenderer({ antialias: true, preserveDrawingBuffer: true });
  renderer.setSize(width, height);
  const yardstick = () => {
    renderer.render(scene, camera);
    awaitPicture(renderer.domElement);
  };
  return compare({ subject: draw, yardstick, rounds });
}

/** Until the last storey of a new model is on the screen, against merging and drawing it without a pause. */
export async function newModel(): Promise<Figures> {
  const { viewer, objects, draw } = largeView();
  const timeToShow = async (show: () => unknown) => {
    viewer.clear();
    draw();
    const start = performance.now();
    viewer.setObjects(objects);
    await show();
    return performance.now() - start;
  };
  const yardstick = await timeToShow(draw);
  const finished = viewer.canvas.toDataURL();
  const subject = await timeToShow(async () => {
    do await new Promise((idle) => requestIdleCallback(idle));
    while (viewer.canvas.toDataURL() !== finished);
  });
  return { subject, yardstick };
}

/** A step of the explode slider, which gives every element another place. */
export function explodeFrame(): Figures {
  const { viewer, draw } = largeView();
  let amount = 0;
  const subject = () => {
    amount += 0.01;
    viewer.setExplode(amount, 'radial');
    draw();
  };
  return compare({ subject, yardstick: draw, rounds });
}

/** A day of a guided tour, against a day of the player. */
export function tourFrame(): Figures {
  return tourAgainstPlayer({ focus: false });
}

/** The same with the work under way in focus, as a tour is recorded: all the other elements are ghosts. */
export function focusedTourFrame(): Figures {
  return tourAgainstPlayer({ focus: true });
}

/**
 * All that is done to split 5,000 linked elements into 20 parts each, until they are on the screen, against giving the
 * viewer as many boxes of their own.
 */
export function splitting(): Figures {
  const boxes = Array.from({ length: 5000 }, (_, index) => boxAt(index));
  const wholes = new Set(boxes.map(({ element }) => element.id));
  const schedule = makeLargeProject(1000);
  const links = boxes.map(({ element }, index) => ({
    elementId: element.id,
    activityId: schedule.activities[index % 1000].id,
    profileId: 'install',
  }));
  const { viewer, draw } = emptyView();
  const feed = viewerFeed(viewer, ModelViewer.demoObjects);
  const show = () => {
    feed(projectStore.getState(), 'light', teardownStore.getState());
    draw();
  };
  const split = () => {
    const project = projectStore.getState();
    resultOf(
      partsChangedInSteps(project, wholes, (model) =>
        splitElements(model, wholes, { type: 'equal', axis: 'x', count: 20 }, 'Pour'),
      ),
    );
    show();
  };
  const other = emptyView();
  const parts = ModelViewer.demoObjects(Array.from({ length: 100_000 }, (_, index) => boxAt(index)));
  const build = () => {
    other.viewer.setObjects(parts);
    other.draw();
  };

  const times = { subject: [] as number[], yardstick: [] as number[] };
  for (let round = 0; round < 5; round++) {
    projectStore.setState({ ...freshProject(schedule), segments: [] });
    projectStore.getState().setModel(
      'boxes',
      { boxes },
      {
        elements: boxes.map(({ element }) => element),
        places: new Map(),
        origin: [0, 0, 0],
        box: { min: [0, 0, 0], max: [1, 1, 1] },
      },
    );
    projectStore.getState().setLinks(links);
    show();
    times.subject.push(timeOfOne(split));
    other.viewer.clear();
    other.draw();
    times.yardstick.push(timeOfOne(build));
  }
  return { subject: median(times.subject), yardstick: median(times.yardstick) };
}

/** 50,000 boxes on 10,000 activities, at the date by which four fifths of them are begun. */
function largeView() {
  const schedule = makeLargeProject(10_000);
  const boxes = Array.from({ length: 50_000 }, (_, index) => boxAt(index));
  const ids = boxes.map(({ element }) => element.id);
  const links = ids.map((elementId, index) => ({
    elementId,
    activityId: schedule.activities[Math.floor(index / 5)].id,
    profileId: index % 2 ? 'install' : 'install-rise',
  }));
  const sequence = compileSequence(schedule, links, profilesWithGrowth(), ids, defaultSimSettings);
  const { viewer, draw } = emptyView();
  const objects = ModelViewer.demoObjects(boxes);
  viewer.setObjects(objects);

  const lateDate = schedule.activities
    .map((activity) => activityDates(activity, 'current').start ?? 0)
    .sort((a, b) => a - b)[8000];
  let time = lateDate;
  const playOn = () => {
    time += dayMs;
    const { states, changed } = sequence.at(time);
    viewer.applyFrame(states, new Map(), changed);
  };
  playOn();
  draw();
  return { viewer, objects, playOn, draw, schedule, links, boxes, lateDate };
}

function tourAgainstPlayer(settings: Pick<Teardown, 'focus'>): Figures {
  const { viewer, draw, schedule, links, boxes, lateDate } = largeView();
  const feed = viewerFeed(viewer, ModelViewer.demoObjects);
  const project = {
    ...projectStore.getInitialState(),
    schedule,
    links,
    elements: boxes.map(({ element }) => element),
    modelShapes: { boxes },
  };
  const player = teardownStore.getInitialState();
  const tour: Teardown = { ...player, ...settings, isOpen: true, tour: 'on' };
  let time = lateDate;
  const showNextDay = (teardown: Teardown) => {
    time += dayMs;
    feed({ ...project, time }, 'light', teardown);
    if (teardown.tour === 'on') viewer.orbit(0.002);
    draw();
  };
  return compare({ subject: () => showNextDay(tour), yardstick: () => showNextDay(player), rounds });
}

/** A 3D view in the page, and what brings its picture up to date. */
function emptyView() {
  const container = document.body.appendChild(document.createElement('div'));
  container.style.cssText = `width: ${width}px; height: ${height}px`;
  const viewer = new ModelViewer(container);
  const draw = () => {
    viewer.renderNow();
    awaitPicture(viewer.canvas);
  };
  return { viewer, draw };
}

/** Twenty storeys of fifty by fifty boxes. */
function boxAt(index: number): DemoBox {
  return {
    element: { id: `box-${index}`, expressId: index + 1, ifcType: 'IfcColumn', name: 'Column', properties: {} },
    center: [(index % 50) * 3, Math.floor(index / 2500) * 3, (Math.floor(index / 50) % 50) * 3],
    size: [2, 2, 2],
    color: '#b9b4aa',
  };
}

/** Drawing only hands orders to the graphics card. Reading a pixel waits until they are carried out. */
function awaitPicture(canvas: HTMLCanvasElement): void {
  const gl = canvas.getContext('webgl2')!;
  gl.readPixels(0, 0, 1, 1, gl.RGBA, gl.UNSIGNED_BYTE, new Uint8Array(4));
}

function timeOfOne(action: () => void): number {
  const start = performance.now();
  action();
  return performance.now() - start;
}
