import { type Box3, PerspectiveCamera, type Ray, Vector3 } from 'three';
import { OrbitControls } from 'three/examples/jsm/controls/OrbitControls.js';
import type { CameraPose, Point3 } from '../../../core/model/records';
import { type DepthRange, depthRange, fittedRange } from './depth-range';
import {
  type CameraFlight,
  diagonalOf,
  directionOf,
  lifted,
  orbited,
  poseFacing,
  poseInFlight,
  type StandardView,
  standardViews,
} from './poses';

/** The camera glides on for about so long after the hand has stopped, however many frames that is. */
const glideMs = 70;
/** A glide ends when a frame moves the camera by less than this share of its distance. */
const restingShare = 0.0002;

/** The camera with all that moves it: the planner's hand, flights, and jumps to a pose. */
export class CameraRig {
  readonly camera = new PerspectiveCamera(45, 1, 0.1, 5000);
  readonly controls: OrbitControls;

  private readonly onMove: () => void;
  private fitted: DepthRange = { near: this.camera.near, far: this.camera.far };
  /** What the last fit showed, until the camera is moved. */
  private framed: Box3 | null = null;
  private flight: CameraFlight | null = null;
  private gliding = false;
  private steppedAt = 0;
  /** The wheel passes through what is nearer than this. */
  private closest = 0.5;

  constructor(canvas: HTMLElement | null, onMove: () => void) {
    this.onMove = onMove;
    this.camera.position.set(30, 25, 35);
    this.controls = new OrbitControls(this.camera, canvas);
    Object.assign(this.controls, { enableDamping: true, dampingFactor: 0.2, zoomToCursor: true, zoomSpeed: 2.5 });
    // The controls are updated only by the hand and its glide, so each of their changes is the planner taking over.
    this.controls.addEventListener('change', () => {
      this.flight = null;
      this.framed = null;
      this.gliding = true;
      onMove();
    });
  }

  get flying(): boolean {
    return this.flight !== null;
  }

  getPose(): CameraPose {
    return { pos: this.camera.position.toArray(), target: this.controls.target.toArray(), fov: this.camera.fov };
  }

  /** Flies to a pose from wherever the camera is; without a duration it is there at once. */
  setPose(to: CameraPose, ms = 0): void {
    this.stop();
    this.framed = null;
    if (ms > 0) this.flight = { from: this.getPose(), to, t0: performance.now(), ms };
    else this.place(to);
    this.onMove();
  }

  /** Ends a flight or a glide where it is. */
  stop(): void {
    if (this.gliding) {
      const pose = this.getPose();
      this.finishGlide();
      this.place(pose);
    }
    this.flight = null;
  }

  fit(box: Box3): void {
    if (box.isEmpty()) return;
    this.fitted = fittedRange(box);
    Object.assign(this.camera, this.fitted);
    this.show(box, standardViews.iso, diagonalOf(box) * 1.45, 0);
    this.framed = box;
  }

  /** Keeps a fit true to a picture of another shape: the view often gets its room only after it has got its model. */
  refit(): void {
    if (this.framed) this.fit(this.framed);
  }

  viewFrom(view: StandardView, whole: Box3): void {
    this.show(whole, standardViews[view], diagonalOf(whole) * 1.25, 700);
  }

  zoomAll(whole: Box3): void {
    this.show(whole, directionOf(this.getPose()), diagonalOf(whole) * 1.3, 600);
  }

  /** Flies to a box, but not so near that one loses sight of where in the whole it is. */
  flyTo(box: Box3, whole: Box3, ms: number, direction: Point3 | undefined, factor: number): void {
    const distance = Math.max(diagonalOf(box), 0.22 * diagonalOf(whole)) * factor;
    this.show(box, lifted(direction ?? directionOf(this.getPose())), distance, ms);
  }

  orbit(angle: number): void {
    if (this.flight) return;
    this.framed = null;
    this.place(orbited(this.getPose(), angle));
    this.onMove();
  }

  /** Moves a flight or a glide on to a moment of the display's clock. */
  step(now: number): void {
    const elapsed = Math.min(now - this.steppedAt, 4 * glideMs);
    this.steppedAt = now;
    if (this.flight) {
      this.place(poseInFlight(this.flight, now));
      if (now >= this.flight.t0 + this.flight.ms) this.flight = null;
      this.onMove();
    } else if (this.gliding) {
      const before = this.camera.position.clone();
      this.controls.dampingFactor = Math.max(0.05, 1 - Math.exp(-elapsed / glideMs));
      this.controls.update();
      if (before.distanceTo(this.camera.position) < restingShare * this.controls.getDistance()) this.finishGlide();
    }
  }

  /** Keeps the wheel within the scale of a model: it cannot be lost in the distance, and small things can be reached. */
  setLimits(modelBox: Box3): void {
    const diagonal = modelBox.isEmpty() ? 100 : diagonalOf(modelBox);
    this.closest = Math.min(0.5, diagonal / 50);
    this.controls.minDistance = this.closest / 10;
    this.controls.maxDistance = Math.max(diagonal * 15, 50);
  }

  /**
   * Puts the target as far away as what lies on the pointer's ray, which leaves the picture as it is. The wheel moves
   * by shares of that distance, so it neither stalls in mid-air nor shoots past what it was pointed at.
   */
  aimWheel(ray: Ray, distanceOn: (ray: Ray) => number | null): void {
    const ahead = distanceOn(ray.clone().recast(this.closest));
    const wanted = ahead === null ? Math.max(this.controls.getDistance(), this.closest) : ahead + this.closest;
    const forward = this.camera.getWorldDirection(new Vector3());
    const distance = Math.min(wanted, this.controls.maxDistance);
    this.controls.target.copy(this.camera.position).addScaledVector(forward, distance);
  }

  /** Makes the camera ready to draw a picture in which nothing of `reach` is too near or too far. */
  prepare(reach: Box3): PerspectiveCamera {
    Object.assign(this.camera, depthRange(this.fitted, this.camera.position, this.controls.target, reach));
    this.camera.updateProjectionMatrix();
    this.camera.updateMatrixWorld();
    return this.camera;
  }

  /** An update without damping uses up all that the controls have left to do. */
  private finishGlide(): void {
    this.controls.enableDamping = false;
    this.controls.update();
    this.controls.enableDamping = true;
    this.gliding = false;
  }

  private show(box: Box3, direction: Point3, distance: number, ms: number): void {
    if (!box.isEmpty()) this.setPose(poseFacing(box, direction, distance, this.camera), ms);
  }

  private place({ pos, target, fov }: CameraPose): void {
    this.camera.position.set(...pos);
    this.controls.target.set(...target);
    this.camera.lookAt(this.controls.target);
    this.camera.fov = fov;
    this.camera.updateProjectionMatrix();
  }
}
