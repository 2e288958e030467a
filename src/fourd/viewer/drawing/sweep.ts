import {
  BufferAttribute,
  InstancedBufferGeometry,
  LineSegments,
  Mesh,
  type ShaderMaterial,
  type Sphere,
  type Texture,
} from 'three';
import type { Merged, Run } from './merge';
import { castingLayer, type Pass, passes } from './passes';

/** What a pass draws of a merged geometry. It shares the vertices with the other passes and lists its own triangles. */
export type Sweep = Mesh | LineSegments;

/** What all sweeps of a batch have in common. */
interface SweepSetting {
  looks: Texture;
  /** How many elements show each object. They have slots in a row. */
  copies: number;
  bounds: Sphere;
}

/** A sweep that is yet to be filled and given its material. */
export function newSweep(merged: Merged, pass: Pass, { looks, copies, bounds }: SweepSetting): Sweep {
  const geometry = new InstancedBufferGeometry().setIndex(new BufferAttribute(merged[pass.draws].slice(), 1));
  geometry.attributes = merged.attributes;
  geometry.instanceCount = copies;
  geometry.boundingSphere = bounds;
  const sweep = pass.draws === 'edges' ? new LineSegments(geometry) : new Mesh(geometry);
  sweep.renderOrder = passes.indexOf(pass) - passes.length;
  if (pass.isSunlit) sweep.layers.enable(castingLayer);
  sweep.onBeforeRender = (_renderer, _scene, _camera, _geometry, material) => {
    const shared = material as ShaderMaterial;
    shared.uniforms.looks.value = looks;
    shared.uniforms.map.value = merged.map;
    shared.uniformsNeedUpdate = true;
  };
  return sweep;
}

/** Has a sweep draw just these runs, in this order. Without any it is skipped. */
export function fillSweep(sweep: Sweep, merged: Merged, { draws }: Pass, runs: readonly Run[]): void {
  const index = sweep.geometry.index!;
  const [source, target] = [merged[draws], index.array];
  let length = 0;
  for (const run of runs) {
    const [from, to] = run[draws];
    for (let at = from; at < to; at++) target[length++] = source[at];
  }
  index.clearUpdateRanges();
  index.addUpdateRange(0, length);
  index.needsUpdate = true;
  sweep.geometry.setDrawRange(0, length);
  sweep.visible = length > 0;
}
