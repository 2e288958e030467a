import { Box3, type BufferGeometry, Group, type Object3D, Sphere, Vector3 } from 'three';
import { entryOf, groupedBy } from '../../../basics/grouping';
import { sum } from '../../../basics/numbers';
import type { Steps } from '../../../basics/steps';
import type { Look } from '../look';
import { isMoved, LookTable, movedBox, type Seat } from './look-table';
import type { Materials } from './materials';
import { type Merged, merge, type NumberedPiece, type Run } from './merge';
import { type Pass, passes, passesOf } from './passes';
import { mapOf, type Piece } from './pieces';
import { cornerCount, examine, type Shape } from './shapes';
import { fillSweep, newSweep, type Sweep } from './sweep';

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
  /** Edges and shadows are drawn. */
  hasFinish: boolean;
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

export function trianglesOf({ pieces }: Member): number {
  return sum(pieces.map(({ geometry }) => cornerCount(geometry) / 3));
}

/** Some thousand elements that are drawn together. A change of look writes a few numbers and moves no vertex. */
export class Batch {
  readonly group = new Group();
  readonly objects: readonly Object3D[];
  /** How many elements show each object. They have slots in a row. */
  readonly copies: number;
  /** Of each object once. */
  readonly triangles: number;
  /** Holds all that is drawn, where it stands now. */
  readonly reach = new Box3();
  private readonly seats: readonly Seat[];
  private readonly looks: (Look | undefined)[];
  private readonly table: LookTable;
  private readonly layers: readonly Layer[];
  private readonly rest = new Box3();
  private readonly sphere = new Sphere();
  private isChanged = true;
  private lastView: View = { eye: new Vector3(), isSectioned: false, hasFinish: false };

  constructor(members: readonly Member[], seats: readonly Seat[], layers: readonly Merged[], origin: Vector3) {
    this.triangles = sum(members.map(trianglesOf));
    this.objects = members.map(({ object }) => object);
    this.copies = members[0].places.length;
    this.seats = seats;
    this.looks = new Array(seats.length * this.copies);
    this.table = new LookTable(this.looks.length);
    this.layers = layers.map((merged) => ({
      ...merged,
      sweeps: new Map(),
      bits: new Uint16Array(merged.runs.length),
      cut: 0,
    }));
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
    const { eye, isSectioned, hasFinish } = this.lastView;
    const isChanged = this.isChanged || view.isSectioned !== isSectioned || view.hasFinish !== hasFinish;
    if (!isChanged && view.eye.equals(eye)) return;
    this.isChanged = false;
    this.lastView = { ...view, eye: view.eye.clone() };
    if (isChanged) this.measureReach();
    for (const layer of this.layers) {
      const changed = isChanged ? this.sortIntoPasses(layer) : 0;
      passes.forEach((pass, place) => {
        const bit = 1 << place;
        if (changed & bit || (pass.isSorted && layer.sweeps.get(pass)?.visible)) this.fill(layer, pass, bit);
        const sweep = layer.sweeps.get(pass);
        if (!sweep || !isChanged) return;
        sweep.material = materials.of(pass, { cuts: (layer.cut & bit) > 0, map: !!layer.map, shadows: view.hasFinish });
      });
    }
  }

  dispose(): void {
    this.group.removeFromParent();
    this.table.texture.dispose();
    for (const { sweeps, map } of this.layers) {
      for (const sweep of sweeps.values()) sweep.geometry.dispose();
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

  /** Tells, as bits, which passes have gained or lost something. */
  private sortIntoPasses(layer: Layer): number {
    const { runs, bits } = layer;
    const { isSectioned, hasFinish } = this.lastView;
    let changed = 0;
    layer.cut = 0;
    runs.forEach((run, index) => {
      let now = 0;
      for (let slot = run.slot; slot < run.slot + this.copies; slot++) {
        const look = this.looks[slot];
        if (!look?.visible) continue;
        const isCut = look.clip !== null && !this.seatOf(slot).isBlock;
        const opacity = look.color === null ? look.opacity * run.opacity : look.opacity;
        const taking = passesOf(opacity, run.closed && (isCut || isSectioned), hasFinish);
        now |= taking;
        if (isCut) layer.cut |= taking;
      }
      changed |= now ^ bits[index];
      bits[index] = now;
    });
    return changed;
  }

  private fill(layer: Layer, pass: Pass, bit: number): void {
    const sweep = entryOf(layer.sweeps, pass, () => {
      const made = newSweep(layer, pass, { looks: this.table.texture, copies: this.copies, bounds: this.sphere });
      this.group.add(made);
      return made;
    });
    const runs = layer.runs.filter((_, index) => layer.bits[index] & bit);
    fillSweep(sweep, layer, pass, pass.isSorted ? this.farthestFirst(runs) : runs);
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
}

/** The pieces that have one picture laid on, or all that have none. */
interface Layer extends Merged {
  /** Made when a pass first has something to draw. */
  sweeps: Map<Pass, Sweep>;
  /** The passes of each run. */
  bits: Uint16Array;
  /** The passes that have something to cut away. */
  cut: number;
}

function fills({ shape, matrix, geometry, material }: NumberedPiece, { min, max }: Box3): boolean {
  // Pictures and blends of colour would be squeezed with the corners.
  if (!shape.closed || material.map || geometry.hasAttribute('color')) return false;
  return Math.abs(shape.volume * matrix.determinant()) > 0.9999 * (max.x - min.x) * (max.y - min.y) * (max.z - min.z);
}
