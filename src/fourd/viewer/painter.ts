import { Box3, Vector3 } from 'three';
import { clamp } from '../../basics/numbers';
import type { Travel } from '../../core/model/playback/paths';
import type { ElementMotion, ElementSegment, ElementState, Point3 } from '../../core/model/records';
import { defaultElementState } from '../../core/model/records';
import { boxAroundAll, isStray, mainBoxOf, restingBoxOf } from '../../interchange/models/main-box';
import type { ModelObjects } from '../../interchange/models/mesh-model';
import { type Outline, outlineOf } from './camera/outline';
import { ownBox, register, type ViewerEntry } from './entries';
import { type ExplodeMode, explodeOffset, noExplode } from './explode';
import type { Easel } from './look';
import { clipOf, type Focus, focusedState, lookOf, type Paint, paintKey } from './paint';
import { aboutOwnCentre, movedBox, pivotOf, placedBox } from './placement';
import { releaseObjects } from './release';

export type ElementStates = ReadonlyMap<string, ElementState>;
export type ElementMotions = ReadonlyMap<string, ElementMotion>;

/** Elements fainter than this let a click through. */
const ghostTransparency = 0.8;

/** Knows all that bears on the looks of a model's elements, and tells the easel of those that change. */
export class Painter {
  entries: ReadonlyMap<string, ViewerEntry> = new Map();
  /** The box around all elements at rest, but for a few strays far from the others. */
  modelBox = new Box3();

  private readonly easel: Easel;
  private objects: ModelObjects = new Map();
  private states: ElementStates = new Map();
  private motions: ElementMotions = new Map();
  private selected: ReadonlySet<string> = new Set();
  private focus: Focus | null = null;
  private explode = noExplode;
  private travels: readonly Travel[] = [];
  /** About which point each element that travels is turned; null until that is asked. */
  private pivots: ReadonlyMap<string, Vector3> | null = null;
  /** With the strays, which are drawn all the same. */
  private restingBox = new Box3();
  private explodedBox: Box3 | null = null;
  private wholeOutline: Outline | null = null;
  /** A new model, explode and focus bear on every element. However many of them change, all is painted once. */
  private unsettled = false;

  constructor(easel: Easel) {
    this.easel = easel;
  }

  /** Begins anew with these objects, without states, motions or selection. A model that they replace is released. */
  setObjects(objects: ModelObjects, segments: readonly ElementSegment[] = []): void {
    const replaced = this.objects;
    this.objects = objects;
    this.states = new Map();
    this.motions = new Map();
    this.selected = new Set();
    this.entries = register(objects, segments, this.entries);
    if (replaced !== objects) {
      this.modelBox = mainBoxOf(objects);
      this.restingBox = boxAroundAll(Array.from(objects.values(), restingBoxOf));
      releaseObjects(replaced.values());
    }
    this.explodedBox = null;
    this.wholeOutline = null;
    this.pivots = null;
    this.unsettled = true;
    this.easel.setElements([...this.entries.values()], this.modelBox);
  }

  /**
   * Paints a frame, and gives the number of elements whose look changed. Whoever updates one map of states in place
   * from frame to frame can name the `changed` elements, and the others are not looked at.
   */
  applyFrame(states: ElementStates, motions: ElementMotions, changed?: Iterable<string>): number {
    const isWhole = this.unsettled || !changed || states !== this.states;
    const candidates = this.entriesOf(isWhole ? null : [...changed, ...this.motions.keys(), ...motions.keys()]);
    this.states = states;
    this.motions = new Map(motions);
    const wasUnsettled = this.unsettled;
    this.unsettled = false;
    let count = 0;
    for (const entry of candidates) {
      const same = entry.state === this.stateOf(entry.id) && entry.motion === motions.get(entry.id);
      if ((wasUnsettled || !same) && this.paint(entry)) count++;
    }
    return count;
  }

  /** Tells whether a look changed. */
  setSelection(ids: ReadonlySet<string>): boolean {
    const touched = this.unsettled ? [] : this.entriesOf([...this.selected, ...ids]);
    this.selected = new Set(ids);
    if (this.unsettled) return true;
    return touched.filter((entry) => this.paint(entry)).length > 0;
  }

  setExplode(amount: number, mode: ExplodeMode, groups = this.explode.groups): void {
    this.explode = { amount: clamp(amount, 0, 1), mode, groups };
    this.explodedBox = null;
    this.wholeOutline = null;
    this.unsettled = true;
  }

  /** Says what moves along paths. Due before its motions. */
  setTravels(travels: readonly Travel[]): void {
    this.travels = travels;
    this.pivots = null;
    this.wholeOutline = null;
  }

  /** Tells whether the focus is another than before. An empty set is no focus. */
  setFocus(ids: ReadonlySet<string> | null, recolor: boolean): boolean {
    const focus = ids?.size ? { ids, recolor } : null;
    const before = this.focus;
    if (focus?.ids === before?.ids && focus?.recolor === before?.recolor) return false;
    this.focus = focus;
    if (focus && focus.recolor === before?.recolor) {
      // While a sequence plays, the focus moves on by a few elements at a time.
      for (const entry of this.entriesOf(differences(before.ids, focus.ids))) this.paint(entry);
    } else this.unsettled = true;
    return true;
  }

  /** Brings the looks up to date with all that bears on every element. Due before anything is drawn or picked. */
  settle(): void {
    if (!this.unsettled) return;
    this.unsettled = false;
    for (const entry of this.entries.values()) this.paint(entry);
  }

  /** Whether clicks pass through an element. Its state decides, so a focus makes nothing harder to pick. */
  isGhosted({ id, state }: ViewerEntry): boolean {
    return state.transparency > ghostTransparency && !this.selected.has(id);
  }

  /** The entries of those ids that have one; all without ids. */
  entriesOf(ids?: Iterable<string> | null): ViewerEntry[] {
    if (!ids) return [...this.entries.values()];
    return Array.from(ids, (id) => this.entries.get(id)).filter((entry) => entry !== undefined);
  }

  /** What the camera has to show of some elements; of the whole model with all that travels, wherever it comes. */
  outlineOf(ids?: ReadonlySet<string> | null): Outline {
    if (ids) return outlineOf(this.placesOf(this.entriesOf(ids)));
    this.wholeOutline ??= outlineOf(
      this.placesOf(this.mainEntriesOf()),
      this.travels.flatMap((travel) => this.placesAlong(travel)),
    );
    return this.wholeOutline;
  }

  /** The box around some elements, or all but the strays, where the explode has put them. */
  boxOf(ids?: ReadonlySet<string> | null): Box3 {
    return boxAroundAll(this.placesOf(ids ? this.entriesOf(ids) : this.mainEntriesOf()));
  }

  /** The box around all that can be drawn, with what explode and paths have moved. */
  reach(): Box3 {
    this.explodedBox ??= this.explode.amount > 0 ? this.boxOf().union(this.restingBox) : this.restingBox;
    const union = this.explodedBox.clone();
    const placed = new Box3();
    for (const entry of this.entriesOf(this.motions.keys())) union.union(placedBox(entry, placed));
    return union;
  }

  /** The entries of some elements, or all, without the strays. */
  private mainEntriesOf(ids?: Iterable<string>): ViewerEntry[] {
    return this.entriesOf(ids).filter(({ box }) => !isStray(box, this.modelBox));
  }

  /** The boxes of elements where the explode has put them. */
  private placesOf(entries: readonly ViewerEntry[]): Box3[] {
    const offset = new Vector3();
    return entries.map((entry) =>
      ownBox(entry)
        .clone()
        .translate(offset.fromArray(this.explodeOffsetOf(entry))),
    );
  }

  /** The boxes of what a path moves, at each of its stops. It need not be in this model. */
  private placesAlong({ elementIds, stops }: Travel): Box3[] {
    return this.mainEntriesOf(elementIds).flatMap((entry) => {
      const box = ownBox(entry).clone();
      const offset = new Vector3(...this.explodeOffsetOf(entry));
      return stops.map((stop) => movedBox(box, this.motionOf(entry.id, stop, box)).translate(offset));
    });
  }

  private explodeOffsetOf({ id, box }: ViewerEntry): Point3 {
    return explodeOffset(id, box, this.explode, this.modelBox);
  }

  /** The motion of an element along its path, as one that turns about the centre of a box. */
  private motionOf(id: string, motion: ElementMotion, box: Box3): ElementMotion {
    this.pivots ??= new Map(
      this.travels.flatMap((travel) => {
        const pivot = pivotOf(travel, this.entriesOf(travel.elementIds));
        return travel.elementIds.map((id) => [id, pivot]);
      }),
    );
    const pivot = motion.yaw !== 0 && this.pivots.get(id);
    return pivot ? aboutOwnCentre(motion, box, pivot) : motion;
  }

  private stateOf(id: string): ElementState {
    return this.states.get(id) ?? defaultElementState;
  }

  /** Tells whether the easel was given a new look. */
  private paint(entry: ViewerEntry): boolean {
    const { id } = entry;
    entry.state = this.stateOf(id);
    entry.motion = this.motions.get(id);
    const selected = this.selected.has(id);
    const paint: Paint = {
      state: focusedState(entry.state, id, this.focus),
      selected,
      clip: selected ? entry.segment : clipOf(entry.segment, entry.state),
      motion: entry.motion && this.motionOf(id, entry.motion, entry.box),
      explode: this.explodeOffsetOf(entry),
    };
    const key = paintKey(paint);
    if (key === entry.key) return false;
    entry.key = key;
    entry.look = lookOf(paint);
    this.easel.setLook(entry.place, entry.look);
    return true;
  }
}

/** What is in one of two sets only. */
function differences(one: ReadonlySet<string>, other: ReadonlySet<string>): string[] {
  return [...[...one].filter((id) => !other.has(id)), ...[...other].filter((id) => !one.has(id))];
}
