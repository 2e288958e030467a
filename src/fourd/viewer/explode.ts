import type { Box3 } from 'three';
import type { Point3 } from '../../core/model/records';
import { noOffset } from './paint';

export type ExplodeMode = 'storeys' | 'radial';

/** How the model is pulled apart. */
interface Explode {
  /** 0 to 1. */
  amount: number;
  mode: ExplodeMode;
  /** The storey of each element, counted from 0. */
  groups: ReadonlyMap<string, number>;
}

export const noExplode: Explode = { amount: 0, mode: 'storeys', groups: new Map() };

/** How far the explode moves an element: up with its storey, or away from the middle of the model. */
export function explodeOffset(id: string, box: Box3, { amount, mode, groups }: Explode, modelBox: Box3): Point3 {
  if (amount === 0 || modelBox.isEmpty() || box.isEmpty()) return noOffset;
  const { min, max } = modelBox;
  const height = max.y - min.y;
  const largest = Math.max(max.x - min.x, height, max.z - min.z);
  if (mode === 'storeys') {
    const storey = groups.get(id) ?? groups.get(id.split('#', 1)[0]) ?? 0;
    return [0, storey * amount * Math.max(0.9 * height, 0.18 * largest), 0];
  }
  const x = (box.min.x + box.max.x - min.x - max.x) / 2;
  const z = (box.min.z + box.max.z - min.z - max.z) / 2;
  if (Math.sqrt(x * x + z * z) < 0.000001) return [0, amount * largest * 0.25, 0];
  return [x * 0.9 * amount, amount * ((box.min.y + box.max.y) / 2 - min.y) * 0.6, z * 0.9 * amount];
}
