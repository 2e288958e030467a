/*
 * Speaks for the main window on the channel and serves two kinds of display window, told apart by
 * whether their messages carry a `page`. Those with one follow the project source, which hands
 * over the project, then its changes, and takes their edits. Those without share one exchange of
 * whole states.
 */
import { whenGone } from '../../../platform/presence';
import { projectStore } from '../../../state/project-store';
import { ownSession } from '../../session';
import type { ChannelEnd, Connection } from './connection';
import type { DisplaySyncMessage } from './messages';
import { projectSource } from './project-source';
import { keepUnsavedEdits } from './unsaved-edits';
import { asEdit, exchangeStates, wholeState } from './whole-states';

/** The main window on the channel. It answers every display window in the way that it understands. */
export function mainWindowEnd({ post, forget }: Connection): ChannelEnd {
  // A display window that is opened from here finds its name in its own session storage.
  const session = ownSession();
  const source = projectSource(post);
  const plainPeers = new Set<string>();
  let states: ReturnType<typeof exchangeStates> | null = null;

  const joinPlain = (peer: string) => {
    plainPeers.add(peer);
    states ??= exchangeStates(asEdit, (state) => {
      // Addressed one by one, so that windows that follow the source are not sent whole states.
      for (const one of plainPeers) post({ t: 'state', state }, one);
    });
    return states;
  };
  const receivePlain = (message: DisplaySyncMessage) => {
    if (message.t === 'state') joinPlain(message.from).take(message.state);
    if (message.t !== 'hello') return;
    joinPlain(message.from).send();
    post({ t: 'snapshot', state: wholeState(projectStore.getState()) }, message.from);
  };
  const leavePlain = (peer: string) => {
    forget(peer);
    plainPeers.delete(peer);
    if (plainPeers.size > 0) return;
    states?.stop();
    states = null;
  };
  const leave = (peer: string, page: string) => {
    source.forget(page);
    // After a reload, one id can have an old and a new page here; the peer stays while either
    // follows.
    if (!source.isFollowedBy(peer)) forget(peer);
  };

  return {
    session: () => session.name,
    // Display windows wait for the end of this session as soon as they hear its name, so `held`
    // has to resolve first.
    greet: () => void session.held().then(() => post({ t: 'host-up' })),
    receive: (message) => {
      const { from, page } = message;
      if (page === undefined) receivePlain(message);
      else if (message.t === 'edit') source.take(message);
      else if (message.t === 'hello') {
        if (message.unsaved) keepUnsavedEdits(message.unsaved);
        source.welcome(page, from);
        // A window that crashes cannot say so.
        void whenGone(page).then(() => leave(from, page));
      }
    },
    onLeft: (id, page) => (page === undefined ? leavePlain(id) : leave(id, page)),
    flush: () => {
      // Changes otherwise wait for a microtask, and would then come after the goodbye.
      source.tell();
      states?.send();
    },
    stop: () => {
      source.stop();
      states?.stop();
    },
  };
}
