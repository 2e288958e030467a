import { type Box3, MathUtils, PerspectiveCamera, type Ray, Vector2, Vector3 } from 'three';
import { OrbitControls } from 'three/examples/jsm/controls/OrbitControls.js';
import type { CameraPose, Point3 } from '../../../core/model/records';
import { type DepthRange, depthRange, fittedRange } from './depth-range';
import {
  type CameraFlight,
  diagonalOf,
  directionOf,
  easedShare,
  lifted,
  orbited,
  poseFacing,
  poseInFlight,
  type Spread,
  type StandardView,
  standardViews,
} from './poses';

/** The camera glides on for about so long after the hand has stopped, however many frames that is. */
const glideMs = 70;
/** A glide ends when a frame moves the camera by less than this share of its distance. */
const restingShare = 0.0002;

/** How much of its room in the view a model may fill. */
const fullShare = 0.92;
/** It moves into another room only where it can be shown so much nearer. */
const worthwhileShare = 0.8;

/** A part of the view, in shares of its width and height. */
export interface Room {
  left: number;
  top: number;
  width: number;
  height: number;
}

const wholeView: Room = { left: 0, top: 0, width: 1, height: 1 };

/**
 * The box around what is to be framed, and those of what must not be cut off either. They are asked for anew whenever it
 * has to be framed again.
 */
export type Subject = () => readonly Box3[];

/** What the camera shows, and from where. */
interface Framing {
  subject: Subject;
  direction: Point3;
  /** In diagonals of the first box. */
  distance: number;
  /** The diagonal that a smaller box is taken to have. */
  least?: number;
}

/** The camera with all that moves it: the planner's hand, flights, and jumps to a pose. */
export class CameraRig {
  readonly camera = new PerspectiveCamera(45, 1, 0.1, 5000);
  readonly controls: OrbitControls;
  /** The width of the view for a height of 1. */
  aspect = 1;

  private readonly onMove: () => void;
  private fitted: DepthRange = { near: this.camera.near, far: this.camera.far };
  /** What was framed last, until the camera is moved otherwise. */
  private framed: Framing | null = null;
  /** Where the view has room for what is framed, and which of these it was given. */
  private rooms: readonly Room[] = [wholeView];
  private room = wholeView;
  /** Where in the view the target is seen, on its way into the middle of that room. */
  private readonly middle = middleOf(wholeView);
  private slide: { from: Vector2; t0: number; ms: number } | null = null;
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
    if (this.flight) this.framed = null;
    this.flight = null;
  }

  fit(subject: Subject): void {
    const [box] = subject();
    if (box.isEmpty()) return;
    this.fitted = fittedRange(box);
    Object.assign(this.camera, this.fitted);
    this.show({ subject, direction: standardViews.iso, distance: 1.45 }, 0);
  }

  /**
   * Frames anew what the camera has not been moved away from, for a view of another shape: it often gets its room only
   * after it has got its model. A flight goes on and lands there.
   */
  refit(ms = 0): void {
    const left = this.flight ? this.flight.t0 + this.flight.ms - performance.now() : 0;
    if (this.framed) this.show(this.framed, Math.max(ms, left));
  }

  /**
   * Keeps what is framed in one of some parts of the view, whichever shows it largest, or with null in all of it. The
   * middle of that part is the middle of all that the camera does.
   */
  setRooms(rooms: readonly Room[] | null, ms: number): void {
    const place = rooms?.length === this.rooms.length ? this.rooms.indexOf(this.room) : 0;
    this.rooms = rooms ?? [wholeView];
    this.moveInto(this.rooms[place], ms);
    this.refit(ms);
  }

  viewFrom(view: StandardView, whole: Subject): void {
    this.show({ subject: whole, direction: standardViews[view], distance: 1.25 }, 700);
  }

  zoomAll(whole: Subject): void {
    this.show({ subject: whole, direction: directionOf(this.getPose()), distance: 1.3 }, 600);
  }

  /** Flies to some things, but not so near that one loses sight of where in the whole it is. */
  flyTo(subject: Subject, whole: Box3, ms: number, direction: Point3 | undefined, distance: number): void {
    const from = lifted(direction ?? directionOf(this.getPose()));
    this.show({ subject, direction: from, distance, least: 0.22 * diagonalOf(whole) }, ms);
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
    if (this.slide) this.slideOn(now);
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

  /**
   * Makes the camera ready to draw the view, with nothing of `reach` too near or too far, or a picture of another shape.
   * In that the target is in the middle, and its narrower side takes in what the narrower side of the view does: what
   * fills the one fills the other.
   */
  prepare(reach: Box3, pictureAspect: number | null = null): PerspectiveCamera {
    const { camera, aspect, middle } = this;
    Object.assign(camera, depthRange(this.fitted, camera.position, this.controls.target, reach));
    if (pictureAspect === null) {
      camera.zoom = 1;
      camera.setViewOffset(aspect, 1, (0.5 - middle.x) * aspect, 0.5 - middle.y, aspect, 1);
    } else {
      camera.zoom = Math.min(pictureAspect, 1) / Math.min(aspect, 1);
      camera.setViewOffset(pictureAspect, 1, 0, 0, pictureAspect, 1);
    }
    camera.updateMatrixWorld();
    return camera;
  }

  /** An update without damping uses up all that the controls have left to do. */
  private finishGlide(): void {
    this.controls.enableDamping = false;
    this.controls.update();
    this.controls.enableDamping = true;
    this.gliding = false;
  }

  private show(framing: Framing, ms: number): void {
    const { subject, direction, distance, least = 0 } = framing;
    const boxes = subject();
    if (boxes[0].isEmpty()) return;
    const usual = distance * Math.max(diagonalOf(boxes[0]), least);
    const poseIn = (room: Room) => poseFacing(boxes, direction, usual, this.spreadOf(room));
    let best = { room: this.room, ...poseIn(this.room) };
    for (const room of this.rooms) {
      const other = { room, ...poseIn(room) };
      if (other.distance < worthwhileShare * best.distance) best = other;
    }
    if (best.room !== this.room) this.moveInto(best.room, ms);
    this.setPose({ pos: best.pos, target: best.target, fov: this.camera.fov }, ms);
    this.framed = framing;
  }

  private spreadOf({ width, height }: Room): Spread {
    const upwards = fullShare * Math.tan(MathUtils.degToRad(this.camera.fov / 2));
    return { sideways: upwards * this.aspect * width, upwards: upwards * height };
  }

  private moveInto(room: Room, ms: number): void {
    this.room = room;
    this.slide = { from: this.middle.clone(), t0: performance.now(), ms };
    if (ms === 0) this.slideOn(this.slide.t0);
    this.onMove();
  }

  private slideOn(now: number): void {
    const { from, t0, ms } = this.slide!;
    const share = ms > 0 ? (now - t0) / ms : 1;
    this.middle.lerpVectors(from, middleOf(this.room), easedShare(share));
    if (share >= 1) this.slide = null;
    this.onMove();
  }

  private place({ pos, target, fov }: CameraPose): void {
    this.camera.position.set(...pos);
    this.controls.target.set(...target);
    this.camera.lookAt(this.controls.target);
    this.camera.fov = fov;
    this.camera.updateProjectionMatrix();
  }
}

function middleOf({ left, top, width, height }: Room): Vector2 {
  return new Vector2(left + width / 2, top + height / 2);
}
