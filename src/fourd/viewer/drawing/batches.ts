import { Box3, Group, type Object3D, type Vector3 } from 'three';
import { entryOf, groupedBy } from '../../../basics/grouping';
import { sum } from '../../../basics/numbers';
import { eachInSteps, type Steps } from '../../../basics/steps';
import type { DrawnElement, Look } from '../look';
import { type Batch, buildBatch, type Member, trianglesOf, type View } from './batch';
import type { Materials } from './materials';
import { piecesOf } from './pieces';

/** A batch ends before so many vertices, which 16 bits can count. */
const batchVertices = 0xffff;

/** Above so many triangles, edges and shadows would cost more than they show. */
const finishedTriangles = 500_000;

/** All elements of a model in batches, which are built a slice of time after the other. */
export class Batches {
  readonly group = new Group();
  /** The model, with all parts of its splits, is small enough for edges and shadows. */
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
    this.building = elements.length > 0 ? this.build([...members.values()]) : null;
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
  prepare(eye: Vector3, isSectioned: boolean, materials: Materials): void {
    const view: View = { eye, isSectioned, hasFinish: this.hasFinish };
    for (const batch of this.batches) batch.prepare(view, materials);
  }

  /** A box around all that was last made ready. */
  reach(): Box3 {
    return this.batches.reduce((box, { reach }) => box.union(reach), new Box3());
  }

  private *build(members: readonly Member[]): Steps {
    let unsplit = sum(this.batches.map(({ triangles }) => triangles));
    let withParts = sum(this.batches.map(({ triangles, copies }) => triangles * copies));
    yield* eachInSteps(members, (member) => {
      member.pieces = piecesOf(member.object);
      const triangles = trianglesOf(member);
      unsplit += triangles;
      withParts += triangles * member.places.length;
    });
    this.hasFinish = withParts <= finishedTriangles;
    const drawn = members.filter(({ pieces }) => pieces.length > 0);
    for (const alike of groupedBy(drawn, ({ places }) => places.length).values()) {
      for (const share of bySize(alike)) {
        this.add(yield* buildBatch(share, unsplit <= finishedTriangles), share);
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
