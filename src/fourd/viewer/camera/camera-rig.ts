import { type Box3, MathUtils, PerspectiveCamera, type Ray, Vector3 } from 'three';
import { OrbitControls } from 'three/examples/jsm/controls/OrbitControls.js';
import { clamp } from '../../../basics/numbers';
import { sameJson } from '../../../basics/unchanged';
import type { CameraPose, Point3 } from '../../../core/model/records';
import { type DepthRange, depthRange, fittedRange } from './depth-range';
import { type Outline, outlineInTurn, outlineOf } from './outline';
import {
  type CameraFlight,
  diagonalOf,
  directionOf,
  distanceToSee,
  easedShare,
  lifted,
  orbited,
  poseFacing,
  poseInFlight,
  type Spread,
  type StandardView,
  silhouetteOf,
  spreadToSee,
  standardViews,
} from './poses';
import { type FreePart, type Room, roomIn, type Size, wholeView } from './rooms';

/** The camera glides on for about so long after the hand has stopped, however many frames that is. */
const glideMs = 70;
/** A glide ends when a frame moves the camera by less than this share of its distance. */
const restingShare = 0.0002;

/** How much of its room in the view a model may fill. */
const fullShare = 0.92;
/** It moves into another part only if the one that it is in shows it smaller by this. */
const worthwhileShare = 0.8;

/** A camera is close when it is nearer than this share of the distance from which it would see the whole model. */
const closeShare = 0.5;

/** What is to be framed. It is asked for anew whenever that has to be framed again. */
export type Subject = () => Outline;

/** What the camera shows, and from where. */
interface Framing {
  subject: Subject;
  direction: Point3;
  /** In diagonals of its box. */
  distance: number;
  /** The diagonal that a smaller box is taken to have. */
  least?: number;
  /** By which angle the camera will turn around it. */
  turn?: number;
}

/** The camera with all that moves it: the planner's hand, flights, and jumps to a pose. */
export class CameraRig {
  readonly camera = new PerspectiveCamera(45, 1, 0.1, 5000);
  readonly controls: OrbitControls;
  /** The whole model. */
  whole: Subject = () => outlineOf([]);

  private readonly onMove: () => void;
  /** The width of the view for a height of 1. */
  private aspect = 1;
  private fitted: DepthRange = { near: this.camera.near, far: this.camera.far };
  /** What was framed last, until the camera is moved otherwise. */
  private framed: Framing | null = null;
  /** What panels leave free of the view, and in which of these parts the model is. */
  private parts: readonly FreePart[] | null = null;
  private part = 0;
  private room = wholeView;
  /** The part of the view that has the target in its middle, on its way to that room. */
  private place: Room = wholeView;
  private slide: { from: Room; t0: number; ms: number } | null = null;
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

  /** From where the whole view would show what its free room shows. */
  getPose(): CameraPose {
    return this.inRoom(this.pose, this.sizeOf(this.place), this.sizeOf(wholeView));
  }

  /** Flies from wherever the camera is to a pose for the whole view; without a duration it is there at once. */
  setPose(to: CameraPose, ms = 0): void {
    if (ms === 0 && this.slide) this.slideOn(Number.POSITIVE_INFINITY);
    this.goTo(this.inRoom(to, this.sizeOf(wholeView), this.sizeOf(this.room)), ms);
  }

  /** Ends a flight or a glide where it is. */
  stop(): void {
    if (this.gliding) {
      const { pose } = this;
      this.finishGlide();
      this.put(pose);
    }
    if (this.flight) this.framed = null;
    this.flight = null;
  }

  fit(subject: Subject): void {
    const { box } = subject();
    if (box.isEmpty()) return;
    this.fitted = fittedRange(box);
    Object.assign(this.camera, this.fitted);
    this.show({ subject, direction: standardViews.iso, distance: 1.45 }, 0);
  }

  /**
   * Frames anew what the camera has not been moved away from, for a view of another width for a height of 1: it often gets
   * its room only after it has got its model. After a move by hand, the model goes on filling as much of the view as it did.
   */
  setAspect(aspect: number): void {
    if (aspect === this.aspect) return;
    const before = this.sizeOf(this.room);
    this.aspect = aspect;
    this.refit(before, 0);
  }

  /**
   * Keeps what is framed where some parts of the view have most room for it, or with null in all of it. The middle of that
   * room is the middle of all that the camera does.
   */
  setFreeParts(parts: readonly FreePart[] | null, ms: number): void {
    const before = this.sizeOf(this.room);
    this.parts = parts;
    this.refit(before, ms);
  }

  viewFrom(view: StandardView): void {
    this.show({ subject: this.whole, direction: standardViews[view], distance: 1.25 }, 700);
  }

  zoomAll(): void {
    this.show({ subject: this.whole, direction: directionOf(this.pose), distance: 1.3 }, 600);
  }

  /**
   * Flies to some things, but not so near that one loses sight of where in the whole it is. They stay in view while the camera
   * then turns around them by an angle.
   */
  flyTo(subject: Subject, ms: number, direction: Point3 | undefined, distance: number, turn = 0): void {
    const from = lifted(direction ?? directionOf(this.pose));
    this.show({ subject, direction: from, distance, least: 0.22 * diagonalOf(this.whole().box), turn }, ms);
  }

  orbit(angle: number): void {
    if (this.flight) return;
    this.framed = null;
    this.put(orbited(this.pose, angle));
    this.onMove();
  }

  /** Moves a flight or a glide on to a moment of the display's clock. */
  step(now: number): void {
    const elapsed = Math.min(now - this.steppedAt, 4 * glideMs);
    this.steppedAt = now;
    if (this.slide) this.slideOn(now);
    if (this.flight) {
      this.put(poseInFlight(this.flight, now));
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

  /** The camera that draws the view, with nothing of `reach` too near or too far. */
  prepare(reach: Box3): PerspectiveCamera {
    const { camera, aspect, place } = this;
    const [x, y] = [place.left + place.width / 2, place.top + place.height / 2];
    Object.assign(camera, depthRange(this.fitted, camera.position, this.controls.target, reach));
    camera.setViewOffset(aspect, 1, (0.5 - x) * aspect, 0.5 - y, aspect, 1);
    camera.updateMatrixWorld();
    return camera;
  }

  /** One that draws a picture of some shape, whatever covers the view. */
  pictureCamera(reach: Box3, aspect: number, isOnTheMove = false): PerspectiveCamera {
    const pose = this.getPose();
    const camera = new PerspectiveCamera(pose.fov, aspect);
    camera.position.set(...pose.pos);
    const target = new Vector3(...pose.target);
    camera.lookAt(target);
    camera.zoom = 1 / this.pictureHeight(pose, aspect, isOnTheMove);
    Object.assign(camera, depthRange(this.fitted, camera.position, target, reach));
    camera.updateProjectionMatrix();
    camera.updateMatrixWorld();
    return camera;
  }

  private get pose(): CameraPose {
    return { pos: this.camera.position.toArray(), target: this.controls.target.toArray(), fov: this.camera.fov };
  }

  private goTo(to: CameraPose, ms: number): void {
    this.stop();
    this.framed = null;
    if (ms > 0) this.flight = { from: this.pose, to, t0: performance.now(), ms };
    else this.put(to);
    this.onMove();
  }

  /** An update without damping uses up all that the controls have left to do. */
  private finishGlide(): void {
    this.controls.enableDamping = false;
    this.controls.update();
    this.controls.enableDamping = true;
    this.gliding = false;
  }

  /** Finds the camera its place for a room that had another size. A flight goes on and lands there. */
  private refit(before: Size, ms: number): void {
    const time = Math.max(ms, this.flight ? this.flight.t0 + this.flight.ms - performance.now() : 0);
    if (this.framed) {
      this.show(this.framed, time);
      return;
    }
    const pose = this.flight?.to ?? this.pose;
    this.moveInto(this.roomFacing(directionOf(pose)), ms);
    const fitted = this.inRoom(pose, before, this.sizeOf(this.room));
    if (fitted !== pose) this.goTo(fitted, time);
  }

  private show(framing: Framing, ms: number): void {
    const { subject, direction, distance, least = 0, turn = 0 } = framing;
    const outline = outlineInTurn(subject(), turn);
    if (outline.box.isEmpty()) return;
    this.moveInto(this.roomFacing(direction, turn), ms);
    const usual = distance * Math.max(diagonalOf(outline.box), least);
    const pose = poseFacing(outline, direction, usual, this.spreadOf(this.sizeOf(this.room)));
    this.goTo({ ...pose, fov: this.camera.fov }, ms);
    this.framed = framing;
  }

  /** Where the view has most room for the whole model, seen from a direction and then in turn. */
  private roomFacing(direction: Point3, turn = 0): Room {
    const outline = outlineInTurn(this.whole(), turn);
    if (!this.parts || outline.box.isEmpty()) return wholeView;
    const whole = poseFacing(outline, direction, diagonalOf(outline.box), this.spreadOf(this.sizeOf(wholeView)));
    const silhouette = silhouetteOf(outline, direction, whole);
    const found = this.parts.map((part) => roomIn(part, silhouette, this.aspect));
    if (this.part >= found.length) this.part = 0;
    for (const [part, { scale }] of found.entries()) {
      if (worthwhileShare * scale > found[this.part].scale) this.part = part;
    }
    return found[this.part].room;
  }

  /**
   * The pose from which the model fills a room as it fills another one from the given pose. One among or close to the
   * elements stays where it is: backwards, there may be a wall.
   */
  private inRoom(pose: CameraPose, from: Size, to: Size): CameraPose {
    const [sideways, upwards] = [from.width / to.width, from.height / to.height];
    const whole = this.whole();
    if (whole.box.isEmpty() || (sideways === 1 && upwards === 1) || this.isClose(pose, from)) return pose;
    const [before, after] = [from, to].map((room) => distanceToSee(whole, pose, this.spreadOf(room, pose.fov)));
    const away = new Vector3(...directionOf(pose));
    away.multiplyScalar(clamp(after / before, Math.min(sideways, upwards), Math.max(sideways, upwards)));
    return { ...pose, pos: away.add(new Vector3(...pose.target)).toArray() };
  }

  /** Whether a camera is among the elements, or so close that it shows only some of them. */
  private isClose(pose: CameraPose, room: Size): boolean {
    return (
      new Vector3(...directionOf(pose)).length() <
      closeShare * distanceToSee(this.whole(), pose, this.spreadOf(room, pose.fov))
    );
  }

  /**
   * The height of a picture, in heights of the view. The model fills as much of the one as of the other. Where that would have
   * the lens zoom while the camera moves, and from close by, the narrower side of the picture takes in what that of the
   * view does, or more where that would cut the model off.
   */
  private pictureHeight(pose: CameraPose, pictureAspect: number, isOnTheMove: boolean): number {
    const { aspect } = this;
    const whole = this.whole();
    const usual = Math.min(aspect, 1) / Math.min(pictureAspect, 1);
    if (whole.box.isEmpty()) return usual;
    const { sideways, upwards } = spreadToSee(whole, pose);
    const filledAlike = Math.max(sideways / pictureAspect, upwards) / Math.max(sideways / aspect, upwards);
    const isSteady = !isOnTheMove && !this.isClose(pose, this.sizeOf(wholeView));
    return isSteady ? filledAlike : Math.max(usual, filledAlike);
  }

  private sizeOf({ width, height }: Room): Size {
    return { width: this.aspect * width, height };
  }

  private spreadOf({ width, height }: Size, fov = this.camera.fov): Spread {
    const spread = fullShare * Math.tan(MathUtils.degToRad(fov / 2));
    return { sideways: spread * width, upwards: spread * height };
  }

  private moveInto(room: Room, ms: number): void {
    if (sameJson(room, this.room)) return;
    this.room = room;
    this.slide = { from: this.place, t0: performance.now(), ms };
    if (ms === 0) this.slideOn(this.slide.t0);
    this.onMove();
  }

  private slideOn(now: number): void {
    const { from, t0, ms } = this.slide!;
    const share = ms > 0 ? (now - t0) / ms : 1;
    this.place = share >= 1 ? this.room : between(from, this.room, easedShare(share));
    if (share >= 1) this.slide = null;
    this.onMove();
  }

  private put({ pos, target, fov }: CameraPose): void {
    this.camera.position.set(...pos);
    this.controls.target.set(...target);
    this.camera.lookAt(this.controls.target);
    this.camera.fov = fov;
    this.camera.updateProjectionMatrix();
  }
}

function between(from: Room, to: Room, share: number): Room {
  const at = (side: keyof Room) => MathUtils.lerp(from[side], to[side], share);
  return { left: at('left'), top: at('top'), width: at('width'), height: at('height') };
}
