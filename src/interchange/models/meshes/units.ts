import type { MeshModel } from '../mesh-model';

/** By their length in metres. */
const unitNames = new Map([
  [0.001, 'millimetres'],
  [0.01, 'centimetres'],
  [0.0254, 'inches'],
  [0.1, 'decimetres'],
  [0.3048, 'feet'],
  [0.304801, 'US survey feet'],
  [0.9144, 'yards'],
  [1000, 'kilometres'],
]);

/**
 * What brings a file's coordinates to metres: the length of the unit that it states, or else a guess from its largest
 * extent, since buildings are not kilometres across.
 */
export function scaleOf(extent: number, statedUnit?: number): Pick<MeshModel, 'scaleNote'> & { scaled: number } {
  const scaled = statedUnit ?? (extent > 20_000 ? 0.001 : extent > 3000 ? 0.01 : 1);
  const shown = Number(scaled.toPrecision(6));
  if (shown === 1) return { scaled };
  const unit = unitNames.get(shown) ?? `units of ${shown} m`;
  return { scaled, scaleNote: `Scaled by ${shown} (the file ${statedUnit ? 'is in' : 'looks like'} ${unit}).` };
}
