import { type Box3, Group, type PerspectiveCamera, type Plane, Scene, WebGLRenderer } from 'three';
import { isStray } from '../../../interchange/models/main-box';
import type { DrawnElement, Easel, Look } from '../look';
import { Backdrop } from './backdrop';
import { Batches } from './batches';
import { Materials } from './materials';
import { palettes } from './palettes';
import { Sun } from './sun';

/** How long a large model is merged before the page is drawn and takes input again. */
const sliceMs = 40;

/** The slices after which a model is shown as far as it has come. Few, for a picture can cost more than many slices. */
const shownSlices = [16, 64, 256];

/** The picture of the 3D view: the elements in their looks, on a ground, under a sky. */
export class Drawing implements Easel {
  /** For what is drawn over the model. Whoever adds something frees it. */
  readonly overlay = new Group();
  private readonly renderer = new WebGLRenderer({ antialias: true, preserveDrawingBuffer: true });
  private readonly scene = new Scene();
  private readonly sun = new Sun();
  private readonly materials = new Materials(this.sun.uniforms);
  private readonly backdrop = new Backdrop(this.sun.uniforms);
  private readonly batches = new Batches();
  private readonly requestRender: () => void;
  private areShadowsStale = true;
  /** Of a model with strays, the only part that has shadows: spread over kilometres, none would be left to see. */
  private sunlit: Box3 | null = null;
  private height = 1;
  private mergeTimer: ReturnType<typeof setTimeout> | undefined;

  constructor(requestRender: () => void) {
    this.requestRender = requestRender;
    this.renderer.localClippingEnabled = true;
    this.scene.add(this.backdrop.mesh, this.batches.group, this.overlay);
    this.applyTheme('light');
    // The renderer hands buffers and textures to a restored context by itself, but not what was drawn into them.
    this.canvas.addEventListener('webglcontextrestored', () => this.redraw());
  }

  get canvas(): HTMLCanvasElement {
    return this.renderer.domElement;
  }

  setElements(elements: readonly DrawnElement[], modelBox: Box3): void {
    this.batches.setElements(elements);
    this.backdrop.layUnder(modelBox);
    const hasStrays = elements.some(({ box }) => isStray(box, modelBox));
    this.sunlit = hasStrays ? modelBox.clone().expandByScalar(modelBox.min.distanceTo(modelBox.max) / 2) : null;
    this.mergeLater(1);
    this.redraw();
  }

  setLook(place: number, look: Look): void {
    this.batches.setLook(place, look);
    this.areShadowsStale = true;
  }

  /** Every theme but "dark" is light. */
  setTheme(theme: string): void {
    this.applyTheme(theme);
    this.requestRender();
  }

  setGridVisible(on: boolean): void {
    this.backdrop.setGridVisible(on);
    this.requestRender();
  }

  /** Only what all of the planes keep is drawn. */
  setClippingPlanes(planes: readonly Plane[]): void {
    this.renderer.clippingPlanes = [...planes];
    this.redraw();
  }

  /** Sets the size of the picture and leaves the style of the canvas alone. */
  setSize(width: number, height: number, pixelRatio: number): void {
    this.renderer.setDrawingBufferSize(width, height, pixelRatio);
    this.height = height;
  }

  /** Draws a picture. Of a large model it shows what has been merged so far, unless it is wanted whole. */
  render(camera: PerspectiveCamera, { whole = false } = {}): void {
    const { renderer, scene, sun, materials, backdrop, batches } = this;
    if (batches.isBuilding) {
      batches.buildFor(whole ? Infinity : sliceMs);
      this.areShadowsStale = true;
    }
    camera.updateMatrixWorld();
    materials.setScale((this.height / 2) * camera.projectionMatrix.elements[5]);
    batches.prepare(camera.position, renderer.clippingPlanes.length > 0, materials);
    const reach = batches.reach();
    if (this.sunlit) reach.intersect(this.sunlit);
    const hasShadows = batches.hasFinish && !reach.isEmpty();
    if (hasShadows && this.areShadowsStale) sun.cast(renderer, scene, materials.casting, reach);
    this.areShadowsStale = false;
    sun.lookFrom(camera);
    backdrop.prepare(camera, hasShadows);
    renderer.render(scene, camera);
  }

  dispose(): void {
    clearTimeout(this.mergeTimer);
    this.batches.setElements([]);
    for (const part of [this.backdrop, this.materials, this.sun, this.renderer]) part.dispose();
    // A browser allows only a few contexts, and would keep this one until the canvas is collected.
    this.renderer.forceContextLoss();
  }

  /** Merging goes on between the pictures and does not wait for them, so slow graphics do not hold it up. */
  private mergeLater(slice: number): void {
    clearTimeout(this.mergeTimer);
    this.mergeTimer = setTimeout(() => {
      if (!this.batches.isBuilding) return;
      this.batches.buildFor(sliceMs);
      if (!this.batches.isBuilding || shownSlices.includes(slice)) this.redraw();
      this.mergeLater(slice + 1);
    });
  }

  private applyTheme(theme: string): void {
    const palette = theme === 'dark' ? palettes.dark : palettes.light;
    this.backdrop.setPalette(palette);
    this.materials.setPalette(palette);
  }

  private redraw(): void {
    this.areShadowsStale = true;
    this.requestRender();
  }
}
