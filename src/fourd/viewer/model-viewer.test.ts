/*
 * Runs the viewer without a browser or a graphics card and checks when it draws, at which size and
 * with which cuts. Plain event targets take the place of page elements, and a mocked drawing
 * writes sizes, planes and pictures into one shared record. Frames are faked timers, so a test
 * triggers changes, lets the timers run out and then reads the record.
 */
import { Group, type PerspectiveCamera, type Plane } from 'three';
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { ModelViewer } from './model-viewer';
import { block, hidden } from './scene.fixture';

/** Just enough of an element of the page. */
class Node extends EventTarget {
  style = {};
  ownerDocument = new EventTarget();
  parentElement: Node | null = null;
  inPage = true;
  clientWidth = 800;
  clientHeight = 400;

  /**
   * Looks one level up only, so the canvas counts as in the page exactly while its container's
   * `inPage` is true.
   */
  get isConnected() {
    return this.parentElement?.inPage ?? false;
  }
  append(child: Node) {
    child.parentElement = this;
  }
  remove() {
    this.parentElement = null;
  }
}

/**
 * Hoisted because the mock factory below runs before the rest of this module. `Group` is not
 * imported yet at that point, so `overlay` starts as null and must be set before a viewer is
 * built.
 */
const drawn = vi.hoisted(() => ({
  size: [] as number[],
  planes: [] as readonly Plane[],
  pictures: [] as { size: number[]; aspect: number }[],
  overlay: null as Group | null,
}));

vi.mock('./drawing/drawing', async () => {
  const { RecordingEasel } = await import('./scene.fixture');
  class Drawing extends RecordingEasel {
    canvas = new Node();
    overlay = drawn.overlay!;
    setClippingPlanes = (planes: Plane[]) => (drawn.planes = planes);
    setSize = (...size: number[]) => (drawn.size = size);
    /**
     * Each `setSize` stores a new array, so a picture keeps the size it was drawn at.
     */
    render = ({ aspect }: PerspectiveCamera) => drawn.pictures.push({ size: drawn.size, aspect });
    dispose() {}
  }
  return { Drawing };
});

let container: Node;
let viewer: ModelViewer;
const asElement = (node: Node) => node as unknown as HTMLElement;

/** The number of pictures drawn until the viewer asks for no more frames. */
function picturesUntilRest(): number {
  drawn.pictures = [];
  // Also runs the timers that other timers set, and would throw if the viewer went on asking for
  // frames for ever.
  vi.runAllTimers();
  return drawn.pictures.length;
}

beforeEach(() => {
  vi.useFakeTimers();
  vi.stubGlobal('requestAnimationFrame', (run: FrameRequestCallback) => setTimeout(() => run(performance.now()), 20));
  // `clearTimeout` is read here and now, so the fake timers must already be in place.
  vi.stubGlobal('cancelAnimationFrame', clearTimeout);
  // Above the viewer's cap of 2, which is why the sizes expected below end in 2.
  vi.stubGlobal('devicePixelRatio', 3);
  vi.stubGlobal(
    'ResizeObserver',
    class {
      observe() {}
      disconnect() {}
    },
  );
  drawn.overlay = new Group();
  container = new Node();
  viewer = new ModelViewer(asElement(container));
  viewer.setObjects(new Map([['slab', block([0, 0, 0])]]));
  picturesUntilRest();
});

afterEach(() => {
  vi.unstubAllGlobals();
  vi.useRealTimers();
});

test('it draws once for what changed, on every frame of a flight, and not at all otherwise', () => {
  viewer.applyFrame(new Map([['slab', hidden]]));
  viewer.setExplode(1, 'radial');
  expect([viewer.lastRepaintCount, picturesUntilRest()]).toEqual([1, 1]);
  // An equal state in a new object must not count as a change.
  viewer.applyFrame(new Map([['slab', { ...hidden }]]));
  expect([viewer.lastRepaintCount, picturesUntilRest()]).toEqual([0, 0]);
  viewer.zoomAll();
  expect(picturesUntilRest()).toBe(30);
  viewer.zoomAll();
  viewer.dispose();
  expect([picturesUntilRest(), viewer.canvas.parentElement]).toEqual([0, null]);
});

test('out of the page it rests, and draws again in its next container, whatever the size of that', () => {
  container.inPage = false;
  viewer.zoomAll();
  expect(picturesUntilRest()).toBe(0);
  // A container of 0 by 0 is drawn as 1 by 1, which keeps the aspect at 1 rather than 0 / 0.
  viewer.attach(asElement(Object.assign(new Node(), { clientWidth: 0, clientHeight: 0 })));
  picturesUntilRest();
  expect([drawn.pictures[0], viewer.flying]).toEqual([{ size: [1, 1, 2], aspect: 1 }, false]);
});

test('a frame of a fixed size ends a flight and leaves the view its own size, also when it fails', () => {
  const createElement = vi.fn(() => ({ getContext: () => null }));
  vi.stubGlobal('document', { createElement });
  viewer.zoomAll();
  // Emptied by hand, as `picturesUntilRest` would let the flight finish first.
  drawn.pictures = [];
  expect(viewer.renderFrame(300, 100)).toMatchObject({ width: 300, height: 100 });
  expect([drawn.pictures, viewer.flying]).toEqual([[{ size: [300, 100, 1], aspect: 3 }], false]);
  createElement.mockImplementation(() => {
    throw new Error('Out of memory');
  });
  expect(() => viewer.renderFrame(300, 100)).toThrow('Out of memory');
  picturesUntilRest();
  expect(drawn.pictures).toEqual([{ size: [800, 400, 2], aspect: 2 }]);
});

test('cuts follow a new model, and paths and the outline of the section box leave each other alone', () => {
  const overlayParts = () => drawn.overlay!.children.flatMap(({ children }) => children.map(({ type }) => type));
  viewer.setCut({ axis: 'y', pos: 0.5, flip: false });
  viewer.setSections([], { on: true, min: [0, 0, 0], max: [1, 1, 1] });
  viewer.setObjects(new Map([['roof', block([0, 30, 0])]]));
  // One plane comes from the cut and six from the box. The cut was set for the slab, yet now lies
  // halfway up the roof, at 30.
  expect([drawn.planes.length, drawn.planes[0].constant]).toEqual([7, expect.closeTo(30)]);
  viewer.setPathOverlay([], [[0, 0, 0]]);
  viewer.setPathOverlay(
    [],
    [
      [0, 0, 0],
      [5, 0, 0],
    ],
  );
  // A ball left over from the first draft would show up here as a third mesh.
  expect(overlayParts()).toEqual(['Line', 'Mesh', 'Mesh', 'Box3Helper']);
  viewer.setSections([], null);
  expect(overlayParts()).toEqual(['Line', 'Mesh', 'Mesh']);
});
