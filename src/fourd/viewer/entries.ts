import { Box3, type Object3D } from 'three';
import type { ClipBox, ElementMotion, ElementSegment, ElementState } from '../../core/model/records';
import { defaultElementState } from '../../core/model/records';
import { axes, partsByWhole, segmentClipBox } from '../../core/model/segments';
import { restingBoxOf } from '../../interchange/models/main-box';
import type { ModelObjects } from '../../interchange/models/mesh-model';
import type { DrawnElement, Look } from './look';
import { plainLook } from './paint';

/** What the viewer keeps of an element, or of a part of a split one. */
export interface ViewerEntry extends DrawnElement {
  id: string;
  /** Its place in the easel's list. */
  place: number;
  segment: ClipBox | null;
  /** What it was last painted from. */
  state: ElementState;
  motion: ElementMotion | undefined;
  /** What came of that; empty while the easel has not been told. */
  key: string;
  look: Look;
}

/** One entry for each object, or for each of its parts where it is split. Earlier entries are used again if they fit. */
export function register(
  objects: ModelObjects,
  segments: readonly ElementSegment[],
  earlier?: ReadonlyMap<string, ViewerEntry>,
): Map<string, ViewerEntry> {
  const partsOf = partsByWhole(segments);
  const entries = new Map<string, ViewerEntry>();
  const add = (id: string, object: Object3D, segment: ClipBox | null) => {
    if (entries.has(id)) return;
    const known = earlier?.get(id);
    const entry = known?.object === object ? known : newEntry(id, object);
    entry.place = entries.size;
    entry.segment = segment;
    entry.key = '';
    entries.set(id, entry);
  };
  for (const [id, object] of objects) {
    const parts = partsOf.get(id);
    if (!parts) add(id, object, null);
    else for (const part of parts) add(part.id, object, segmentClipBox(part));
  }
  return entries;
}

/** The box around some entries at rest. */
export function boxAround(entries: Iterable<ViewerEntry>): Box3 {
  const union = new Box3();
  for (const entry of entries) union.union(ownBox(entry));
  return union;
}

/** The box of an element at rest, and of a part that of its slice. It must not be changed, and the next call may do so. */
export function ownBox({ box, segment }: ViewerEntry): Box3 {
  if (!segment) return box;
  slice.copy(box);
  for (const axis of axes) {
    const [from, to] = segment[axis] ?? [0, 1];
    const extent = box.max[axis] - box.min[axis];
    slice.min[axis] += from * extent;
    slice.max[axis] -= (1 - to) * extent;
  }
  return slice;
}

const slice = new Box3();

function newEntry(id: string, object: Object3D): ViewerEntry {
  return {
    id,
    place: 0,
    object,
    box: restingBoxOf(object),
    segment: null,
    state: defaultElementState,
    motion: undefined,
    key: '',
    look: plainLook,
  };
}
