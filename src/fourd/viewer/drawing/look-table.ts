import { Box3, Color, DataTexture, FloatType, RGBAFormat, Vector3 } from 'three';
import { entryOf } from '../../../basics/grouping';
import { axes } from '../../../core/model/segments';
import type { Look } from '../look';

const slotsPerRow = 256;
const texelsPerSlot = 5;

/** The places of a slot's numbers. An element at rest and uncut is drawn from the first four alone. */
const at = { color: 0, opacity: 1, posed: 2, girth: 3, offset: 4, yaw: 7, centre: 8, block: 11, low: 12, high: 16 };

/** Beyond every model. */
const far = 1e9;

/** How a shader reads the table. */
export const lookTableShader = /* glsl */ `
  uniform highp sampler2D looks;
  vec4 texelOf(int slot, int part) {
    return texelFetch(looks, ivec2((slot & ${slotsPerRow - 1}) * ${texelsPerSlot} + part, slot >> ${Math.log2(slotsPerRow)}), 0);
  }
  #define PAINT 0  // colour (below 0: its own), opacity, whether the rest is needed, girth
  #define MOTION 1 // offset, yaw
  #define CENTRE 2 // centre, whether it is a block
  #define LOW 3    // the corners of what is drawn
  #define HIGH 4
`;

/** An element as the table needs it. */
export interface Seat {
  /** Counted from the origin of its batch. */
  box: Box3;
  /** It fills its box, so it is cut by moving its corners, which leaves it closed and with edges. */
  isBlock: boolean;
}

/** The looks of some elements, in a texture from which their vertices read them. */
export class LookTable {
  readonly texture: DataTexture;
  private readonly values: Float32Array;

  constructor(slots: number) {
    const [width, height] = [Math.min(slots, slotsPerRow) * texelsPerSlot, Math.ceil(slots / slotsPerRow)];
    this.values = new Float32Array(width * height * 4);
    this.texture = new DataTexture(this.values, width, height, RGBAFormat, FloatType);
  }

  write(slot: number, look: Look, { box, isBlock }: Seat): void {
    const { values } = this;
    const start = slot * texelsPerSlot * 4;
    const isPosed = look.clip !== null || isMoved(look);
    const { x, y, z } = box.getSize(vector);
    values[start + at.color] = look.color === null ? -1 : hexOf(look.color);
    values[start + at.opacity] = look.visible ? look.opacity : 0;
    values[start + at.posed] = Number(isPosed);
    values[start + at.girth] = x + y + z - Math.max(x, y, z) - Math.min(x, y, z);
    this.texture.needsUpdate = true;
    if (!isPosed) return;
    values.set(look.offset, start + at.offset);
    values[start + at.yaw] = look.yaw;
    box.getCenter(vector).toArray(values, start + at.centre);
    values[start + at.block] = Number(isBlock);
    axes.forEach((axis, index) => {
      const [from, to] = look.clip?.[axis] ?? [0, 1];
      const extent = box.max[axis] - box.min[axis];
      // A cut in the very plane of an outer face would make that face flicker.
      values[start + at.low + index] = from > 0 ? box.min[axis] + from * extent : -far;
      values[start + at.high + index] = to < 1 ? box.min[axis] + to * extent : far;
    });
  }
}

export function isMoved({ offset, yaw }: Look): boolean {
  return yaw !== 0 || offset[0] !== 0 || offset[1] !== 0 || offset[2] !== 0;
}

/** A box that holds an element where its look puts it. The next call writes over it. */
export function movedBox(box: Box3, { offset, yaw }: Look): Box3 {
  moved.copy(box).translate(vector.fromArray(offset));
  if (yaw === 0) return moved;
  const { x, z } = box.getSize(vector);
  const across = Math.hypot(x, z);
  return moved.expandByVector(vector.set((across - x) / 2, 0, (across - z) / 2));
}

const vector = new Vector3();
const moved = new Box3();
const hexes = new Map<string, number>();

function hexOf(color: string): number {
  return entryOf(hexes, color, () => new Color(color).getHex());
}
