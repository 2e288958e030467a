import type { Box3, Ray } from 'three';
import type { Travel } from '../../core/model/playback/paths';
import type {
  CameraPose,
  ElementSegment,
  EquipmentPath,
  Point3,
  SectionBox,
  SectionPlane,
  TeardownCut,
} from '../../core/model/records';
import type { ModelObjects } from '../../interchange/models/mesh-model';
import { CameraRig } from './camera/camera-rig';
import { moveByKey } from './camera/keys';
import type { StandardView } from './camera/poses';
import type { FreePart } from './camera/rooms';
import { clippingPlanes, fractionsOf, noCuts, sectionBounds } from './cuts';
import { demoObjects } from './demo-objects';
import { Drawing } from './drawing/drawing';
import { boxAround } from './entries';
import type { ExplodeMode } from './explode';
import { Overlay } from './overlay';
import { type ElementMotions, type ElementStates, Painter } from './painter';
import {
  distanceToModel,
  type ElementHit,
  groundPoint,
  hit,
  meetsGhost,
  rayThrough,
  type ScreenPoint,
} from './picking/picking';

type ElementIds = ReadonlySet<string>;

/** A picture that is made in place of the view, by its size in pixels. */
interface Picture {
  width: number;
  height: number;
  /** Whether others follow, for which the camera will have moved. */
  isOnTheMove?: boolean;
}

const canvasName = '3D model. W, A, S and D turn it, with Shift they move it; plus and minus zoom.';

/** The 3D view of a model. It draws only when something has changed. */
export class ModelViewer {
  static readonly demoObjects = demoObjects;

  /** How many elements the last frame gave another look. */
  lastRepaintCount = 0;

  private readonly drawing: Drawing;
  private readonly painter: Painter;
  private readonly rig: CameraRig;
  private readonly overlay: Overlay;
  private readonly resizeObserver: ResizeObserver;
  private container: HTMLElement;
  private cuts = noCuts;
  private picture: Picture | null = null;
  private pixelRatio: number | null = null;
  private needsRender = true;
  private frameRequest: number | null = null;
  private disposed = false;

  constructor(container: HTMLElement) {
    this.drawing = new Drawing(() => this.requestRender());
    this.painter = new Painter(this.drawing);
    this.overlay = new Overlay(this.drawing.overlay);
    // Listens before the controls do, which then zoom by the distance found here.
    this.canvas.addEventListener('wheel', (event) => this.aimWheel(event), { passive: true });
    this.rig = new CameraRig(this.canvas, () => this.requestRender());
    this.rig.whole = () => this.painter.outlineOf();
    this.canvas.addEventListener('keydown', (event) => moveByKey(this.rig.controls, event));
    Object.assign(this.canvas, { tabIndex: 0, role: 'application', ariaLabel: canvasName });
    Object.assign(this.canvas.style, { display: 'block', width: '100%', height: '100%' });
    this.resizeObserver = new ResizeObserver(() => {
      this.resize();
      this.showNow();
    });
    this.container = container;
    this.attach(container);
  }

  get canvas(): HTMLCanvasElement {
    return this.drawing.canvas;
  }

  get flying(): boolean {
    return this.rig.flying;
  }

  /** Moves the view into a container, with its model and its camera. */
  attach(container: HTMLElement): void {
    if (this.disposed || this.canvas.parentElement === container) return;
    this.resizeObserver.disconnect();
    this.container = container;
    container.append(this.canvas);
    this.resizeObserver.observe(container);
    this.resize();
  }

  dispose(): void {
    if (this.disposed) return;
    this.disposed = true;
    if (this.frameRequest !== null) cancelAnimationFrame(this.frameRequest);
    this.resizeObserver.disconnect();
    this.clear();
    this.overlay.dispose();
    this.rig.controls.dispose();
    this.drawing.dispose();
    this.canvas.remove();
  }

  resize(): void {
    if (this.picture) this.drawing.setSize(this.picture.width, this.picture.height, 1);
    else {
      const width = this.container.clientWidth || 1;
      const height = this.container.clientHeight || 1;
      this.drawing.setSize(width, height, this.pixelRatio ?? Math.min(devicePixelRatio, 2));
      this.rig.setAspect(width / height);
    }
    this.requestRender();
  }

  /**
   * Draws at a size of its own, fitted into the view, until that is taken back with null. Whoever needs many frames of one
   * size is spared two changes of size for each.
   */
  holdSize(picture: Picture | null): void {
    this.picture = picture;
    this.canvas.style.objectFit = picture ? 'contain' : '';
    this.resize();
    this.showNow();
  }

  /** Draws the view with so many pixels for each of the page's, or with null as finely as the screen shows it. */
  setPixelRatio(ratio: number | null): void {
    this.pixelRatio = ratio;
    this.resize();
    this.showNow();
  }

  /** Names the parts of the view that panels leave free, and shows the model in one of them; with null in all of it. */
  setFreeParts(parts: readonly FreePart[] | null, ms = 0): void {
    this.rig.setFreeParts(parts, ms);
  }

  /** "dark", or anything else for light. */
  setTheme(theme: string): void {
    this.drawing.setTheme(theme === 'dark' ? 'dark' : 'light');
    this.requestRender();
  }

  setGridVisible(on: boolean): void {
    this.drawing.setGridVisible(on);
    this.requestRender();
  }

  /** Shows a model, or the same one with other splits. States, motions and selection must then be given anew. */
  setObjects(objects: ModelObjects, segments: readonly ElementSegment[] = [], fit = true): void {
    this.painter.setObjects(objects, segments);
    this.rig.setLimits(this.painter.modelBox);
    this.applyCut();
    if (fit) this.fit();
  }

  clear(): void {
    this.setObjects(new Map(), [], false);
  }

  /** Paints the elements for a date. `changed` names those whose state is new, if `states` is the last frame's map. */
  applyFrame(states: ElementStates, motions: ElementMotions = new Map(), changed?: Iterable<string>): void {
    this.repainted(this.painter.applyFrame(states, motions, changed));
  }

  setSelection(ids: ElementIds): void {
    if (this.painter.setSelection(ids)) this.requestRender();
  }

  /** Ghosts all but some elements. */
  setFocus(ids: ElementIds | null, { recolor = true } = {}): void {
    if (this.painter.setFocus(ids, recolor)) this.requestRender();
  }

  /** Pulls the model apart by an amount from 0 to 1. The storeys of the elements stay until others are given. */
  setExplode(amount: number, mode: ExplodeMode, storeys?: ReadonlyMap<string, number>): void {
    this.painter.setExplode(amount, mode, storeys);
    this.requestRender();
  }

  setCut(cut: TeardownCut | null): void {
    this.cuts = { ...this.cuts, cut };
    this.applyCut();
  }

  setSections(planes: readonly SectionPlane[], box: SectionBox | null): void {
    this.cuts = { ...this.cuts, planes, box };
    this.applyCut();
  }

  /** Draws the paths, and the points of the one that is being drawn. */
  setPathOverlay(paths: readonly EquipmentPath[], draft: readonly Point3[] | null = null): void {
    this.overlay.setPaths(paths, draft ?? []);
    this.requestRender();
  }

  /** Says what moves along paths, which belongs to the whole model wherever it comes. */
  setTravels(travels: readonly Travel[]): void {
    this.painter.setTravels(travels);
  }

  /** The box around some elements, or all, where the explode has put them. */
  boxOf(ids?: ElementIds | null): Box3 {
    return this.painter.boxOf(ids);
  }

  /** The section box that would just hold some elements. */
  fractionsOf(ids: ElementIds): { min: Point3; max: Point3 } | null {
    return fractionsOf(boxAround(this.painter.entriesOf(ids)), this.painter.modelBox);
  }

  getCamera(): CameraPose {
    return this.rig.getPose();
  }

  setCamera(pose: CameraPose, ms = 0): void {
    this.rig.setPose(pose, ms);
  }

  /** Frames some elements at once, or the whole model. */
  fit(ids?: ElementIds | null): void {
    this.rig.fit(() => this.painter.outlineOf(ids));
  }

  viewFrom(view: StandardView): void {
    this.rig.viewFrom(view);
  }

  zoomAll(): void {
    this.rig.zoomAll();
  }

  /** `turn` tells by which angle `orbit` will then take the camera around them. */
  flyTo(ids: ElementIds | null, ms = 1600, direction?: Point3, distanceFactor = 1.5, turn = 0): void {
    this.rig.flyTo(() => this.painter.outlineOf(ids), ms, direction, distanceFactor, turn);
  }

  /** Turns the camera about its target by an angle in radians, unless it is flying. */
  orbit(angle: number): void {
    this.rig.orbit(angle);
  }

  hit(point: ScreenPoint): ElementHit | null {
    return hit(this.painter, this.rayAt(point));
  }

  pick(point: ScreenPoint): string | null {
    return this.hit(point)?.id ?? null;
  }

  /** The point of an element under the pointer, else that of the ground. */
  pickPoint(point: ScreenPoint): Point3 | null {
    return this.hit(point)?.point ?? groundPoint(this.rayAt(point));
  }

  /** Whether a click here passes through a ghosted element. */
  pickGhost(point: ScreenPoint): boolean {
    return meetsGhost(this.painter, this.rayAt(point));
  }

  /** The view as a PNG data address, with the model in the middle also where panels cover a part of the view. */
  snapshot(): string {
    this.render({ whole: true }, this.canvas);
    this.requestRender();
    return this.canvas.toDataURL('image/png');
  }

  /** A new canvas of some size with the view on it. The view on the screen keeps its own size. */
  renderFrame(width: number, height: number): HTMLCanvasElement {
    this.rig.stop();
    const before = this.picture;
    try {
      this.picture = { width, height };
      this.resize();
      this.renderNow();
      const frame = Object.assign(document.createElement('canvas'), { width, height });
      frame.getContext('2d')?.drawImage(this.canvas, 0, 0, width, height);
      return frame;
    } finally {
      this.picture = before;
      this.resize();
    }
  }

  /** Brings the canvas up to date at once, for whoever is about to read it. */
  renderNow(): void {
    this.render({ whole: true });
  }

  requestRender(): void {
    this.needsRender = true;
    this.requestFrame();
  }

  private requestFrame(): void {
    if (!this.disposed) this.frameRequest ??= requestAnimationFrame((now) => this.onFrame(now));
  }

  /** Out of the page the loop rests, until `attach` or a new size wakes it. */
  private onFrame(now: number): void {
    this.frameRequest = null;
    if (!this.canvas.isConnected) return;
    this.rig.step(now);
    if (!this.needsRender) return;
    // Asked for only by the player's next change, the frame after this one could be missed.
    this.requestFrame();
    this.render();
  }

  private render(options: { whole?: boolean } = {}, picture: Picture | null = this.picture): void {
    this.painter.settle();
    this.needsRender = false;
    const reach = this.painter.reach().union(this.overlay.pathBox);
    const camera = picture
      ? this.rig.pictureCamera(reach, picture.width / picture.height, picture.isOnTheMove)
      : this.rig.prepare(reach);
    this.drawing.render(camera, options);
  }

  private repainted(count: number): void {
    this.lastRepaintCount = count;
    if (count > 0) this.requestRender();
  }

  private applyCut(): void {
    this.drawing.setClippingPlanes(clippingPlanes(this.cuts, this.painter.modelBox));
    this.overlay.setOutline(sectionBounds(this.cuts.box, this.painter.modelBox));
    this.requestRender();
  }

  /** A new size empties the canvas, which would be seen as a flash before the next frame. */
  private showNow(): void {
    if (this.canvas.isConnected) this.render();
  }

  private rayAt(point: ScreenPoint): Ray {
    return rayThrough(point, this.canvas.getBoundingClientRect(), this.rig.camera);
  }

  private aimWheel(event: WheelEvent): void {
    // On the way out, every wall that the camera backs through would slow it down again.
    if (event.deltaY < 0) this.rig.aimWheel(this.rayAt(event), (ray) => distanceToModel(this.painter, ray));
  }
}
