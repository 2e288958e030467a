import { entryOf } from '../../../basics/grouping';
import { withProgress } from '../../../basics/texts';
import { type ScheduleDifference, withDifference } from '../../../core/schedule/difference';
import type { Schedule } from '../../../core/schedule/schedule';
import { historyAfterRun } from '../../../state/history';
import { freshProject, type ProjectStoreState, projectStore } from '../../../state/project-store';
import { workIn } from '../../../state/unsaved-work';
import type { ChangeMessage, MessageBody, SharedChange, UnsavedEdits } from './messages';
import { changeBetween, storeFields, watchProject } from './shared-state';

type Message<Kind extends ChangeMessage['t']> = Extract<ChangeMessage, { t: Kind }>;

/** What has been done here and the main window has not taken yet. */
interface SentEdit {
  change: SharedChange;
  /** The project before and after it. */
  before: Schedule;
  after: Schedule;
}

/**
 * Keeps a display window in step with its main window. What is done here shows at once, and lies on top of the project as
 * the main window has it until that has taken it. What comes from there in between goes beneath.
 */
export function projectCopy(page: string, post: (message: MessageBody) => void) {
  /** A main window has handed its project over, and goes on telling of it. */
  let isFollowing = false;
  /** The project that is here; null while one is on its way. */
  let project: number | null = null;
  /** What the main window has, as far as it has been heard of. */
  let shared: Schedule | null = null;
  let heard = 0;
  let sent: SentEdit[] = [];
  let step = 0;
  /** The state of the store as it has been received or sent. */
  let known = projectStore.getState();
  let parts = new Map<string, Map<keyof Schedule, unknown[]>>();
  /** What the main window would lose if it ended now. */
  let unsaved: [count: number, edit: ScheduleDifference][] = [];
  let lost: UnsavedEdits | undefined;

  const take = (state: Partial<ProjectStoreState>) => {
    known = { ...known, ...state };
    projectStore.setState(state);
  };

  const send = () => {
    const before = known;
    known = projectStore.getState();
    if (project === null || !before.schedule || !known.schedule) return;
    const change = changeBetween(before, known);
    if (!change) return;
    if (change.schedule) {
      change.fields.scheduleDirty = known.scheduleDirty;
      // Keys typed into one field are one step. A run is one too, though it leaves the history alone.
      if (known.past !== before.past || change.fields.scheduleReport) step++;
    }
    sent.push({ change, before: before.schedule, after: known.schedule });
    const isRun = workIn(before.schedule) === workIn(known.schedule);
    post({ t: 'edit', project, heard, step, change, isRun });
  };

  const takePart = ({ transfer, project: next, list, records, share }: Message<'part'>) => {
    if (next !== project) leaveProject();
    const lists = entryOf(parts, transfer, () => new Map<keyof Schedule, unknown[]>());
    entryOf(lists, list, () => []).push(...records);
    projectStore.getState().setStatus(withProgress('Receiving the project…', share), true);
  };

  const takeProject = ({ transfer, project: next, schedule: rest, since, fields, count }: Message<'project'>) => {
    const lists = parts.get(transfer) ?? [];
    parts = new Map();
    const whole = rest && { ...rest, ...Object.fromEntries(lists) };
    const schedule = whole && since ? withDifference(whole, since) : whole;
    take({ ...freshProject(schedule), ...storeFields(fields), status: '', busy: false });
    isFollowing = true;
    project = next;
    shared = schedule;
    heard = count;
    sent = [];
    unsaved = [];
    if (schedule) lost = undefined;
  };

  const takeChange = ({ project: changed, count, by, change, isRun }: Message<'change'>) => {
    if (changed !== project) return;
    heard = count;
    if (change.schedule) unsaved.push([count, change.schedule]);
    const own = by === page && sent.shift();
    if (own) return confirm(own, change);
    // From here on, all that has been done here is among what has been sent.
    send();
    const state: Partial<ProjectStoreState> = storeFields(change.fields);
    for (const edit of sent) {
      for (const key of Object.keys(edit.change.fields) as (keyof ProjectStoreState)[]) delete state[key];
    }
    if (change.schedule && shared) {
      shared = withDifference(shared, change.schedule);
      const schedule = onTopOf(shared);
      // Undoing an edit of before would take back what others have done since, unless that was a mere run.
      const history = isRun ? historyAfterRun(known, schedule) : { past: [], future: [] };
      Object.assign(state, { schedule, ...history });
    }
    take(state);
  };

  /** The project with all that has been sent made in it anew. */
  const onTopOf = (base: Schedule): Schedule => {
    let schedule = base;
    sent = sent.map(({ change }) => {
      const before = schedule;
      if (change.schedule) schedule = withDifference(schedule, change.schedule);
      return { change, before, after: schedule };
    });
    return schedule;
  };

  /** The main window has taken the oldest of the edits that have been sent to it. */
  const confirm = (edit: SentEdit, { fields, schedule }: SharedChange) => {
    if (schedule && shared) shared = edit.before === shared ? edit.after : withDifference(shared, schedule);
    const { scheduleDirty } = fields;
    if (scheduleDirty !== undefined && sent.length === 0) take({ scheduleDirty });
  };

  /** Keeps what the main window of a session has lost by ending. */
  const leaveHost = (session: string | undefined) => {
    send();
    const edits = [...unsaved.map(([, edit]) => edit), ...sent.flatMap(({ change }) => change.schedule ?? [])];
    if (shared && edits.length > 0) lost = { session, projectId: shared.projectId, edits };
    isFollowing = false;
    parts = new Map();
    leaveProject();
    // It may tell of a project that is no longer on its way.
    projectStore.getState().setStatus('');
  };

  const leaveProject = () => {
    if (project === null) return;
    project = null;
    shared = null;
    sent = [];
    unsaved = [];
    take(freshProject(null));
  };

  return {
    isFollowing: () => isFollowing,
    lost: () => lost,
    takePart,
    takeProject,
    takeChange,
    takeAutosaved: (count: number) => {
      unsaved = unsaved.filter(([later]) => later > count);
    },
    send,
    leaveHost,
    stop: watchProject(send),
  };
}
