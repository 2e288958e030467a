import { entryOf } from '../basics/grouping';
import { makeId } from '../basics/ids';
import { changedById, toggled } from '../basics/lists';
import type { Time } from '../basics/time';
import { changedFields, withFields, withList } from '../basics/unchanged';
import { type ActivityClipboard, deleteActivities } from '../core/edits/activity-sets';
import { withAssignments } from '../core/edits/assigning';
import { removeAssignment } from '../core/edits/assignments';
import { patchActivity } from '../core/edits/change-activities';
import { withPlanOfFile } from '../core/edits/earlier-plan';
import { withEndMilestones } from '../core/edits/end-milestones';
import { withKeptEdges } from '../core/edits/kept-edges';
import { withManualFinishes } from '../core/edits/manual-finishes';
import { withPacedDurations } from '../core/edits/paced-durations';
import { changeRegisterRow } from '../core/edits/registers';
import { withKeptRows } from '../core/edits/row-places';
import { withSettledProgress } from '../core/edits/settled-progress';
import { withRestsTold } from '../core/edits/told-rests';
import { withMarksOfFile, withWorkMarks } from '../core/edits/work-marks';
import { durationsFirst, withWorkOverDuration } from '../core/edits/work-over-duration';
import { hasUndatedWork } from '../core/engine/planned-dates';
import { wantsNoRun } from '../core/engine/run-inputs';
import type { ScheduleLog } from '../core/engine/schedule-log';
import { refusalWhileMerged } from '../core/merged-projects/merged-edits';
import { withNamesOf } from '../core/model/element-names';
import { inNextIssue, type LoadedModel } from '../core/model/next-issue';
import { standardProfiles } from '../core/model/profiles';
import {
  type AppearanceProfile,
  defaultSimSettings,
  type ElementGroup,
  type ElementLink,
  type ElementSegment,
  type EquipmentPath,
  emptyPresentation,
  emptySectionState,
  type LinkRule,
  type ModelElement,
  type ModelIssue,
  type Point3,
  type Presentation,
  type SectionState,
  type SimSettings,
} from '../core/model/records';
import { applySegments, knownElements } from '../core/model/segments';
import type { ModelParts } from '../core/model/splitting';
import type { Activity, ActivityPatch, Relationship } from '../core/schedule/activity';
import { assigneeOf, findActivity } from '../core/schedule/lookups';
import type { Assignment } from '../core/schedule/resources';
import { withIdleUnmarked } from '../core/schedule/run-marks';
import type { RegisterKind, RegisterRow, Schedule, StoredCopy } from '../core/schedule/schedule';
import { earliestStart } from '../core/schedule/span';
import type { SentTables } from '../core/schedule/xer-source';
import type { ModelShapes } from '../interchange/models/mesh-model';
import type { ScheduleUpdateSummary } from '../interchange/update/summary';
import { createStore } from '../ui/create-store';
import { sayRefusalsBy } from '../ui/dialogs/refusals';
import { type Amendment, amended, withExportsOf } from './amendments';
import { beforeSaying, beforeTyping, HistoryEntry, historyAfterRun, recorded, recordedForRedo } from './history';
import { words } from './terms';
import { withoutEdit } from './unsaved-work';

/** What the last scheduling run came to. */
export interface ScheduleReport {
  at: Time;
  projectFinish: Time;
  previousFinish: Time | null;
  criticalCount: number;
  warnings: string[];
  log?: ScheduleLog;
  /** Why the run failed; the figures are then empty. */
  error?: string;
}

/** What the last update from a file came to. */
export interface LastUpdate extends ScheduleUpdateSummary {
  keptLinks: number;
  droppedLinks: number;
  at: Time;
}

export interface GanttFilter {
  text: string;
  kind: string;
}

export type SideTab = 'selection' | 'rules' | 'tools' | 'profiles' | 'display' | 'check';
export type LeftTab = 'gantt' | 'activity' | 'cost' | 'resources' | 'quantities';

export interface ProjectStoreState {
  schedule: Schedule | null;
  /** Counts the projects opened so far: another file may carry the same project id. */
  opened: number;
  /**
   * Changes with it, but for a stored project that is opened again. It is the same in the display windows of this one, but in no
   * other window.
   */
  openedAs: string;
  /** Counts the same, but for updates from a file: after one, it is still the same stored project that is open. */
  session: number;
  /** What undo goes back to, oldest first. */
  past: HistoryEntry[];
  /** What redo brings back, next one first. */
  future: HistoryEntry[];
  /** The schedule was edited since the last scheduling run. */
  scheduleDirty: boolean;
  scheduleReport: ScheduleReport | null;
  selectedActivity: string | null;
  selectedActivities: ReadonlySet<string>;
  clipboard: ActivityClipboard | null;
  collapsedWbs: ReadonlySet<string>;
  ganttFilter: GanttFilter;
  ganttTracking: boolean;
  /** The playback date of the 4D simulation. */
  time: Time;
  playing: boolean;
  /** Days of schedule for each second of playback. */
  speed: number;
  sim: SimSettings;
  /** The model elements as loaded, and with splits and groups applied. */
  baseElements: ModelElement[];
  elements: ModelElement[];
  /** The geometry of the base elements. */
  modelShapes: ModelShapes | null;
  segments: ElementSegment[];
  groups: ElementGroup[];
  paths: EquipmentPath[];
  presentation: Presentation;
  view3d: SectionState;
  modelFileName: string | null;
  modelIssue: ModelIssue | null;
  links: ElementLink[];
  rules: LinkRule[];
  profiles: AppearanceProfile[];
  selectedElements: ReadonlySet<string>;
  pathDraft: Point3[] | null;
  status: string;
  /** The status line tells of something that is still going on. */
  busy: boolean;
  lastUpdate: LastUpdate | null;
  sideTab: SideTab;
  leftTab: LeftTab;
  /** The stored versions that the open project goes on from, at most one for each place: see `storedCopy`. */
  copies: readonly StoredCopy[];
  view: 'workspace' | 'dashboards';
  /** The Project layout is shown: its edits leave rows in their places, and milestones where the work before them ends. */
  inProjectLayout: boolean;
}

interface ProjectStoreActions {
  /**
   * Takes an edited schedule as one undoable step; with ids, these activities become the selection. Fails with a
   * sentence for the planner when the edit belongs to a single project and several are open as one. The field is named
   * where one is typed into, see `recorded`.
   */
  commit: (schedule: Schedule, label: string, selectIds?: readonly string[], field?: string) => void;
  /** Takes what has been stored of the project by other ways than a save. It is no undo step, and undo leaves it alone. */
  amend: (change: Amendment) => void;
  /** Takes what exports of the project have told P6. Undo leaves it alone. */
  keepExports: (sent: SentTables) => void;
  undo: () => void;
  redo: () => void;
  /** Replaces the project without an undo step; `keepTime` is for a new state of the same project, as a run makes it. */
  setSchedule: (schedule: Schedule | null, options?: { keepTime?: boolean }) => void;
  /** The edit is told in a few words, such as "Edit name"; absent, it is that of the patched fields. */
  updateActivity: (id: string, patch: ActivityPatch, edit?: string) => void;
  addActivity: (activity: Activity) => void;
  deleteActivity: (id: string) => void;
  addRelationship: (relationship: Relationship) => void;
  updateRelationship: (id: string, patch: Partial<Relationship>) => void;
  deleteRelationship: (id: string) => void;
  upsertAssignment: (assignment: Assignment) => void;
  deleteAssignment: (id: string) => void;
  /** Takes what is typed into a field of a register's row. The label names the field, as in "Document Title". */
  editRegisterRow: (kind: RegisterKind, id: string, label: string, change: (row: RegisterRow) => RegisterRow) => void;
  setStatus: (status: string, busy?: boolean) => void;
  selectActivity: (id: string | null) => void;
  setActivitySelection: (ids: ReadonlySet<string>, focus?: string | null) => void;
  setClipboard: (clipboard: ActivityClipboard | null) => void;
  setTime: (time: Time) => void;
  setPlaying: (playing: boolean) => void;
  setSpeed: (speed: number) => void;
  setCollapsedWbs: (collapsedWbs: ReadonlySet<string>) => void;
  toggleWbs: (id: string) => void;
  setGanttFilter: (filter: Partial<GanttFilter>) => void;
  setGanttTracking: (ganttTracking: boolean) => void;
  setScheduleReport: (report: ScheduleReport | null) => void;
  setSideTab: (tab: SideTab) => void;
  setLeftTab: (tab: LeftTab) => void;
  setPaths: (paths: EquipmentPath[]) => void;
  setPresentation: (presentation: Presentation) => void;
  setPathDraft: (points: Point3[] | null) => void;
  setView: (view: ProjectStoreState['view']) => void;
  setLinks: (links: ElementLink[]) => void;
  setRules: (rules: LinkRule[]) => void;
  setProfiles: (profiles: AppearanceProfile[]) => void;
  /** Selects the elements among them that the loaded model has, see `knownElements`. */
  selectElements: (ids: ReadonlySet<string>) => void;
  setSim: (settings: Partial<SimSettings>) => void;
  setView3d: (sections: Partial<SectionState>) => void;
  setCopies: (copies: readonly StoredCopy[]) => void;
  /** Takes a model that has been read. The project's parts become what `inNextIssue` makes of them. */
  setModel: (fileName: string, shapes: ModelShapes, model: LoadedModel) => void;
  setGroups: (groups: ElementGroup[]) => void;
  /** Changes what names elements, all at once with the elements that come of it, and keeps how these are found again. */
  setParts: (parts: Partial<ModelParts & Pick<ProjectStoreState, 'elements' | 'selectedElements'>>) => void;
}

/** Edits of one kind, such as the keys typed into one field, are one undo step while they follow each other so soon. */
const sameEditMs = 1200;

/** The open project: its schedule with the undo history, the 4D state beside it, and what the screens show of it. */
export const projectStore = createStore<ProjectStoreState & ProjectStoreActions>((set, get) => {
  /** The last field edit with the undo entry that it belongs to, without keeping a closed project from being freed. */
  let lastEdit: { kind: string; at: number; entry: WeakRef<HistoryEntry> } | null = null;
  /** What each stored project was first opened as. */
  const openings = new Map<string, string>();

  /** The field is given where a value is typed: its label may change meanwhile, or stand for those of other records. */
  const recordEdit = (label: string, edit: (schedule: Schedule) => Partial<Schedule>, field?: string) => {
    const kind = field ?? label;
    const { schedule, past } = get();
    if (!schedule) return;
    const changes = edit(schedule);
    const isChange = (Object.keys(changes) as (keyof Schedule)[]).some((key) => changes[key] !== schedule[key]);
    if (!isChange) return;
    const now = Date.now();
    const continues =
      lastEdit !== null &&
      lastEdit.kind === kind &&
      now - lastEdit.at < sameEditMs &&
      past.length > 0 &&
      past.at(-1) === lastEdit.entry.deref();
    const newPast = continues ? past : recorded(past, schedule, label, { field, scheduleDirty: get().scheduleDirty });
    lastEdit = { kind, at: now, entry: new WeakRef(newPast.at(-1)!) };
    const edited = settled(schedule, { ...schedule, ...changes }, begunWith(newPast, field) ?? newPast.at(-1)!.s);
    set({ schedule: edited, past: newPast, future: [], scheduleDirty: wantsRun(edited) });
  };

  /** The project in which an edit began whose last step is recorded: typing with pauses takes several. */
  const begunWith = (past: readonly HistoryEntry[], field?: string) => {
    const { inProjectLayout, schedule, future } = get();
    const runsByItself = inProjectLayout || schedule?.scheduleOptions?.autoSchedule === true;
    return field === undefined ? null : beforeSaying(past, future, field, runsByItself);
  };

  /** What is kept of the way back from an entry: the selection as it is, where the entry brings another. */
  const marksOfReturn = ({ field, selected }: HistoryEntry) => ({
    field,
    scheduleDirty: get().scheduleDirty,
    selected: selected && get().selectedActivities,
  });

  /** Whether the schedule wants a run once it is in another state. */
  const wantsRun = (next: Schedule) => get().scheduleDirty || !wantsNoRun(get().schedule!, next);

  return {
    schedule: null,
    opened: 0,
    openedAs: '',
    session: 0,
    past: [],
    future: [],
    scheduleDirty: false,
    scheduleReport: null,
    selectedActivity: null,
    selectedActivities: new Set(),
    clipboard: null,
    collapsedWbs: new Set(),
    ganttFilter: { text: '', kind: 'all' },
    ganttTracking: false,
    time: Date.now(),
    playing: false,
    speed: 7,
    sim: defaultSimSettings,
    baseElements: [],
    elements: [],
    modelShapes: null,
    segments: [],
    groups: [],
    paths: [],
    presentation: emptyPresentation,
    view3d: emptySectionState,
    modelFileName: null,
    modelIssue: null,
    links: [],
    rules: [],
    profiles: structuredClone([...standardProfiles]),
    selectedElements: new Set(),
    pathDraft: null,
    status: 'Load a P6 XER or MS Project schedule and a 3D model (IFC, glTF, OBJ, FBX), or open the demo.',
    busy: false,
    lastUpdate: null,
    sideTab: 'selection',
    leftTab: 'gantt',
    copies: [],
    view: 'workspace',
    inProjectLayout: false,

    commit: (edited, label, selectIds, field) => {
      const { schedule: previous, past, future } = get();
      if (!previous || previous === edited) return;
      const refusal = refusalWhileMerged(previous, edited);
      if (refusal) throw new Error(refusal);
      const selected = selectIds && get().selectedActivities;
      const newPast = recorded(past, previous, label, { field, selected, scheduleDirty: get().scheduleDirty });
      const isOfHours = previous.calendars !== edited.calendars;
      const begun = field && isOfHours ? beforeTyping(past, future, field) : begunWith(newPast, field);
      const schedule = settled(previous, edited, begun ?? previous);
      // A run can be an undo step that leaves the days of the project as they are.
      if (changedFields(previous, schedule).length === 0) withoutEdit(previous, schedule);
      const selection = selectIds && {
        selectedActivities: new Set(selectIds),
        selectedActivity: selectIds[0] ?? null,
      };
      set({
        schedule,
        past: newPast,
        future: [],
        scheduleDirty: wantsRun(schedule),
        ...selection,
      });
    },

    amend: (change) => {
      const { schedule, past, future } = get();
      if (!schedule) return;
      const next = amended(schedule, change);
      if (next === schedule) return;
      for (const entry of [...past, ...future]) entry.amend(change);
      set({ schedule: next });
    },

    keepExports: (sent) => {
      const { schedule } = get();
      if (schedule) set({ schedule: withExportsOf(sent, schedule) });
    },

    undo: () => {
      const { schedule, past, future } = get();
      const entry = past.at(-1);
      if (!entry || !schedule) return;
      lastEdit = null;
      const undone = new HistoryEntry(schedule, entry.label, marksOfReturn(entry));
      // Before its first run a plan has no dates to go back to.
      const wantsDates = hasUndatedWork(entry.s) && !hasUndatedWork(schedule);
      set({
        schedule: withExportsOf(schedule, entry.s),
        ...selectionWithin(entry.s, get(), entry.selected),
        past: past.slice(0, -1),
        future: recordedForRedo(future, undone),
        scheduleDirty: entry.scheduleDirty || wantsDates,
        status: `Undid: ${entry.label}`,
        busy: false,
      });
    },

    redo: () => {
      const { schedule, past, future } = get();
      const entry = future[0];
      if (!entry || !schedule) return;
      lastEdit = null;
      set({
        schedule: withExportsOf(schedule, entry.s),
        ...selectionWithin(entry.s, get(), entry.selected),
        past: recorded(past, schedule, entry.label, marksOfReturn(entry)),
        future: future.slice(1),
        scheduleDirty: entry.scheduleDirty,
        status: `Redid: ${entry.label}`,
        busy: false,
      });
    },

    setSchedule: (schedule, { keepTime = false } = {}) => {
      if (schedule && keepTime) {
        const history = historyAfterRun(get(), schedule);
        set({ schedule, ...selectionWithin(schedule, get()), ...history, scheduleDirty: false });
      } else set(freshProject(schedule));
    },

    updateActivity: (id, patch, edit = `Edit ${Object.keys(patch).map(asWords).join(', ')}`) => {
      const { schedule } = get();
      const code = schedule && findActivity(schedule.activities, id)?.code;
      // While an Activity ID is being typed, the label changes; the edit is still the same.
      recordEdit(`${edit} of ${code}`, (project) => patchActivity(project, id, patch), `${edit} of ${id}`);
    },
    addActivity: (activity) =>
      recordEdit(
        `Add ${words().activity}`,
        ({ activities }) => ({ activities: [...activities, activity] }),
        `Add ${activity.id}`,
      ),
    deleteActivity: (id) =>
      recordEdit(`Delete ${words().activity}`, (schedule) => deleteActivities(schedule, [id]), `Delete ${id}`),
    addRelationship: (relationship) =>
      recordEdit(
        `Add ${words().relationship}`,
        ({ relationships }) => ({ relationships: [...relationships, relationship] }),
        `Add ${relationship.id}`,
      ),
    updateRelationship: (id, patch) =>
      recordEdit(
        `Edit ${words().relationship} ${linkName(get().schedule, id)}`,
        ({ relationships }) => ({ relationships: changedById(relationships, id, (link) => withFields(link, patch)) }),
        `Edit relationship ${id}`,
      ),
    deleteRelationship: (id) =>
      recordEdit(
        `Delete ${words().relationship}`,
        ({ relationships }) => ({ relationships: relationships.filter((relationship) => relationship.id !== id) }),
        `Delete ${id}`,
      ),
    upsertAssignment: (assignment) => {
      const { schedule } = get();
      if (!schedule) return;
      const { assignments } = schedule;
      const place = assignments.findIndex(({ id }) => id === assignment.id);
      const { resource, activity } = assignmentNames(schedule, assignment);
      if (place < 0) {
        const added = withAssignments(schedule, [assignment]);
        recordEdit(`Assign ${resource} to ${activity}`, () => added, `Assign ${assignment.id}`);
        return;
      }
      const [field] = changedFields(assignments[place], assignment);
      const changed = { assignments: field ? assignments.with(place, assignment) : assignments };
      recordEdit(`Edit ${resource} on ${activity}`, () => changed, `Edit ${field} of ${assignment.id}`);
    },
    deleteAssignment: (id) => {
      const { schedule } = get();
      const assignment = schedule?.assignments.find((one) => one.id === id);
      if (!schedule || !assignment) return;
      const { resource, activity } = assignmentNames(schedule, assignment);
      const { assignments } = removeAssignment(schedule, assignment);
      recordEdit(`Remove ${resource} from ${activity}`, () => ({ assignments }), `Remove ${id}`);
      const isKept = assignments.length === schedule.assignments.length;
      const kept = `${resource} has nothing left to do on ${activity}. What was recorded there stays until you remove it again.`;
      get().setStatus(isKept ? kept : `Removed ${resource} from ${activity}.`);
    },
    editRegisterRow: (kind, id, label, change) =>
      recordEdit(label, (schedule) => changeRegisterRow(schedule, kind, id, change), `${label} of ${id}`),

    setStatus: (status, busy = false) => set({ status, busy }),
    selectActivity: (id) => set({ selectedActivity: id, selectedActivities: id === null ? new Set() : new Set([id]) }),
    setActivitySelection: (ids, focus) =>
      set(({ selectedActivity }) => ({
        selectedActivities: ids,
        selectedActivity: focus !== undefined ? focus : focusWithin(ids, selectedActivity),
      })),
    setClipboard: (clipboard) => set({ clipboard }),
    setTime: (time) => set({ time }),
    setPlaying: (playing) => set({ playing }),
    setSpeed: (speed) => set({ speed }),
    setCollapsedWbs: (collapsedWbs) => set({ collapsedWbs }),
    toggleWbs: (id) => set(({ collapsedWbs }) => ({ collapsedWbs: toggled(collapsedWbs, id) })),
    setGanttFilter: (filter) => set(({ ganttFilter }) => ({ ganttFilter: { ...ganttFilter, ...filter } })),
    setGanttTracking: (ganttTracking) => set({ ganttTracking }),
    setScheduleReport: (scheduleReport) => set({ scheduleReport }),
    setSideTab: (sideTab) => set({ sideTab }),
    setLeftTab: (leftTab) => set({ leftTab }),
    setPaths: (paths) => get().setParts({ paths }),
    setPresentation: (presentation) => set({ presentation }),
    setPathDraft: (pathDraft) => set({ pathDraft }),
    setView: (view) => set({ view }),
    setLinks: (links) => get().setParts({ links }),
    setRules: (rules) => set({ rules }),
    setProfiles: (profiles) => set({ profiles }),
    selectElements: (ids) => set((state) => ({ selectedElements: knownElements(state, ids) })),
    setSim: (settings) => set(({ sim }) => ({ sim: { ...sim, ...settings } })),
    setView3d: (sections) => set(({ view3d }) => ({ view3d: { ...view3d, ...sections } })),
    setCopies: (copies) =>
      set(({ openedAs }) => {
        const [copy] = copies;
        return { copies, openedAs: copy ? entryOf(openings, `${copy.place} ${copy.id}`, () => openedAs) : openedAs };
      }),

    setModel: (modelFileName, modelShapes, model) =>
      set((state) => {
        const { parts } = inNextIssue(state, state.modelIssue, model);
        const baseElements = model.elements;
        return {
          ...parts,
          baseElements,
          modelFileName,
          modelShapes,
          elements: applySegments(baseElements, parts.segments, parts.groups),
          selectedElements: new Set(),
          pathDraft: null,
        };
      }),
    setGroups: (groups) => {
      const { baseElements, segments, setParts } = get();
      setParts({ groups, elements: applySegments(baseElements, segments, groups) });
    },
    setParts: (parts) =>
      set((state) => ({
        ...parts,
        modelIssue: state.modelIssue && withNamesOf({ ...state, ...parts }, state.modelIssue, state.baseElements),
      })),
  };
});

sayRefusalsBy(projectStore.getState().setStatus);

/** An edited schedule with all that follows from the edit, and in the Project layout with its rows where they were. */
function settled(before: Schedule, edited: Schedule, begun = before): Schedule {
  const { inProjectLayout } = projectStore.getState();
  const parts = inProjectLayout ? null : durationsFirst(before, edited);
  if (parts) return settled(parts.planned, parts.told);
  // The Project layout has task types, by which each of its edits goes itself.
  const worked = inProjectLayout ? edited : withRestsTold(before, withWorkOverDuration(before, edited, begun));
  const progressed = withSettledProgress(before, withPacedDurations(before, worked), begun);
  // A percentage of units books these, and what is left of them may set the duration in turn.
  const paced = withManualFinishes(before, withPacedDurations(before, progressed));
  const kept = withKeptEdges(before, paced, begun);
  const marked = withWorkMarks(before, kept);
  const schedule = withList(marked, 'activities', withIdleUnmarked(marked.activities));
  if (!inProjectLayout) return schedule;
  return withKeptRows(before, withEndMilestones(before, schedule));
}

/** "originalDurationHours" as "original duration hours". */
function asWords(fieldName: string): string {
  return fieldName.replace(/[A-Z]/g, (letter) => ` ${letter.toLowerCase()}`);
}

/** A link by the Activity IDs of its ends. */
function linkName(schedule: Schedule | null, id: string): string {
  const link = schedule?.relationships.find((relationship) => relationship.id === id);
  const codeOf = (activityId: string) => schedule && findActivity(schedule.activities, activityId)?.code;
  return link ? `${codeOf(link.predecessorId) ?? '?'} → ${codeOf(link.successorId) ?? '?'}` : id;
}

function assignmentNames(schedule: Schedule, assignment: Assignment) {
  const activity = findActivity(schedule.activities, assignment.activityId);
  return { resource: assigneeOf(schedule, assignment).code, activity: activity?.code ?? '?' };
}

/** The state that belongs to a schedule when it is newly opened: nothing selected, to undo, playing or drawn. */
export function freshProject(opened: Schedule | null): Partial<ProjectStoreState> {
  const nothing = {
    selectedActivity: null,
    selectedActivities: new Set<string>(),
    past: [],
    future: [],
    playing: false,
    pathDraft: null,
  };
  if (!opened) return { schedule: null, ...nothing, scheduleDirty: false };
  const schedule = withoutEdit(opened, withMarksOfFile(withPlanOfFile(opened)));
  const time = schedule.dataDate ?? earliestStart(schedule.activities) ?? Date.now();
  const { opened: count, session } = projectStore.getState();
  return {
    schedule,
    opened: count + 1,
    openedAs: makeId('opened'),
    session: session + 1,
    time,
    ...nothing,
    collapsedWbs: new Set<string>(),
    scheduleDirty: false,
  };
}

/** The selection that comes back with a schedule; without one, the present one as far as its activities are still there. */
function selectionWithin(
  schedule: Schedule,
  { selectedActivity, selectedActivities }: ProjectStoreState,
  back: ReadonlySet<string> = new Set(),
) {
  const isThere = (id: string) => findActivity(schedule.activities, id) !== undefined;
  const again = new Set([...back].filter(isThere));
  if (again.size > 0) return { selectedActivities: again, selectedActivity: focusWithin(again, selectedActivity) };
  const remaining = new Set([...selectedActivities].filter(isThere));
  return {
    selectedActivities: remaining.size === selectedActivities.size ? selectedActivities : remaining,
    selectedActivity:
      selectedActivity === null || isThere(selectedActivity) ? selectedActivity : focusWithin(remaining, null),
  };
}

function focusWithin(ids: ReadonlySet<string>, previous: string | null): string | null {
  if (previous !== null && ids.has(previous)) return previous;
  return ids.values().next().value ?? null;
}
