import type { ClipBox, ElementMotion, ElementState, Point3 } from '../../core/model/records';
import { applyGrowthClip, clipBoxKey, isClipEmpty } from '../../core/model/segments';
import type { Look } from './look';

const selectedColor = '#ff7a00';
const focusColor = '#e10600';
const focusGhostColor = '#9aa5b1';
const focusGhostTransparency = 0.84;

export const noOffset: Point3 = [0, 0, 0];
export const plainLook: Look = { visible: true, color: null, opacity: 1, clip: null, offset: noOffset, yaw: 0 };

/** The elements that are singled out, and whether they take the colour of the focus. */
export interface Focus {
  ids: ReadonlySet<string>;
  recolor: boolean;
}

/** All that bears on the look of one element. */
export interface Paint {
  state: ElementState;
  selected: boolean;
  /** What there is of it: of a part its slice, of either as much as has grown. A selected one is fully grown. */
  clip: ClipBox | null;
  motion: ElementMotion | undefined;
  explode: Point3;
}

/** The state of an element as a focus shows it. */
export function focusedState(state: ElementState, id: string, focus: Focus | null): ElementState {
  if (!focus) return state;
  if (focus.ids.has(id)) return focus.recolor ? { ...state, color: focusColor, transparency: 0 } : state;
  return { ...state, color: focusGhostColor, transparency: Math.max(state.transparency, focusGhostTransparency) };
}

/** What is left of an element, or of its part, by how far it has grown. */
export function clipOf(segment: ClipBox | null, state: ElementState): ClipBox | null {
  return applyGrowthClip(segment, state.clip) ?? null;
}

/** A text that stays the same while the look changes too little to be seen. */
export function paintKey({ state, selected, clip, motion, explode }: Paint): string {
  const appearance = `${state.visible ? 1 : 0}|${state.color ?? ''}|${thousandths(state.transparency)}`;
  const moved = motion ? `${pointKey(motion.offset)},${thousandths(motion.yaw)}` : '';
  const exploded = isZero(explode) ? '' : pointKey(explode);
  return `${appearance}|${selected ? 1 : 0}|${clipBoxKey(clip)}|${moved}|${exploded}`;
}

/** A selected element is shown whole and solid, whatever its state. */
export function lookOf({ state, selected, clip, motion, explode }: Paint): Look {
  const offset = motion ? (motion.offset.map((value, axis) => value + explode[axis]) as Point3) : explode;
  const yaw = motion?.yaw ?? 0;
  if (selected) return { visible: true, color: selectedColor, opacity: 1, clip, offset, yaw };
  const visible = state.visible && !isClipEmpty(clip);
  return { visible, color: state.color, opacity: 1 - state.transparency, clip, offset, yaw };
}

/** Whether a look leaves its element where the model has it. */
export function isAtRest(look: Look): boolean {
  return look.yaw === 0 && isZero(look.offset);
}

function isZero(point: Point3): boolean {
  return point[0] === 0 && point[1] === 0 && point[2] === 0;
}

function pointKey(point: Point3): string {
  return `${thousandths(point[0])},${thousandths(point[1])},${thousandths(point[2])}`;
}

/** Whole numbers are written out several times quicker than decimals. */
function thousandths(value: number): number {
  return Math.round(value * 1000);
}
