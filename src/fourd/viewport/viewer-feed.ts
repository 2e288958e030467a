import { remembered, rememberedLast } from '../../basics/remembered';
import type { Time } from '../../basics/time';
import { pathOffsetsAt } from '../../core/model/playback/paths';
import { compileSequence, playAlike, type Sequence } from '../../core/model/playback/sequence';
import type {
  AppearanceProfile,
  ElementSegment,
  EquipmentPath,
  ModelElement,
  Point3,
  SimSettings,
} from '../../core/model/records';
import type { Schedule } from '../../core/schedule/schedule';
import type { ModelObjects, ModelShapes } from '../../interchange/models/mesh-model';
import type { DemoBox } from '../../interchange/samples/boxes';
import type { ProjectStoreState } from '../../state/project-store';
import type { ModelViewer } from '../viewer/model-viewer';

export type FedViewer = Pick<ModelViewer, 'setTheme' | 'setObjects' | 'applyFrame' | 'setSelection' | 'setPathOverlay'>;

/** Makes the function that hands a viewer what has changed in the project since it was last called, and no more. */
export function viewerFeed(viewer: FedViewer, demoObjects: (boxes: readonly DemoBox[]) => ModelObjects) {
  const showTheme = rememberedLast((theme: string) => viewer.setTheme(theme));
  const showModel = modelFeed(viewer, demoObjects);
  const sequenceOf = rememberedLast(compileSequence);
  // Typing a name or a duration changes no look, and must not work out the whole sequence at every key.
  const playedSchedule = keptWhile<Schedule>(playAlike);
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
      if (!schedule || !sequence) return viewer.applyFrame(new Map(), new Map());
      const { states, changed } = sequence.at(time);
      viewer.applyFrame(states, pathOffsetsAt(schedule, paths, time, sim.dateSource), changed);
    },
  );
  const showSelection = rememberedLast((_model: number, ids: ReadonlySet<string>) => viewer.setSelection(ids));
  const showPaths = rememberedLast((paths: EquipmentPath[], draft: Point3[] | null, areShown: boolean) =>
    viewer.setPathOverlay(areShown || draft ? paths : [], draft ?? []),
  );
  return (project: ProjectStoreState, theme: 'light' | 'dark'): void => {
    const { links, elements, paths, time, sim } = project;
    const schedule = project.schedule && playedSchedule(project.schedule);
    const profiles = playedProfiles(project.profiles);
    showTheme(theme);
    // Before the model, whose first view takes the paths in.
    showPaths(paths, project.pathDraft, sim.showPaths !== false);
    const model = showModel(project.modelShapes, project.segments);
    const sequence = schedule && sequenceOf(schedule, links, profiles, idsOf(elements), sim);
    showDate(model, schedule, sequence, paths, time, sim);
    showSelection(model, project.selectedElements);
  };
}

/** Hands over a new model or new splits, and counts how often it has. */
function modelFeed(viewer: FedViewer, demoObjects: (boxes: readonly DemoBox[]) => ModelObjects) {
  const objectsOf = rememberedLast(
    (shapes: ModelShapes | null): ModelObjects =>
      shapes === null ? new Map() : 'boxes' in shapes ? demoObjects(shapes.boxes) : shapes.objects,
  );
  let shown = { shapes: null as ModelShapes | null, splits: '', count: 0 };
  let isFirstSplit = true;
  return (shapes: ModelShapes | null, segments: ElementSegment[]): number => {
    const splits = splitsKey(segments);
    const isNew = shapes !== shown.shapes;
    if (!isNew && (shapes === null || splits === shown.splits)) return shown.count;
    viewer.setObjects(objectsOf(shapes), segments, isNew || isFirstSplit);
    if (!isNew) isFirstSplit = false;
    shown = { shapes, splits, count: shown.count + 1 };
    return shown.count;
  };
}

/** A function that gives the value it gave last for as long as it is given values like it. */
function keptWhile<Value>(areAlike: (kept: Value, next: Value) => boolean): (value: Value) => Value {
  let kept: Value | undefined;
  return rememberedLast((value: Value) => {
    if (kept === undefined || !areAlike(kept, value)) kept = value;
    return kept;
  });
}

const looksOf = (profiles: AppearanceProfile[]) => JSON.stringify(profiles.map((one) => ({ ...one, name: '' })));

const idsOf = remembered((elements: ModelElement[]) => elements.map(({ id }) => id));

const splitsKey = remembered((segments: ElementSegment[]) => segments.map(({ id }) => id).join(','));
