import { groupedBy } from '../../basics/grouping';
import { clamp } from '../../basics/numbers';
import { remembered } from '../../basics/remembered';
import { resultOf, type Steps } from '../../basics/steps';
import { byId } from '../schedule/lookups';
import type { Axis, ClipBox, ElementGroup, ElementSegment, GrowthClip, ModelElement } from './records';

export const axes: readonly Axis[] = ['x', 'y', 'z'];

/** The property in which a part of a split element names the whole. */
export const parentIdProperty = 'ParentGlobalId';

const roundTo3 = (value: number) => Math.round(value * 1000) / 1000;

/** Splits an element at fractions of its extent along an axis. */
export function splitAt(
  elementId: string,
  axis: Axis,
  fractions: readonly number[],
  prefix = 'Part',
): ElementSegment[] {
  const cuts = new Set(fractions.filter((fraction) => fraction > 0.001 && fraction < 0.999).map(roundTo3));
  const bounds = [0, ...[...cuts].sort((a, b) => a - b), 1];
  return bounds.slice(1).map((to, index) => {
    const from = bounds[index];
    const id = `${elementId}#${axis}@${from}-${to}`;
    return { id, parentId: elementId, name: `${prefix} ${index + 1}`, axis, from, to };
  });
}

/** Splits an element into 2 to 50 equal parts along an axis. */
export function splitEvenly(elementId: string, axis: Axis, count: number, prefix = 'Part'): ElementSegment[] {
  const parts = clamp(Math.round(count), 2, 50);
  return Array.from({ length: parts }, (_, index) => ({
    id: `${elementId}#${axis}${index + 1}of${parts}`,
    parentId: elementId,
    name: `${prefix} ${index + 1}`,
    axis,
    from: index / parts,
    to: (index + 1) / parts,
  }));
}

/** Splits an element into cells: 1 to 20 columns along x, rows along z and layers along y, the lowest layer first. */
export function splitGrid(
  elementId: string,
  columns: number,
  rows: number,
  layers: number,
  prefix = 'Part',
): ElementSegment[] {
  const [alongX, alongZ, alongY] = [slices(columns, 'col'), slices(rows, 'row'), slices(layers, 'layer')];
  const size = `${alongX.length}x${alongZ.length}x${alongY.length}`;
  return alongY.flatMap((layer) =>
    alongZ.flatMap((row) =>
      alongX.map((column) => ({
        id: `${elementId}#g${column.number}.${row.number}.${layer.number}of${size}`,
        parentId: elementId,
        name: `${prefix} ${[column.name, row.name, layer.name].filter(Boolean).join(' · ')}`,
        axis: 'x' as const,
        from: column.range[0],
        to: column.range[1],
        box: { x: column.range, y: layer.range, z: row.range },
      })),
    ),
  );
}

export function segmentClipBox(segment: ElementSegment): ClipBox {
  return segment.box ? { ...segment.box } : { [segment.axis]: [segment.from, segment.to] };
}

function segmentShare(segment: ElementSegment): number {
  const ranges = Object.values(segmentClipBox(segment));
  return ranges.reduce((share, [from, to]) => share * (to - from), 1);
}

/** Narrows a clip box to the share of the element that has grown into view. */
export function applyGrowthClip(box: ClipBox | null | undefined, growth: GrowthClip | null | undefined) {
  if (!growth) return box;
  const [from, to] = box?.[growth.axis] ?? [0, 1];
  const width = to - from;
  return { ...box, [growth.axis]: [from + growth.lo * width, from + growth.hi * width] } as ClipBox;
}

/** A text that is equal for boxes that clip alike. */
export function clipBoxKey(box: ClipBox | null | undefined): string {
  if (!box) return '';
  return axes.map((axis) => (box[axis] ? `${axis}${roundTo3(box[axis][0])}-${roundTo3(box[axis][1])}` : '')).join('');
}

export function isClipEmpty(box: ClipBox | null | undefined): boolean {
  return axes.some((axis) => box?.[axis] !== undefined && box[axis][1] - box[axis][0] <= 0.0001);
}

/** The elements as the rest of the application works with them: split ones by part, with the names of their groups. */
export function applySegments(
  elements: readonly ModelElement[],
  segments: readonly ElementSegment[],
  groups: readonly ElementGroup[] = [],
): ModelElement[] {
  return resultOf(applySegmentsInSteps(elements, segments, groups));
}

export function* applySegmentsInSteps(
  elements: readonly ModelElement[],
  segments: readonly ElementSegment[],
  groups: readonly ElementGroup[],
): Steps<ModelElement[]> {
  const parts = partsByWhole(segments);
  const groupNames = new Map<string, string>();
  for (const { name, elementIds } of groups) {
    for (const id of elementIds) groupNames.set(id, groupNames.has(id) ? `${groupNames.get(id)}, ${name}` : name);
  }
  const inGroup = (element: ModelElement): ModelElement => {
    const names = groupNames.get(element.id);
    return names === undefined ? element : { ...element, properties: { ...element.properties, Group: names } };
  };
  const applied: ModelElement[] = [];
  for (const [place, element] of elements.entries()) {
    const segmentsOfElement = parts.get(element.id);
    if (!segmentsOfElement) {
      applied.push(inGroup(element));
      continue;
    }
    for (const segment of segmentsOfElement) {
      const part = {
        ...element,
        id: segment.id,
        name: `${element.name} – ${segment.name}`,
        properties: { ...element.properties, Segment: segment.name, [parentIdProperty]: element.id },
        share: segmentShare(segment),
      };
      applied.push(inGroup(part));
    }
    yield place / elements.length;
  }
  return applied;
}

/** The segments of each split element, in their order. */
export const partsByWhole = remembered((segments: readonly ElementSegment[]) =>
  groupedBy(segments, (segment) => segment.parentId),
);

/** The element that an id names; of a part, the whole. */
export function wholeOf(segments: readonly ElementSegment[], id: string): string {
  return byId(segments).get(id)?.parentId ?? id;
}

/**
 * The ids that the loaded model has; a split element stands for its parts. Groups, paths and links outlast splits and
 * models, and may name what is gone. Without a model that cannot be told, and all ids stay.
 */
export function knownElements(
  { elements, segments }: { elements: readonly ModelElement[]; segments: readonly ElementSegment[] },
  ids: ReadonlySet<string>,
): ReadonlySet<string> {
  const known = byId(elements);
  if ([...ids].every((id) => known.has(id))) return ids;
  const parts = partsByWhole(segments);
  const wanted = [...ids].flatMap((id) => parts.get(id)?.map((part) => part.id) ?? id);
  return new Set(known.size > 0 ? wanted.filter((id) => known.has(id)) : wanted);
}

/** The slices of a grid along one axis; a single one needs no name. */
function slices(asked: number, word: string) {
  const count = clamp(Math.round(asked), 1, 20);
  return Array.from({ length: count }, (_, index) => ({
    number: index + 1,
    name: count > 1 ? `${word} ${index + 1}` : '',
    range: [index / count, (index + 1) / count] as [number, number],
  }));
}
