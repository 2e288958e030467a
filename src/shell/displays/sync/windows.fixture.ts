import { vi } from 'vitest';
import { delayMs } from '../../../ui/timing';
import type { DisplaySyncMessage, MessageBody } from './messages';

/** A broadcast channel whose messages wait until they are delivered, each window's in the order of their sending. */
class SlowChannel {
  static open: SlowChannel[] = [];
  waiting: unknown[] = [];
  onmessage: ((event: { data: unknown }) => void) | null = null;

  constructor() {
    SlowChannel.open.push(this);
  }
  postMessage(message: unknown): void {
    if (!SlowChannel.open.includes(this)) return;
    for (const other of SlowChannel.open) if (other !== this) other.waiting.push(structuredClone(message));
  }
  close(): void {
    SlowChannel.open = SlowChannel.open.filter((one) => one !== this);
  }
}

/** Each lock with what the last that asked for it does while it has it. */
const locks = new Map<string, Promise<unknown>>();

export function closeAllWindows(): void {
  SlowChannel.open = [];
  locks.clear();
  vi.unstubAllGlobals();
}

/** A window of the application, with stores of its own. */
export async function openWindow(displayId?: string, openedBy?: { session: string | null }) {
  const kept = { session: openedBy?.session ?? null };
  const page = new EventTarget();
  let letGo = () => {};
  const isGone = new Promise<void>((resolve) => {
    letGo = resolve;
  });
  const request = (name: string, ...rest: unknown[]) => {
    const action = rest.at(-1) as () => unknown;
    const turn = Promise.resolve(locks.get(name)).then(() => Promise.race([action(), isGone]));
    locks.set(name, turn);
    return turn;
  };
  vi.stubGlobal('BroadcastChannel', SlowChannel);
  vi.stubGlobal('navigator', { locks: { request } });
  vi.stubGlobal('window', page);
  vi.stubGlobal('sessionStorage', {
    getItem: () => kept.session,
    setItem: (_: string, session: string) => {
      kept.session = session;
    },
  });
  vi.resetModules();
  const { startDisplaySync } = await import('./display-sync');
  const { projectStore } = await import('../../../state/project-store');
  const work = await import('../../../state/unsaved-work');
  const { withUnsavedEdits } = await import('./unsaved-edits');
  const { ownSession } = await import('../../session');
  const sessionName = () => ownSession().name;
  const sync = startDisplaySync(displayId ? { host: false, id: displayId, view: 'gantt' } : { host: true })!;
  const channel = SlowChannel.open.at(-1)!;
  const crash = () => {
    channel.close();
    letGo();
  };
  return {
    ...kept,
    sync,
    page,
    crash,
    work,
    withUnsavedEdits,
    sessionName,
    project: projectStore.getState,
    store: projectStore,
  };
}

/** A window that knows only whole states. It keeps what it hears. */
export function openPlainWindow(id: string) {
  const channel = new SlowChannel();
  const heard: DisplaySyncMessage[] = [];
  channel.onmessage = ({ data }) => {
    const message = data as DisplaySyncMessage;
    if (message.to === undefined || message.to === id) heard.push(message);
  };
  return { heard, post: (message: MessageBody) => channel.postMessage({ from: id, ...message }) };
}

const settled = () => new Promise((resolve) => setImmediate(resolve));

/** Delivers one waiting message, that of the window which is picked. False when none waits. */
export async function deliverOne(pick = (count: number) => count - 1): Promise<boolean> {
  await settled();
  const addressees = SlowChannel.open.filter(({ waiting }) => waiting.length > 0);
  const one = addressees[pick(addressees.length)];
  one?.onmessage?.({ data: one.waiting.shift() });
  return one !== undefined;
}

/** Loses what is on its way, as browsers do now and then while a window opens. */
export async function loseAll(): Promise<void> {
  await settled();
  for (const channel of SlowChannel.open) channel.waiting = [];
}

export async function deliverAll(): Promise<void> {
  do {
    while (await deliverOne());
    // A long project is sent in parts, with pauses on a busy machine.
    await delayMs(0);
  } while (SlowChannel.open.some(({ waiting }) => waiting.length > 0));
}
