import type { Connection } from './connection';
import { displayWindowEnd } from './display-window-end';
import { mainWindowEnd } from './main-window-end';
import { type DisplaySyncMessage, hostId, type MessageBody, syncChannelName } from './messages';

type DisplaySyncOptions = { host: true } | { host: false; id: string; view: string };
type Listener = (message: DisplaySyncMessage) => void;

interface DisplaySyncHandle {
  id: string;
  /** The other windows with the view that each shows, which is empty when unknown. */
  peers: ReadonlyMap<string, string>;
  post: (message: MessageBody) => void;
  /** Hands on every message that this window takes; the result removes the listener. */
  on: (listener: Listener) => () => void;
  stop: () => void;
}

let activeDisplaySync: DisplaySyncHandle | null = null;

export function getDisplaySync(): DisplaySyncHandle | null {
  return activeDisplaySync;
}

/**
 * Keeps this window in step with the others that show its project. Null where the browser has no broadcast channels: the
 * window then works alone.
 */
export function startDisplaySync(options: DisplaySyncOptions): DisplaySyncHandle | null {
  if (activeDisplaySync) return activeDisplaySync;
  if (!('BroadcastChannel' in globalThis)) return null;
  const id = options.host ? hostId : options.id;
  const channel = new BroadcastChannel(syncChannelName);
  const listening = new AbortController();
  const listeners = new Set<Listener>();
  const peers = new Map<string, string>();

  const post: Connection['post'] = (message, to) => {
    if (listening.signal.aborted) return;
    const head = { from: id, page: end.page, to, session: end.session() };
    channel.postMessage({ ...message, ...head } satisfies DisplaySyncMessage);
  };
  const connection = { post, forget: (peer: string) => peers.delete(peer) };
  const end = options.host ? mainWindowEnd(connection) : displayWindowEnd(connection, options.view);

  channel.onmessage = ({ data }: MessageEvent<DisplaySyncMessage | null>) => {
    if (!data || data.from === id || ![undefined, id, end.page].includes(data.to)) return;
    const { from, page } = data;
    const session = end.session();
    // It belongs to another main window, maybe since a moment ago.
    if (session !== undefined && data.session !== undefined && data.session !== session) {
      return options.host ? end.onLeft(from, page) : undefined;
    }
    if (data.t === 'bye') end.onLeft(from, page);
    else {
      peers.set(from, 'view' in data ? data.view : (peers.get(from) ?? ''));
      end.receive(data);
    }
    for (const listener of [...listeners]) listener(data);
  };
  const sayGoodbye = () => {
    end.flush();
    post({ t: 'bye' });
  };
  const { signal } = listening;
  window.addEventListener('pagehide', sayGoodbye, { signal });
  // The browser may bring a page back as it was left.
  window.addEventListener('pageshow', ({ persisted }) => persisted && end.greet(), { signal });
  end.greet();

  activeDisplaySync = {
    id,
    peers,
    post,
    on: (listener) => {
      listeners.add(listener);
      return () => {
        listeners.delete(listener);
      };
    },
    stop: () => {
      sayGoodbye();
      listening.abort();
      end.stop();
      channel.close();
      activeDisplaySync = null;
    },
  };
  return activeDisplaySync;
}
