import { clamp } from '../../basics/numbers';
import type { Time } from '../../basics/time';
import type {
  Animation,
  AnimationFrame,
  CameraKey,
  CameraPose,
  DateKey,
  Key,
  Point3,
  ViewKey,
  ViewSettings,
} from './records';

/** Keys closer than this do not stand beside each other. */
export const keyTolerance = 1 / 50;

/** A press this close to a key means the key, as a share of the animation's length. */
const pressTolerance = 0.012;

/** How long an animation can be, in seconds. */
export const [leastSeconds, mostSeconds] = [2, 600];

export function sortKeys<K extends Key>(keys: readonly K[]): K[] {
  return [...keys].sort((a, b) => a.t - b.t);
}

function lerp(a: number, b: number, u: number): number {
  return a + (b - a) * u;
}

function lerp3(a: Point3, b: Point3, u: number): Point3 {
  return [lerp(a[0], b[0], u), lerp(a[1], b[1], u), lerp(a[2], b[2], u)];
}

/** A smooth curve that passes through p1 at u = 0 and through p2 at u = 1. */
function catmullRom3(p0: Point3, p1: Point3, p2: Point3, p3: Point3, u: number): Point3 {
  const along = (i: 0 | 1 | 2) =>
    0.5 *
    (2 * p1[i] +
      (p2[i] - p0[i]) * u +
      (2 * p0[i] - 5 * p1[i] + 4 * p2[i] - p3[i]) * u ** 2 +
      (3 * p1[i] - p0[i] - 3 * p2[i] + p3[i]) * u ** 3);
  return [along(0), along(1), along(2)];
}

/** The key that a time follows, and how far it is to the next; null without keys. */
function keySegmentAt(sorted: readonly Key[], t: number): { i: number; u: number } | null {
  if (sorted.length === 0) return null;
  const last = sorted.length - 1;
  if (t <= sorted[0].t) return { i: 0, u: 0 };
  if (t >= sorted[last].t) return { i: last, u: 0 };
  const i = sorted.findLastIndex((key) => key.t <= t);
  const length = sorted[i + 1].t - sorted[i].t;
  return { i, u: length > 0 ? (t - sorted[i].t) / length : 0 };
}

export function cameraAt(keys: readonly CameraKey[], t: number): CameraPose | null {
  const sorted = sortKeys(keys);
  const segment = keySegmentAt(sorted, t);
  if (!segment) return null;
  const { i, u } = segment;
  const { camera, interp } = sorted[i];
  const next = sorted[i + 1]?.camera;
  if (!next || u === 0 || interp === 'step') return structuredClone(camera);
  const fov = lerp(camera.fov, next.fov, u);
  if (interp === 'linear')
    return { pos: lerp3(camera.pos, next.pos, u), target: lerp3(camera.target, next.target, u), fov };
  const before = sorted[i - 1]?.camera ?? camera;
  const after = sorted[i + 2]?.camera ?? next;
  const curve = (part: 'pos' | 'target') => catmullRom3(before[part], camera[part], next[part], after[part], u);
  return { pos: curve('pos'), target: curve('target'), fov };
}

export function animationDateAt(keys: readonly DateKey[], t: number): Time | null {
  const sorted = sortKeys(keys);
  const segment = keySegmentAt(sorted, t);
  if (!segment) return null;
  const { date } = sorted[segment.i];
  return lerp(date, sorted[segment.i + 1]?.date ?? date, segment.u);
}

/** Views switch at their keys; before the first one, it shows already. */
export function animationViewAt(keys: readonly ViewKey[], t: number): ViewSettings | null {
  const sorted = sortKeys(keys);
  const key = sorted.findLast((candidate) => candidate.t <= t + 1e-9) ?? sorted[0];
  return key ? structuredClone(key.view) : null;
}

export function animationFrameAt(animation: Animation, t: number): AnimationFrame {
  return {
    camera: cameraAt(animation.camera, t),
    date: animationDateAt(animation.time, t),
    view: animationViewAt(animation.view, t),
  };
}

/** The keys with a new one, which takes the place of any at its time. */
export function putKey<K extends Key>(keys: readonly K[], key: K): K[] {
  return sortKeys([...removeKey(keys, key.t), key]);
}

export function removeKey<K extends Key>(keys: readonly K[], t: number): K[] {
  return keys.filter((key) => Math.abs(key.t - t) > keyTolerance);
}

/** Moves all keys at a time to another. */
function moveKey<K extends Key>(keys: readonly K[], from: number, to: number, duration: number): K[] {
  const t = clamp(to, 0, duration);
  return sortKeys(keys.map((key) => (isKeyAt(key, from) ? { ...key, t } : key)));
}

/** Moves one key alone, whichever others stand at its time. */
export function moveOnly<K extends Key>(
  keys: readonly K[],
  key: K,
  to: number,
  duration: number,
): { keys: K[]; moved: K } {
  const [moved] = moveKey([key], key.t, to, duration);
  return { keys: sortKeys(keys.map((other) => (other === key ? moved : other))), moved };
}

/** Whether a key stands at a time, but for what calculating has rounded. */
export function isKeyAt(key: Key, t: number): boolean {
  return Math.abs(key.t - t) <= 1e-6;
}

/** The first key that a press at a time can mean. */
export function keyPressedAt<K extends Key>(keys: readonly K[], t: number, duration: number): K | undefined {
  return keys.find((key) => Math.abs(key.t - t) <= pressTolerance * duration);
}

/** The same film, slower or faster. */
export function withDuration(animation: Animation, duration: number): Animation {
  return withKeysAt({ ...animation, duration }, (t) => (t * duration) / animation.duration);
}

/** The animation with each of its keys at another time, told from its own. */
export function withKeysAt(animation: Animation, newTime: (t: number) => number): Animation {
  const moved = <K extends Key>(keys: readonly K[]) => keys.map((key) => ({ ...key, t: newTime(key.t) }));
  const { camera, time, view } = animation;
  return { ...animation, camera: moved(camera), time: moved(time), view: moved(view) };
}

/** An animation of the whole schedule that holds its first and its last date for a moment. */
export function newAnimation(
  id: string,
  name: string,
  span: { start: Time; finish: Time },
  camera: CameraPose,
  view: ViewSettings,
  duration = 30,
): Animation {
  const hold = Math.min(2, duration / 10);
  return {
    id,
    name,
    duration,
    camera: [{ t: 0, camera: structuredClone(camera), interp: 'smooth' }],
    time: [
      { t: 0, date: span.start },
      { t: hold, date: span.start },
      { t: duration - hold, date: span.finish },
      { t: duration, date: span.finish },
    ],
    view: [{ t: 0, view: structuredClone(view) }],
  };
}

/** The time of every frame, both ends included. */
export function frameTimes(duration: number, framesPerSecond: number): number[] {
  const count = Math.max(1, Math.round(duration * framesPerSecond));
  return Array.from({ length: count + 1 }, (_, frame) => Math.min(duration, frame / framesPerSecond));
}
