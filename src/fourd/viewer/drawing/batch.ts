import {
  Box3,
  BufferAttribute,
  type BufferGeometry,
  Group,
  InstancedBufferGeometry,
  LineSegments,
  Mesh,
  type Object3D,
  type ShaderMaterial,
  Sphere,
  Vector3,
} from 'three';
import { groupedBy } from '../../../basics/grouping';
import type { Steps } from '../../../basics/steps';
import type { Look } from '../look';
import { isMoved, LookTable, movedBox, type Seat } from './look-table';
import type { Materials } from './materials';
import { type Indices, type Merged, merge, type NumberedPiece, type Run } from './merge';
import { castingLayer, type Pass, passBit, passes, passesOf } from './passes';
import { mapOf, type Piece } from './pieces';
import { examine, type Shape } from './shapes';

/** An object, with the places of the elements that show it: one, or one for each part of a split. */
export interface Member {
  object: Object3D;
  box: Box3;
  places: number[];
  pieces: Piece[];
}

/** What a picture depends on beside the looks. */
export interface View {
  eye: Vector3;
  /** Planes cut through the whole model. */
  isSectioned: boolean;
}

/** Merges objects that are split into equally many parts. Each part is an instance, so a split adds no geometry. */
export function* buildBatch(members: readonly Member[], withEdges: boolean): Steps<Batch> {
  const origin = members[0].box.getCenter(new Vector3());
  const toOrigin = origin.clone().negate();
  const copies = members[0].places.length;
  const shapes = new Map<BufferGeometry, Shape>();
  const numbered: NumberedPiece[] = [];
  const seats: Seat[] = [];
  for (const { pieces, box } of members) {
    for (const { geometry, matrix, material } of pieces) {
      const shape = shapes.get(geometry) ?? (yield* examine(geometry, withEdges));
      shapes.set(geometry, shape);
      numbered.push({ geometry, matrix, material, shape, slot: seats.length * copies });
    }
    seats.push({ box: box.clone().translate(toOrigin), isBlock: pieces.length === 1 && fills(numbered.at(-1)!, box) });
    if (seats.length % 100 === 0) yield seats.length / members.length;
  }
  const layers: Merged[] = [];
  for (const pieces of groupedBy(numbered, mapOf).values()) layers.push(yield* merge(pieces, origin));
  return new Batch(members, seats, layers, origin);
}

/** Some thousand elements that are drawn together. A change of look writes a few numbers and moves no vertex. */
export class Batch {
  readonly group = new Group();
  readonly objects: readonly Object3D[];
  /** How many elements show each object. They have slots in a row. */
  readonly copies: number;
  /** Holds all that is drawn, where it stands now. */
  readonly reach = new Box3();
  private readonly seats: readonly Seat[];
  private readonly looks: (Look | undefined)[];
  private readonly table: LookTable;
  private readonly layers: readonly Layer[];
  private readonly rest = new Box3();
  private readonly sphere = new Sphere();
  private isChanged = true;
  private readonly lastView: View = { eye: new Vector3(), isSectioned: false };

  constructor(members: readonly Member[], seats: readonly Seat[], layers: readonly Merged[], origin: Vector3) {
    this.objects = members.map(({ object }) => object);
    this.copies = members[0].places.length;
    this.seats = seats;
    this.looks = new Array(seats.length * this.copies);
    this.table = new LookTable(this.looks.length);
    this.layers = layers.map((merged) => ({ ...merged, sweeps: {}, bits: new Uint8Array(merged.runs.length) }));
    this.group.position.copy(origin);
    for (const { box } of seats) this.rest.union(box);
  }

  setLook(slot: number, look: Look): void {
    this.looks[slot] = look;
    this.table.write(slot, look, this.seatOf(slot));
    this.isChanged = true;
  }

  /** Hands each pass the triangles that it has to draw. */
  prepare(view: View, materials: Materials): void {
    const isChanged = this.isChanged || view.isSectioned !== this.lastView.isSectioned;
    if (!isChanged && view.eye.equals(this.lastView.eye)) return;
    this.isChanged = false;
    this.lastView.isSectioned = view.isSectioned;
    this.lastView.eye.copy(view.eye);
    if (isChanged) this.measureReach();
    for (const layer of this.layers) {
      const { changed, cut } = isChanged ? this.sortIntoPasses(layer) : { changed: 0, cut: null };
      for (const pass of passes) {
        if (changed & passBit[pass] || (pass === 'veiled' && layer.sweeps.veiled?.visible)) this.fill(layer, pass);
        const sweep = layer.sweeps[pass];
        if (sweep && cut !== null) sweep.material = materials.of(pass, (cut & passBit[pass]) > 0, layer.map !== null);
      }
    }
  }

  dispose(): void {
    this.group.removeFromParent();
    this.table.texture.dispose();
    for (const { sweeps, map } of this.layers) {
      for (const sweep of Object.values(sweeps)) sweep.geometry.dispose();
      // This frees only the graphics card's copy, which is made again if another batch still shows the picture.
      map?.dispose();
    }
  }

  private seatOf(slot: number): Seat {
    return this.seats[Math.floor(slot / this.copies)];
  }

  private measureReach(): void {
    const { reach, looks } = this;
    reach.copy(this.rest);
    for (let slot = 0; slot < looks.length; slot++) {
      const look = looks[slot];
      if (look?.visible && isMoved(look)) reach.union(movedBox(this.seatOf(slot).box, look));
    }
    reach.getBoundingSphere(this.sphere);
    reach.translate(this.group.position);
  }

  /** Tells, as bits, which passes have gained or lost something, and which have something to cut away. */
  private sortIntoPasses({ runs, bits }: Layer): { changed: number; cut: number } {
    let changed = 0;
    let cut = 0;
    runs.forEach((run, index) => {
      let now = 0;
      for (let slot = run.slot; slot < run.slot + this.copies; slot++) {
        const look = this.looks[slot];
        if (!look?.visible) continue;
        const isCut = look.clip !== null && !this.seatOf(slot).isBlock;
        const opacity = look.color === null ? look.opacity * run.opacity : look.opacity;
        const taking = passesOf(opacity, run.closed && (isCut || this.lastView.isSectioned));
        now |= taking;
        if (isCut) cut |= taking;
      }
      changed |= now ^ bits[index];
      bits[index] = now;
    });
    return { changed, cut };
  }

  private fill(layer: Layer, pass: Pass): void {
    const list = pass === 'edges' ? 'edges' : 'faces';
    if (layer[list].length === 0) return;
    const runs = layer.runs.filter((_, index) => layer.bits[index] & passBit[pass]);
    layer.sweeps[pass] ??= this.newSweep(layer, pass, layer[list]);
    const sweep = layer.sweeps[pass];
    const index = sweep.geometry.index!;
    let length = 0;
    for (const run of pass === 'veiled' ? this.farthestFirst(runs) : runs) {
      const [from, to] = run[list];
      for (let at = from; at < to; at++) index.array[length++] = layer[list][at];
    }
    index.clearUpdateRanges();
    index.addUpdateRange(0, length);
    index.needsUpdate = true;
    sweep.geometry.setDrawRange(0, length);
    sweep.visible = length > 0;
  }

  /** By their nearest points, so that a scaffold comes after the wall that it surrounds and lets it show through. */
  private farthestFirst(runs: readonly Run[]): Run[] {
    const eye = this.lastView.eye.clone().sub(this.group.position);
    const distanceOf = ({ slot }: Run) => {
      const [{ box }, look] = [this.seatOf(slot), this.looks[slot]];
      return (look ? movedBox(box, look) : box).distanceToPoint(eye);
    };
    return runs
      .map((run) => ({ run, distance: distanceOf(run) }))
      .sort((a, b) => b.distance - a.distance)
      .map(({ run }) => run);
  }

  private newSweep({ attributes, map }: Layer, pass: Pass, all: Indices): Sweep {
    const geometry = new InstancedBufferGeometry().setIndex(new BufferAttribute(all.slice(), 1));
    geometry.attributes = attributes;
    geometry.instanceCount = this.copies;
    geometry.boundingSphere = this.sphere;
    const sweep = pass === 'edges' ? new LineSegments(geometry) : new Mesh(geometry);
    sweep.renderOrder = passes.indexOf(pass) - passes.length;
    if (pass === 'solid' || pass === 'veiled') sweep.layers.enable(castingLayer);
    sweep.onBeforeRender = (_renderer, _scene, _camera, _geometry, material) => {
      const shared = material as ShaderMaterial;
      shared.uniforms.looks.value = this.table.texture;
      shared.uniforms.map.value = map;
      shared.uniformsNeedUpdate = true;
    };
    this.group.add(sweep);
    return sweep;
  }
}

type Sweep = Mesh | LineSegments;

interface Layer extends Merged {
  /** Made when a pass first has something to draw. */
  sweeps: Partial<Record<Pass, Sweep>>;
  /** The passes of each run. */
  bits: Uint8Array;
}

function fills({ shape, matrix, geometry, material }: NumberedPiece, { min, max }: Box3): boolean {
  // Pictures and blends of colour would be squeezed with the corners.
  if (!shape.closed || material.map || geometry.hasAttribute('color')) return false;
  return Math.abs(shape.volume * matrix.determinant()) > 0.9999 * (max.x - min.x) * (max.y - min.y) * (max.z - min.z);
}
