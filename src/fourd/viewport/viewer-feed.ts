/*
 * Turns the state of the project, the theme and the teardown panel into calls on a viewer, leaving
 * out those whose inputs are the same as last time. Each part of the picture has its own small
 * function that remembers its last inputs, so a feed belongs to one viewer and must see its calls
 * in sequence. The model part returns a running number, which the parts that rest on the model
 * take as an input, so that a new model makes them run again. Schedule and profiles first pass a
 * filter that keeps the earlier object while the change does not matter for playing.
 */
import { keptWhile, remembered, rememberedLast } from '../../basics/remembered';
import type { Time } from '../../basics/time';
import { pathOffsetsAt, travelsOf } from '../../core/model/playback/paths';
import { compileSequence, playAlike, type Sequence } from '../../core/model/playback/sequence';
import { elementsUnderWay } from '../../core/model/playback/work-under-way';
import type {
  AppearanceProfile,
  ElementSegment,
  EquipmentPath,
  ModelElement,
  Point3,
  SectionBox,
  SectionPlane,
  SimSettings,
  TeardownCut,
} from '../../core/model/records';
import { storeyOrder } from '../../core/model/storeys';
import type { Schedule } from '../../core/schedule/schedule';
import type { ModelObjects, ModelShapes } from '../../interchange/models/mesh-model';
import type { DemoBox } from '../../interchange/samples/boxes';
import type { ProjectStoreState } from '../../state/project-store';
import type { ExplodeMode } from '../viewer/explode';
import type { ModelViewer } from '../viewer/model-viewer';
import type { Teardown } from './teardown-store';

/**
 * Narrowed to the methods that the feed calls, so a plain object with these can take the viewer's
 * place, as in the test.
 */
export type FedViewer = Pick<
  ModelViewer,
  | 'setTheme'
  | 'setObjects'
  | 'applyFrame'
  | 'setSelection'
  | 'setPathOverlay'
  | 'setTravels'
  | 'setSections'
  | 'setCut'
  | 'setFocus'
  | 'setExplode'
  | 'boxOf'
>;

/** Hands a viewer what has changed in the project since the last call, and no more. */
export type Feed = (project: ProjectStoreState, theme: 'light' | 'dark', teardown: Teardown) => void;

export function viewerFeed(viewer: FedViewer, demoObjects: (boxes: readonly DemoBox[]) => ModelObjects): Feed {
  const showTheme = rememberedLast((theme: string) => viewer.setTheme(theme));
  const showModel = modelFeed(viewer, demoObjects);
  const sequenceOf = rememberedLast(compileSequence);
  // Typing a name or a duration changes no look, and must not work out the whole sequence at every key.
  const playedSchedule = keptWhile<Schedule>(playAlike);
  // Profiles that differ in nothing but their names count as the same, and the earlier array goes
  // on to the sequence.
  const playedProfiles = keptWhile<AppearanceProfile[]>((one, other) => looksOf(one) === looksOf(other));
  // A viewer that is given a model forgets states and selection, so `_model` is among their inputs.
  const showDate = rememberedLast(
    (
      _model: number,
      schedule: Schedule | null,
      sequence: Sequence | null,
      paths: EquipmentPath[],
      time: Time,
      sim: SimSettings,
    ) => {
      // Without a schedule the empty maps clear the states that an earlier one has left on the
      // model.
      if (!schedule || !sequence) return viewer.applyFrame(new Map(), new Map());
      const { states, changed } = sequence.at(time);
      viewer.applyFrame(states, pathOffsetsAt(schedule, paths, time, sim.dateSource), changed);
    },
  );
  const showSelection = rememberedLast((_model: number, ids: ReadonlySet<string>) => viewer.setSelection(ids));
  // A draft brings back paths that are switched off. With `areShown` false, one path and a draft
  // of one point, the viewer gets one path and one point; without the draft it gets none of
  // either.
  const showPaths = rememberedLast((paths: EquipmentPath[], draft: Point3[] | null, areShown: boolean) =>
    viewer.setPathOverlay(areShown || draft ? paths : [], draft ?? []),
  );
  const showTravels = rememberedLast((schedule: Schedule | null, paths: EquipmentPath[]) =>
    viewer.setTravels(schedule ? travelsOf(schedule, paths) : []),
  );
  const showSections = rememberedLast((planes: SectionPlane[], box: SectionBox | null) =>
    viewer.setSections(planes, box),
  );
  const showTeardown = teardownFeed(viewer);
  return (project, theme, teardown) => {
    const { links, elements, paths, time, sim } = project;
    const schedule = project.schedule && playedSchedule(project.schedule);
    const profiles = playedProfiles(project.profiles);
    showTheme(theme);
    showPaths(paths, project.pathDraft, sim.showPaths !== false);
    // Before the model, whose first view takes in what travels.
    showTravels(schedule, paths);
    const model = showModel(project.modelShapes, project.segments);
    const sequence = schedule && sequenceOf(schedule, links, profiles, idsOf(elements), sim);
    // The selection first: a new model is painted once, by its date.
    showSelection(model, project.selectedElements);
    showDate(model, schedule, sequence, paths, time, sim);
    showSections(project.view3d.cuts, project.view3d.box);
    showTeardown(model, project, teardown);
  };
}

/** Takes the model apart as the teardown panel says, and while that is closed puts it together again. */
function teardownFeed(viewer: FedViewer) {
  const showCut = rememberedLast((cut: TeardownCut | null) => viewer.setCut(cut));
  const showFocus = rememberedLast((ids: ReadonlySet<string> | null) => viewer.setFocus(ids));
  // The pull is set to 0 before the boxes are read, or elements already moved apart would be
  // sorted by their shifted heights. It runs again only for a new model number or new elements,
  // not for each step of the amount.
  const storeysOf = rememberedLast((_model: number, elements: ModelElement[]) => {
    // Storeys are told apart by where the model has them.
    viewer.setExplode(0, 'storeys');
    return storeyOrder(elements, (ids) => viewer.boxOf(ids).min.y);
  });
  const showExplode = rememberedLast((amount: number, mode: ExplodeMode, storeys?: ReadonlyMap<string, number>) =>
    viewer.setExplode(amount, mode, storeys),
  );
  return (model: number, project: ProjectStoreState, { isOpen, cut, focus, explode, explodeBy }: Teardown) => {
    const { schedule, links, elements, time, sim } = project;
    showCut(isOpen ? cut : null);
    showFocus(isOpen && focus && schedule ? elementsUnderWay(schedule, links, time, sim.dateSource) : null);
    // `storeysOf` is an argument here, so its reset to 0 happens before `showExplode` sets the
    // wanted amount.
    if (isOpen && explode > 0) showExplode(explode, explodeBy, storeysOf(model, elements));
    else showExplode(0, 'storeys');
  };
}

/** Hands over a new model or new splits, and counts how often it has. */
function modelFeed(viewer: FedViewer, demoObjects: (boxes: readonly DemoBox[]) => ModelObjects) {
  // The objects are kept while the shapes stay, so a new split does not build the demo boxes
  // again.
  const objectsOf = rememberedLast(
    (shapes: ModelShapes | null): ModelObjects =>
      shapes === null ? new Map() : 'boxes' in shapes ? demoObjects(shapes.boxes) : shapes.objects,
  );
  let shown = { shapes: null as ModelShapes | null, splits: '', count: 0 };
  let isFirstSplit = true;
  return (shapes: ModelShapes | null, segments: ElementSegment[]): number => {
    const splits = splitsKey(segments);
    const isNew = shapes !== shown.shapes;
    // Without shapes there is nothing to split, so new segments alone hand over no model. A feed
    // that has not yet seen shapes stays at 0.
    if (!isNew && (shapes === null || splits === shown.splits)) return shown.count;
    // The camera is fitted for new shapes and for the first change of splits after that. Further
    // splits of the same shapes leave it where the planner has it.
    viewer.setObjects(objectsOf(shapes), segments, isNew || isFirstSplit);
    if (!isNew) isFirstSplit = false;
    // The count only rises: a first model gives 1, splitting it gives 2, and another model 3.
    // Reusing a number would leave the new model without states and selection.
    shown = { shapes, splits, count: shown.count + 1 };
    return shown.count;
  };
}

const looksOf = (profiles: AppearanceProfile[]) => JSON.stringify(profiles.map((one) => ({ ...one, name: '' })));

const idsOf = remembered((elements: ModelElement[]) => elements.map(({ id }) => id));

/**
 * Segments are compared by their ids in order, so a new array with the same ids is no new split.
 */
const splitsKey = remembered((segments: ElementSegment[]) => segments.map(({ id }) => id).join(','));
