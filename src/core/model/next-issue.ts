import { clamp } from '../../basics/numbers';
import { resultOf } from '../../basics/steps';
import { lossOf } from '../../basics/texts';
import { sameJson, withFields, withList } from '../../basics/unchanged';
import { byId } from '../schedule/lookups';
import { foundByName, idsByMark, withNamesOf } from './element-names';
import type {
  Landmark,
  ModelBox,
  ModelElement,
  ModelIssue,
  Point3,
  Presentation,
  SectionBox,
  SectionPlane,
  SectionState,
  ViewSettings,
} from './records';
import { axes, partsByWhole, wholeOf } from './segments';
import { joinElements, type ModelParts } from './splitting';

/** All of a project that is made for its model. */
export interface IssueParts extends ModelParts {
  presentation: Presentation;
  view3d: SectionState;
}

/** How a model stands in the scene. */
export type Standing = Pick<ModelIssue, 'origin' | 'box'>;

/** A model as its file has it. */
export interface ModelInFile {
  elements: ModelElement[];
  /** Where each element stands in the file, in metres, by its id. */
  places: ReadonlyMap<string, ModelBox>;
  /** The point of the file, in metres, that is the origin of the scene. */
  origin: Point3;
}

export type LoadedModel = ModelInFile & Standing;

/**
 * A project's parts as they fit the next issue of its model, by what was kept of the last one; and what is lost, in words.
 * Elements are found again, and sections stay where they cut the building. Links and splits go with their elements, but
 * groups and paths go on naming these, which a later issue can have again. The same issue leaves each part the very same.
 */
export function inNextIssue(
  project: IssueParts,
  kept: ModelIssue | null,
  next: LoadedModel,
): { parts: IssueParts & { modelIssue: ModelIssue }; lost: string } {
  const { elements, origin, box } = next;
  const found = foundByName(project, kept?.names ?? [], elements);
  const left = partsWithin(elements, found.parts);
  const issue: ModelIssue = { origin, box, names: found.names, landmarks: landmarksOf(next) };
  const lastOrigin = kept && originIn(next, kept);
  const last = lastOrigin && { origin: lastOrigin, box: kept.box };
  const { presentation, view3d } =
    last && !standAlike(last, next) ? withSections(project, sectionsMoved(last, next)) : project;
  const { segments, links, groups, paths } = left;
  return {
    parts: {
      ...{ segments, links, groups, paths, presentation, view3d },
      modelIssue: withNamesOf(left, kept ? withFields(kept, issue) : issue, elements),
    },
    lost: lossOf([
      [project.links.length, links.length, 'link'],
      [partsByWhole(project.segments).size, partsByWhole(segments).size, 'split'],
    ]),
  };
}

/**
 * Where the next issue of a model has the point that was the origin of the scene; null when it stands elsewhere. A new base
 * point takes all elements along, and with them this point. What was only added or changed leaves it where it was.
 */
export function originIn({ elements, places, origin }: ModelInFile, kept: ModelIssue): Point3 | null {
  const ids = idsByMark(elements);
  const ways = kept.landmarks.flatMap((landmark) => {
    const place = places.get(ids.get(landmark.mark) ?? '');
    const way = place && wayBetween(landmark.min, place.min);
    // One of another size has been changed, and says nothing.
    return way && isSameWay(way, wayBetween(landmark.max, place.max)) ? [way] : [];
  });
  if (ways.length >= clamp(kept.landmarks.length, 1, 3)) {
    const middle = (axis: number) => ways.map((way) => way[axis]).sort((a, b) => a - b)[ways.length >> 1];
    const moved: Point3 = [middle(0), middle(1), middle(2)];
    const along = ways.filter((way) => isSameWay(way, moved));
    if (along.length >= 0.8 * ways.length) return kept.origin.map((metres, axis) => metres + moved[axis]) as Point3;
  }
  return isNear(kept.origin, origin) ? kept.origin : null;
}

/** Whether what was placed in the scene for the last issue may miss the next one there. */
export function isElsewhere(next: LoadedModel, kept: ModelIssue): boolean {
  const isApart = next.box.min.some(
    (from, axis) => from > kept.box.max[axis] || next.box.max[axis] < kept.box.min[axis],
  );
  return isApart || !sameJson(originIn(next, kept), next.origin);
}

const wayBetween = (from: Point3, to: Point3) => to.map((metres, axis) => metres - from[axis]) as Point3;

/** Some files keep site coordinates in 32 bits, which are centimetres apart far from the origin. */
const isSameWay = (one: Point3, other: Point3) => one.every((metres, axis) => Math.abs(metres - other[axis]) < 0.1);

function landmarksOf({ elements, places }: ModelInFile): Landmark[] {
  const marks = [...idsByMark(elements)].filter(([, id]) => places.has(id));
  const count = Math.min(20, marks.length);
  return Array.from({ length: count }, (_, number) => {
    const [mark, id] = marks[Math.floor((number * marks.length) / count)];
    return { mark, ...places.get(id)! };
  });
}

/** Whether two files mean about the same place by their coordinates, given a point of each in metres. */
function isNear([x, y, z]: Point3, other: Point3): boolean {
  return Math.hypot(x - other[0], z - other[2]) <= 1000 && Math.abs(y - other[1]) <= 100;
}

/** Whether what was made for a model that stands in one way fits another. */
export function standAlike(one: Standing, other: Standing): boolean {
  const corners = ({ origin, box }: Standing) => [...origin, ...box.min, ...box.max];
  const others = corners(other);
  return corners(one).every((metres, place) => Math.abs(metres - others[place]) < 0.001);
}

/** What is left of a project's links and splits with other elements, and the groups and paths that name what is split. */
function partsWithin(elements: readonly ModelElement[], parts: ModelParts): ModelParts {
  const present = byId(elements);
  const missing = [...partsByWhole(parts.segments).keys()].filter((whole) => !present.has(whole));
  const left = missing.length > 0 ? resultOf(joinElements(parts, new Set(missing))) : parts;
  const links = left.links.filter(({ elementId }) => present.has(wholeOf(left.segments, elementId)));
  return withList(left, 'links', links);
}

type MovedSections = <View extends SectionState>(view: View) => View;

function withSections({ presentation, view3d }: IssueParts, moved: MovedSections) {
  const withView = <Owner extends { view: ViewSettings }>(owner: Owner): Owner => {
    const view = moved(owner.view);
    return view === owner.view ? owner : { ...owner, view };
  };
  const viewpoints = presentation.viewpoints.map(withView);
  const animations = presentation.animations.map((one) => withList(one, 'view', one.view.map(withView)));
  return { presentation: { viewpoints, animations }, view3d: moved(view3d) };
}

/**
 * Gives sections, which are fractions of a model's box, the same places in the next one's. What cuts nothing off, such as a
 * section box over the whole height, is not to do so when the model has grown.
 */
function sectionsMoved(last: Standing, next: Standing): MovedSections {
  const moved = (fraction: number, axis: number) => {
    const [from, to] = [last.box.min[axis], last.box.max[axis]];
    const metres = from + fraction * (to - from) + last.origin[axis] - next.origin[axis];
    const extent = next.box.max[axis] - next.box.min[axis];
    return extent > 0 ? (metres - next.box.min[axis]) / extent : fraction;
  };
  const movedPlane = (plane: SectionPlane): SectionPlane =>
    plane.pos === 0 || plane.pos === 1 ? plane : { ...plane, pos: moved(plane.pos, axes.indexOf(plane.axis)) };
  const movedBox = (box: SectionBox): SectionBox => {
    const isWhole = (axis: number) => box.min[axis] === 0 && box.max[axis] === 1;
    const corner = (fractions: Point3) =>
      fractions.map((fraction, axis) => (isWhole(axis) ? fraction : moved(fraction, axis))) as Point3;
    return { ...box, min: corner(box.min), max: corner(box.max) };
  };
  return (view) => {
    const { cuts, box } = view;
    if (cuts.length === 0 && !box) return view;
    return { ...view, cuts: cuts.map(movedPlane), box: box && movedBox(box) };
  };
}
