import {
  Color,
  DirectionalLight,
  Group,
  HemisphereLight,
  Mesh,
  MeshLambertMaterial,
  type PerspectiveCamera,
  type Plane,
  Scene,
  WebGLRenderer,
} from 'three';
import type { DrawnElement, Easel, Look } from '../look';

/** Draws the elements in their looks, one mesh each. */
export class Drawing implements Easel {
  readonly overlay = new Group();
  private readonly renderer = new WebGLRenderer({ antialias: true, preserveDrawingBuffer: true });
  private readonly scene = new Scene();
  private readonly root = new Group();
  private elements: readonly DrawnElement[] = [];

  private readonly requestRender: () => void;

  constructor(requestRender: () => void) {
    this.requestRender = requestRender;
    const sun = new DirectionalLight('#ffffff', 1.4);
    sun.position.set(40, 80, 30);
    this.scene.add(new HemisphereLight('#ffffff', '#8d8778', 1.6), sun, this.root, this.overlay);
    this.setTheme('light');
  }

  get canvas(): HTMLCanvasElement {
    return this.renderer.domElement;
  }

  setElements(elements: readonly DrawnElement[], _modelBox?: unknown): void {
    this.elements = elements;
    this.root.children = elements.map(() => new Group());
  }

  setLook(place: number, { visible, color, opacity, offset }: Look): void {
    const copy = this.elements[place].object.clone();
    copy.traverse((mesh) => {
      if (!(mesh instanceof Mesh)) return;
      mesh.material = new MeshLambertMaterial({ color: color ?? mesh.material.color, opacity, transparent: true });
    });
    const holder = this.root.children[place].clear().add(copy);
    holder.position.set(...offset);
    holder.visible = visible;
  }

  setTheme(theme: string): void {
    this.scene.background = new Color(theme === 'dark' ? '#1b1f25' : '#eef1f5');
    this.requestRender();
  }

  setGridVisible(_on: boolean): void {}

  setClippingPlanes(planes: readonly Plane[]): void {
    this.renderer.clippingPlanes = [...planes];
  }

  setSize(width: number, height: number, pixelRatio: number): void {
    this.renderer.setDrawingBufferSize(width, height, pixelRatio);
  }

  render(camera: PerspectiveCamera, _options: { whole?: boolean } = {}): void {
    this.renderer.render(this.scene, camera);
  }

  dispose(): void {
    this.renderer.dispose();
  }
}
