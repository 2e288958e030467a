import { entryOf } from '../basics/grouping';
import { readStored, readStoredText, writeStored, writeStoredText } from '../platform/local-storage';
import type { StorageBackend } from '../storage/backend';
import { configStore } from './config-store';
import { sendWindowEvent } from './window-events';

/** Settings of the whole organisation. The browser keeps its own, and a copy of those of each cloud folder that was in use. */
export const sharedSettingKeys = [
  'vantrel.eps.v1',
  'vantrel.portfolios.v1',
  'vantrel.projectcodes.v1',
  'vantrel.epsobs.v1',
  'vantrel.activitycodes.v1',
] as const;

export type SharedSettingKey = (typeof sharedSettingKeys)[number];

/** What the browser keeps a setting of a place under. One client's structure must not get into the folder of another. */
function keyAt({ place, changeShared }: StorageBackend, key: SharedSettingKey): string {
  return changeShared ? `${place} ${key}` : key;
}

/** The value as last seen. Others have written it, so its reader checks its shape. */
export function getSharedSetting(
  key: SharedSettingKey,
  fallback: unknown,
  backend = configStore.getState().backend,
): unknown {
  return readStored(keyAt(backend, key), fallback);
}

/**
 * Makes a pure change to the team's value of this moment, so that two people's additions both survive. When the cloud
 * folder cannot be reached, it fails and changes nothing.
 */
export async function changeSharedSetting(
  key: SharedSettingKey,
  fallback: unknown,
  change: (value: unknown) => unknown,
  backend = configStore.getState().backend,
): Promise<void> {
  const local = getSharedSetting(key, fallback, backend);
  const value = backend.changeShared
    ? await backend.changeShared(key, (stored) => change(stored ?? local))
    : change(local);
  showShared(backend, key, value);
}

/** Changes that are seen here and have not reached the team yet. */
interface Unsent {
  /** The value before them, for a folder that has none. */
  before: unknown;
  changes: ((value: unknown) => unknown)[];
  sending?: Promise<void> | undefined;
}

/** By what the browser keeps the setting under. */
const unsent = new Map<string, Unsent>();

/**
 * The same for what is typed: it is seen here at once, and reaches the cloud folder together with what is typed until
 * then. When that fails, it stays here and goes along with the next change.
 */
export async function changeSharedSettingAtOnce(
  key: SharedSettingKey,
  fallback: unknown,
  change: (value: unknown) => unknown,
): Promise<void> {
  const { backend } = configStore.getState();
  const before = getSharedSetting(key, fallback);
  showShared(backend, key, change(before));
  if (!backend.changeShared) return;
  const line = entryOf(unsent, keyAt(backend, key), (): Unsent => ({ before, changes: [] }));
  line.changes.push(change);
  await sendOnce(backend, key, line);
}

function sendOnce(backend: StorageBackend, key: SharedSettingKey, line: Unsent): Promise<void> {
  line.sending ??= send(backend, key, line).finally(() => {
    line.sending = undefined;
  });
  return line.sending;
}

async function send(backend: StorageBackend, key: SharedSettingKey, { before, changes }: Unsent): Promise<void> {
  let value: unknown;
  while (changes.length > 0) {
    const next = [...changes];
    value = await backend.changeShared?.(key, (stored) => next.reduce((one, make) => make(one), stored ?? before));
    changes.splice(0, next.length);
  }
  unsent.delete(keyAt(backend, key));
  showShared(backend, key, value);
}

function showShared(backend: StorageBackend, key: SharedSettingKey, value: unknown): void {
  writeStored(keyAt(backend, key), value);
  sendWindowEvent('vantrel:portfolios', key === 'vantrel.portfolios.v1' ? undefined : key);
}

/** Takes over the cloud folder's values, and gives it those that it lacks. */
export async function syncSharedSettings(backend: StorageBackend): Promise<void> {
  const { getShared, changeShared, whenSignedIn } = backend;
  if (!getShared || !changeShared) return;
  // Nobody has asked for this, so it must not bring up a sign-in window.
  await whenSignedIn?.();

  let hasPulled = false;
  try {
    for (const key of sharedSettingKeys) {
      if (configStore.getState().backend !== backend) break;
      const keptAt = keyAt(backend, key);
      const line = unsent.get(keptAt);
      if (line) {
        await sendOnce(backend, key, line);
        continue;
      }
      const textBefore = readStoredText(keptAt);
      const local = getSharedSetting(key, null, backend);
      const isOvertaken = () => readStoredText(keptAt) !== textBefore;

      let value = await getShared(key);
      if (value == null && local !== null && !isOvertaken()) {
        value = await changeShared(key, (stored) => stored ?? local).catch(() => null);
        if (value === local) continue;
      }
      if (value == null || isOvertaken()) continue;
      writeStored(keptAt, value);
      hasPulled = true;
    }
  } catch (error) {
    // A failed read says nothing of what the team has. All keys lie in one file, so the others would fail alike.
    console.warn('Shared settings not read from the cloud folder:', error);
  }
  if (hasPulled) sendWindowEvent('vantrel:portfolios', undefined);
}

/** Syncs now and whenever the backend becomes another; the result ends that. */
export function startSharedSettingsSync(): () => void {
  const { backend } = configStore.getState();
  handOverEarlier(backend);
  void syncSharedSettings(backend);
  return configStore.subscribe(({ backend }, previous) => {
    if (backend === previous.backend) return;
    sendWindowEvent('vantrel:portfolios', undefined);
    void syncSharedSettings(backend);
  });
}

const handedOverKey = 'vantrel.sharedhandedover.v1';

/**
 * Earlier builds kept the settings of a folder as the browser's own. The folder in use at the first start since takes them
 * over, as some may not have reached it yet.
 */
function handOverEarlier(backend: StorageBackend): void {
  // First of all: if this could not be noted, the next folder would get them too.
  if (readStored(handedOverKey, false) || !writeStored(handedOverKey, true)) return;
  for (const key of sharedSettingKeys) {
    const text = readStoredText(key);
    if (text !== null) writeStoredText(keyAt(backend, key), text);
  }
}
