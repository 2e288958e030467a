import { makeId } from '../../../basics/ids';
import { holdPresence, onceGone } from '../../../platform/presence';
import { projectStore } from '../../../state/project-store';
import type { ChannelEnd, Connection } from './connection';
import { projectSource } from './project-source';
import { presenceOf, rememberSession } from './session';
import { keepUnsavedEdits } from './unsaved-edits';
import { exchangeStates, wholeState } from './whole-states';

/** The main window on the channel. It answers every display window in the way that it understands. */
export function mainWindowEnd({ post, forget }: Connection): ChannelEnd {
  const session = makeId('main');
  // A display window that is opened from here finds it in its own session storage.
  rememberSession(session);
  const presence = holdPresence(presenceOf(session));
  const source = projectSource(post);
  const plainPeers = new Set<string>();
  const pages = new Map<string, string>();
  let states: ReturnType<typeof exchangeStates> | null = null;

  const joinPlain = (peer: string) => {
    plainPeers.add(peer);
    states ??= exchangeStates(true, (state) => {
      for (const one of plainPeers) post({ t: 'state', state }, one);
    });
    return states;
  };
  const join = (peer: string, page: string) => {
    pages.set(peer, page);
    // A window that crashes cannot say so. It may have been loaded again by the time that this is known.
    onceGone(presenceOf(page), () => pages.get(peer) === page && forget(peer));
    source.welcome(peer);
  };

  return {
    session: () => session,
    greet: () => void presence.isHeld.then(() => post({ t: 'host-up' })),
    receive: (message) => {
      const { from } = message;
      if (message.t === 'edit') source.take(message);
      else if (message.t === 'state') joinPlain(from).take(message.state);
      else if (message.t === 'hello' && message.page !== undefined) {
        if (message.unsaved) keepUnsavedEdits(message.unsaved);
        join(from, message.page);
      } else if (message.t === 'hello') {
        joinPlain(from).send();
        post({ t: 'snapshot', state: wholeState(projectStore.getState()) }, from);
      }
    },
    onForgotten: (id) => {
      source.forget(id);
      pages.delete(id);
      plainPeers.delete(id);
      if (plainPeers.size > 0) return;
      states?.stop();
      states = null;
    },
    flush: () => {
      source.tell();
      states?.send();
    },
    stop: () => {
      source.stop();
      states?.stop();
      presence.letGo();
    },
  };
}
