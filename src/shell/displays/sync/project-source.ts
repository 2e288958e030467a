import { makeId } from '../../../basics/ids';
import type { Steps } from '../../../basics/steps';
import { wantsNoRun } from '../../../core/engine/run-inputs';
import { withTablesOf } from '../../../core/merged-projects/member-sources';
import { withDifference } from '../../../core/schedule/difference';
import type { Schedule } from '../../../core/schedule/schedule';
import { withoutFileTables } from '../../../core/schedule/xer-source';
import { autosaveStore } from '../../../state/autosave-store';
import { historyAfterRun, recorded } from '../../../state/history';
import { type ProjectStoreState, projectStore } from '../../../state/project-store';
import { withoutEdit, workIn } from '../../../state/unsaved-work';
import { runInSteps } from '../../../ui/timing';
import type { Connection } from './connection';
import { type DisplaySyncMessage, type SharedChange, sharedFieldKeys } from './messages';
import { changeBetween, fieldsOf, scheduleChange, storeFields, watchProject } from './shared-state';

type Edit = Extract<DisplaySyncMessage, { t: 'edit' }>;

/**
 * Gives the project to display windows that take changes. The main window alone decides in which order things have
 * happened: what is done in a display window becomes part of the project here, and only then do the others hear of it.
 */
export function projectSource(post: Connection['post']) {
  /** The pages of display windows, each with the id of its window. */
  const followers = new Map<string, string>();
  /** The project as the followers know it. */
  let told = projectStore.getState();
  /** How many changes they have heard of. */
  let count = 0;
  /** The count at the last edit that each page has made; without a name, this window. */
  const lastEdits = new Map<string | undefined, number>();
  /** The count that belongs to each state of the project. */
  const countAt = new WeakMap<Schedule, number>();

  const isSameProject = (one: ProjectStoreState, other: ProjectStoreState) =>
    one.opened === other.opened && !one.schedule === !other.schedule;

  const tell = () => {
    const before = told;
    told = projectStore.getState();
    if (followers.size === 0) return;
    if (!isSameProject(before, told)) return handOver();
    const change = changeBetween(before, told);
    if (!change) return;
    // What is amended does not change the work either, but has no report.
    const isRun = change.fields.scheduleReport !== undefined && workIn(before.schedule!) === workIn(told.schedule!);
    tellChange(change, isRun);
  };

  const tellChange = (change: SharedChange, isRun = false, by?: string) => {
    count++;
    if (told.schedule) countAt.set(told.schedule, count);
    if (change.schedule) lastEdits.set(by, count);
    post({ t: 'change', project: told.opened, count, by, change, isRun });
  };

  /** Sends the whole project to one page, or to all that follow it. */
  const handOver = (to?: string) => void runInSteps(partsFor(to));

  function* partsFor(to: string | undefined): Steps {
    const first = told;
    const { opened: project } = first;
    const transfer = makeId('transfer');
    const schedule = first.schedule && withoutFileTables(first.schedule);
    const lists = schedule ? longLists(schedule) : [];
    const total = lists.reduce((sum, [, list]) => sum + list.length, 0);
    let sent = 0;
    for (const [list, all] of lists) {
      for (let from = 0; from < all.length; from += partLength) {
        const records = all.slice(from, from + partLength);
        sent += records.length;
        post({ t: 'part', transfer, project, list, records, share: sent / total }, to);
        yield sent / total;
        if (to !== undefined && !followers.has(to)) return;
        // Whoever follows already gets the next project anyway.
        if (!isSameProject(first, projectStore.getState())) return to === undefined ? undefined : handOver(to);
      }
    }
    tell();
    const since = scheduleChange(first.schedule, told.schedule);
    const rest = schedule && { ...schedule, ...Object.fromEntries(lists.map(([list]) => [list, []])) };
    post(
      { t: 'project', transfer, project, schedule: rest, since, fields: fieldsOf(told, sharedFieldKeys), count },
      to,
    );
  }

  const take = ({ page, project, heard, step, change, isRun }: Edit) => {
    tell();
    const { schedule, opened, past, scheduleDirty } = told;
    // It was meant for a project that has been closed meanwhile.
    if (project !== opened || !schedule) return;
    const edited = change.schedule ? withTablesOf(schedule, withDifference(schedule, change.schedule)) : schedule;
    if (isRun) withoutEdit(schedule, edited);
    // Where the project is stored is for this window to say.
    const { copies: _, ...fields } = storeFields(change.fields);
    // A run over there did not know what others have edited since, nor did theirs know what has been edited there.
    const isRaced = [...lastEdits].some(([by, last]) => by !== page && last > heard);
    if (isRaced && (scheduleDirty || !wantsNoRun(schedule, edited))) fields.scheduleDirty = true;
    // What is one undo step there, such as a typed name, is one here.
    const field = `${page} ${step}`;
    const isSameStep = past.at(-1)?.field === field;
    const marks = { field, scheduleDirty: told.scheduleDirty };
    const history = isRun
      ? historyAfterRun(told, edited)
      : { past: isSameStep ? past : recorded(past, schedule, 'Edit in display window', marks), future: [] };
    const taken = {
      ...fields,
      schedule: edited,
      ...(change.schedule && history),
      ...(isRun && history.past && { status: 'Scheduled in a display window. The levelling was taken back.' }),
    };
    told = { ...told, ...taken };
    projectStore.setState(taken);
    tellChange({ fields, schedule: change.schedule }, isRun, page);
  };

  const stopWatching = watchProject(tell);
  const stopWatchingSaves = autosaveStore.subscribe(({ autosaved }, before) => {
    const saved = autosaved !== before.autosaved && autosaved?.deref();
    const savedCount = saved && countAt.get(saved);
    if (savedCount) post({ t: 'autosaved', count: savedCount });
  });

  return {
    welcome: (page: string, id: string) => {
      tell();
      followers.set(page, id);
      handOver(page);
    },
    forget: (page: string) => followers.delete(page),
    isFollowedBy: (id: string) => [...followers.values()].includes(id),
    take,
    tell,
    stop: () => {
      stopWatching();
      stopWatchingSaves();
    },
  };
}

/** So many records are copied without a pause that anybody notices. */
const partLength = 1000;

function longLists(schedule: Schedule): [keyof Schedule, unknown[]][] {
  const isLong = ([, value]: [string, unknown]) => Array.isArray(value) && value.length > partLength;
  return Object.entries(schedule).filter(isLong) as [keyof Schedule, unknown[]][];
}
