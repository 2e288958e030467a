import { Box3, Group, type Object3D } from 'three';
import { entryOf, groupedBy } from '../../../basics/grouping';
import { sum } from '../../../basics/numbers';
import { eachInSteps, type Steps } from '../../../basics/steps';
import type { DrawnElement, Look } from '../look';
import { type Batch, buildBatch, type Member, type View } from './batch';
import type { Materials } from './materials';
import { piecesOf } from './pieces';
import { cornerCount } from './shapes';

/** A batch ends before so many vertices, which 16 bits can count. */
const batchVertices = 0xffff;

/** Above so many triangles, edges and shadows would cost more than they show. */
const finishedTriangles = 500_000;

/** All elements of a model in batches, which are built a slice of time after the other. */
export class Batches {
  readonly group = new Group();
  /** The model is small enough for edges and shadows. */
  hasFinish = true;
  private batches: Batch[] = [];
  private looks: (Look | undefined)[] = [];
  private homes: (Batch | undefined)[] = [];
  private slots = new Uint32Array();
  private building: Steps | null = null;

  get isBuilding(): boolean {
    return this.building !== null;
  }

  /** Keeps the batches whose objects are all still there, in as many parts, and frees the others. */
  setElements(elements: readonly DrawnElement[]): void {
    const members = new Map<Object3D, Member>();
    elements.forEach(({ object, box }, place) => {
      entryOf(members, object, () => ({ object, box, places: [], pieces: [] })).places.push(place);
    });
    this.looks = new Array(elements.length);
    this.homes = new Array(elements.length);
    this.slots = new Uint32Array(elements.length);
    // A model that is split anew keeps the finish that its other batches have.
    const isSameModel = this.batches.some(({ objects }) => members.has(objects[0]));
    const former = this.batches;
    this.batches = [];
    for (const batch of former) {
      if (batch.objects.every((object) => members.get(object)?.places.length === batch.copies)) {
        this.add(
          batch,
          batch.objects.map((object) => members.get(object)!),
        );
        for (const object of batch.objects) members.delete(object);
      } else {
        batch.dispose();
      }
    }
    this.building = members.size > 0 ? this.build([...members.values()], isSameModel) : null;
  }

  setLook(place: number, look: Look): void {
    this.looks[place] = look;
    this.homes[place]?.setLook(this.slots[place], look);
  }

  /** Goes on building for about so many milliseconds. */
  buildFor(ms: number): void {
    const end = performance.now() + ms;
    while (this.building) {
      if (this.building.next().done) this.building = null;
      if (performance.now() >= end) return;
    }
  }

  /** Makes all ready to be drawn. */
  prepare(view: View, materials: Materials): void {
    for (const batch of this.batches) batch.prepare(view, materials);
  }

  /** A box around all that was last made ready. */
  reach(): Box3 {
    return this.batches.reduce((box, { reach }) => box.union(reach), new Box3());
  }

  private *build(members: readonly Member[], keepsFinish: boolean): Steps {
    let triangles = 0;
    yield* eachInSteps(members, (member) => {
      member.pieces = piecesOf(member.object);
      for (const { geometry } of member.pieces) triangles += cornerCount(geometry) / 3;
    });
    if (!keepsFinish) this.hasFinish = triangles <= finishedTriangles;
    const drawn = members.filter(({ pieces }) => pieces.length > 0);
    for (const alike of groupedBy(drawn, ({ places }) => places.length).values()) {
      for (const share of bySize(alike)) {
        this.add(yield* buildBatch(share, this.hasFinish), share);
        yield 0;
      }
    }
  }

  private add(batch: Batch, members: readonly Member[]): void {
    let slot = 0;
    for (const { places } of members) {
      for (const place of places) {
        this.homes[place] = batch;
        this.slots[place] = slot;
        const look = this.looks[place];
        if (look) batch.setLook(slot, look);
        slot++;
      }
    }
    this.batches.push(batch);
    this.group.add(batch.group);
  }
}

function* bySize(members: readonly Member[]): Generator<Member[]> {
  let share: Member[] = [];
  let vertices = 0;
  for (const member of members) {
    const own = member.places.length * sum(member.pieces.map(({ geometry }) => geometry.attributes.position.count));
    if (share.length > 0 && vertices + own >= batchVertices) {
      yield share;
      [share, vertices] = [[], 0];
    }
    share.push(member);
    vertices += own;
  }
  yield share;
}
