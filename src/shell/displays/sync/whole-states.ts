import { withTablesOf } from '../../../core/merged-projects/member-sources';
import { withoutFileTables } from '../../../core/schedule/xer-source';
import { recorded } from '../../../state/history';
import { freshProject, type ProjectStoreState, projectStore } from '../../../state/project-store';
import { type SyncedState, sharedFieldKeys } from './messages';
import { fieldsOf, storeFields } from './shared-state';

/** How long edits are collected before the whole schedule is sent, which takes a while with a large one. */
const collectMs = 80;

type StateChange = Partial<ProjectStoreState>;

const stateKeys = ['schedule', ...sharedFieldKeys] as const;

/**
 * Exchanges whole states with windows that do not take changes. They are only made while there are such windows. What is
 * received is put into the store as `accept` says.
 */
export function exchangeStates(
  accept: (received: Partial<SyncedState>) => StateChange,
  post: (state: Partial<SyncedState>) => void,
) {
  let known = projectStore.getState();
  let timer: ReturnType<typeof setTimeout> | undefined;

  const send = () => {
    clearTimeout(timer);
    timer = undefined;
    const before = known;
    known = projectStore.getState();
    const changed = stateKeys.filter((key) => known[key] !== before[key]);
    if (changed.length > 0) post(wholeState(known, changed));
  };
  const stopWatching = projectStore.subscribe((state) => {
    if (timer !== undefined || stateKeys.every((key) => state[key] === known[key])) return;
    timer = setTimeout(send, state.schedule === known.schedule ? 0 : collectMs);
  });

  return {
    send,
    /** Takes what another window has, which is not sent again. */
    take: (received: Partial<SyncedState>) => {
      const state = accept(received);
      known = { ...known, ...state };
      projectStore.setState(state);
    },
    stop: () => {
      clearTimeout(timer);
      stopWatching();
    },
  };
}

export function wholeState(
  state: ProjectStoreState,
  keys: readonly (typeof stateKeys)[number][] = stateKeys,
): Partial<SyncedState> {
  const fields = fieldsOf(state, keys);
  return fields.schedule ? { ...fields, schedule: withoutFileTables(fields.schedule) } : fields;
}

/** The main window goes on with its own tables of files, and can undo what has been done elsewhere. */
export function asEdit(state: Partial<SyncedState>): StateChange {
  // Where the project is stored is for this window to say.
  const { schedule: received, copies: _, ...fields } = storeFields(state);
  const { schedule, past, scheduleDirty } = projectStore.getState();
  if (!received || received === schedule) return fields;
  if (!schedule) return { ...fields, schedule: received };
  // It comes from a window that shows the project of another main window.
  if (received.projectId !== schedule.projectId) return {};
  return {
    ...fields,
    schedule: withTablesOf(schedule, received),
    past: recorded(past, schedule, 'Edit in display window', { scheduleDirty }),
    future: [],
  };
}

/** A display window starts afresh with another project, and can undo nothing that others have built upon. */
export function asNews(state: Partial<SyncedState>): StateChange {
  const received = storeFields(state);
  const { schedule } = received;
  if (schedule === undefined) return received;
  const isSame = schedule?.projectId === projectStore.getState().schedule?.projectId;
  return isSame ? { ...received, past: [], future: [] } : { ...freshProject(schedule), ...received };
}
