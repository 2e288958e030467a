import { formatLocalDateTime } from '../../basics/dates';
import { messageOf } from '../../basics/errors';
import { makeId } from '../../basics/ids';
import type { Dashboard } from '../../core/reports/dashboard/dashboard';
import { configStore } from '../../state/config-store';
import { tellDashboardsStored } from '../../state/dashboards-stored';
import type { StorageBackend } from '../../storage/backend';
import { forgetChanges, keepChanges, personOf } from './kept-changes';
import { holdDashboards, reportsStore, sayIfClosed } from './reports-store';
import { createSaveQueue, type DashboardChange, type SaveQueue, stateMark } from './save-queue';

/** The changes of one person at one place, whatever the session in which they were made. */
interface OwnChanges {
  /** The place as this person has last signed in there. */
  backend: StorageBackend;
  queue: SaveQueue;
}

const everybodys: OwnChanges[] = [];

/** What saves the changed dashboards of a place. A change goes to where its dashboard came from, under its maker's name. */
export function changesOf(backend: StorageBackend): SaveQueue {
  const known = everybodys.find((own) => isSameOwner(own.backend, backend));
  if (known) return known.queue;
  const own: OwnChanges = { backend, queue: createSaveQueue({ ...said, save: (...change) => save(own, ...change) }) };
  everybodys.push(own);
  return own.queue;
}

function isSameOwner(one: StorageBackend, other: StorageBackend): boolean {
  return one.place === other.place && personOf(one) === personOf(other);
}

let isWatching = false;

/**
 * From now on, saves at once whenever the window is hidden or left, and keeps in this browser what may come too late.
 * What could not be saved is tried again when its maker has signed in anew. The result is for the closing of the reports.
 */
export function saveWhenLeaving(): () => void {
  if (!isWatching) {
    document.addEventListener('visibilitychange', () => document.hidden && saveAll());
    // Phones know only the second.
    for (const name of ['beforeunload', 'pagehide']) window.addEventListener(name, leave);
    configStore.subscribe(({ backend }, before) => {
      if (backend !== before.backend) void changesOf(backend).flush();
    });
  }
  isWatching = true;
  return saveAll;
}

/** After this time, a window that was to be left has stayed. */
const leavingMs = 2000;

function leave(event: Event): void {
  const unsaved = everybodys.flatMap(({ backend, queue }) =>
    [...queue.unsaved().values()].map((change) => ({ ...change, owner: backend })),
  );
  saveAll();
  // The browser then asks whether to stay.
  if (!keepChanges(unsaved)) event.preventDefault();
  // Otherwise the next window would take for lost what this one has saved meanwhile.
  setTimeout(() => forgetChanges(unsaved), leavingMs);
}

function saveAll(): void {
  const { backend: inUse } = configStore.getState();
  for (const { backend, queue } of everybodys) {
    const hasSuccessor = backend.place === inUse.place && !isSameOwner(backend, inUse);
    if (!hasSuccessor) void queue.flush();
  }
}

async function save(own: OwnChanges, dashboard: Dashboard, { over }: DashboardChange, isLate: boolean): Promise<void> {
  const { backend: inUse } = configStore.getState();
  if (isSameOwner(own.backend, inUse)) own.backend = inUse;
  const { backend } = own;
  const stored = isLate ? await backend.getDashboard(dashboard.id) : null;
  if (stored && !over.map(stateMark).includes(stateMark(stored))) keepBeside(stored, own);
  else await backend.saveDashboard(dashboard);
}

/** Leaves a dashboard as others have stored it, and makes another one of the changes that would have undone theirs. */
function keepBeside(stored: Dashboard, { backend, queue }: OwnChanges): void {
  const { id } = stored;
  const change = queue.unsaved().get(id);
  if (!change) return;
  void queue.drop(id);
  const { dashboard, at, over } = change;
  const maker = backend.user ? ` by ${backend.user.name || backend.user.email}` : '';
  const copy = {
    ...dashboard,
    id: makeId('dash'),
    name: `${dashboard.name} (changes${maker}, ${formatLocalDateTime(at)})`,
  };
  // Nobody needs a copy of what has been taken back, or was only chosen in slicers.
  const copies = stateMark(over[0]) === stateMark(dashboard) ? [] : [copy];
  for (const one of copies) queue.put(one);

  const { backend: shownPlace, shownId, unsaved } = reportsStore.getState();
  if (unsaved?.id === id) reportsStore.setState({ unsaved: null });
  if (shownPlace && isSameOwner(shownPlace, backend)) {
    const isOther = (one: Dashboard) => one.id !== id;
    holdDashboards((held) => [...held.filter(isOther), stored, ...copies], shownId === id ? copies[0]?.id : undefined);
  }
  if (copies.length === 0) return;
  const text =
    `“${stored.name}” has been changed elsewhere since. Your changes, which could not be saved in time, are beside it ` +
    `as “${copy.name}”.`;
  reportsStore.setState(({ copies }) => ({ copies: [...copies, text] }));
  sayIfClosed(text);
}

const said = {
  onSaved: ({ id, name }: Dashboard) => {
    tellDashboardsStored();
    if (reportsStore.getState().unsaved?.id !== id) return;
    reportsStore.setState({ unsaved: null });
    sayIfClosed(`“${name}” has been saved after all.`);
  },
  onFailure: ({ id, name }: Dashboard, error: unknown) => {
    const text = `“${name}” could not be saved: ${messageOf(error)}`;
    reportsStore.setState({ unsaved: { id, text } });
    sayIfClosed(text);
  },
};
