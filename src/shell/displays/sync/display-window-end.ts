import { makeId } from '../../../basics/ids';
import { displayRouteFromHash } from '../../../platform/address';
import { holdPresence, whenGone } from '../../../platform/presence';
import { rememberedSession, rememberSession } from '../../session';
import type { ChannelEnd, Connection } from './connection';
import { type DisplaySyncMessage, hostId } from './messages';
import { projectCopy } from './project-copy';
import { asNews, exchangeStates } from './whole-states';

/** A display window on the channel. It belongs to one main window until that ends, and then to the next that starts. */
export function displayWindowEnd({ post, forget }: Connection, view: string): ChannelEnd {
  const page = makeId('display');
  const presence = holdPresence(page);
  const copy = projectCopy(page, post);
  let session = rememberedSession();
  /** With a main window that does not take changes. */
  let states: ReturnType<typeof exchangeStates> | null = null;
  let reminder: ReturnType<typeof setTimeout> | undefined;

  const shownView = () => displayRouteFromHash()?.view ?? view;
  const greet = (patienceMs = 3000) =>
    void presence.then(() => {
      post({ t: 'hello', view: shownView(), unsaved: copy.lost() });
      greetAgainAfter(patienceMs);
    });
  /** Browsers lose a message now and then while other windows open. A main window that is busy answers later. */
  const greetAgainAfter = (ms: number) => {
    clearTimeout(reminder);
    reminder = setTimeout(() => session !== undefined && !copy.isFollowing() && greet(ms * 2), ms);
  };
  const tellBounds = () => {
    const { screenX: x, screenY: y, outerWidth: w, outerHeight: h } = window;
    post({ t: 'bounds', view: shownView(), choices: displayRouteFromHash()?.choices, x, y, w, h });
  };

  const belongTo = (host: string) => {
    if (session === host) return;
    session = host;
    rememberSession(host);
    void waitForEnd(host);
  };
  const waitForEnd = async (host: string) => {
    await whenGone(host);
    if (session !== host) return;
    const hasMet = copy.isFollowing();
    leave();
    // It had ended before this window was loaded. Any other may be meant.
    if (!hasMet) greet();
  };
  const leave = () => {
    copy.leaveHost(session);
    session = undefined;
    states?.stop();
    states = null;
  };
  if (session !== undefined) void waitForEnd(session);

  const takeState = (message: Extract<DisplaySyncMessage, { t: 'snapshot' | 'state' }>) => {
    // Other display windows speak to the main window, and it to all.
    if (message.from !== hostId || session !== undefined) return;
    states ??= exchangeStates(asNews, (state) => post({ t: 'state', state }));
    states.take(message.state);
  };

  return {
    page,
    session: () => session,
    greet,
    receive: (message) => {
      switch (message.t) {
        case 'host-up':
          if (message.session !== undefined) belongTo(message.session);
          return greet();
        case 'snapshot':
        case 'state':
          return takeState(message);
        case 'part':
        case 'project': {
          // What goes to all is for those that have been following.
          if (message.to === undefined && !copy.isFollowing()) return;
          const isFound = session === undefined;
          belongTo(message.session!);
          // Other main windows that had been asked hear by this where it belongs.
          if (isFound) tellBounds();
          greetAgainAfter(10_000);
          return message.t === 'part' ? copy.takePart(message) : copy.takeProject(message);
        }
        case 'change':
          return copy.takeChange(message);
        case 'autosaved':
          return copy.takeAutosaved(message.count);
        case 'bounds?':
          return tellBounds();
        case 'close':
          return window.close();
        case 'focus':
          return window.focus();
      }
    },
    onLeft: (id) => {
      forget(id);
      if (id === hostId) leave();
    },
    flush: () => {
      copy.send();
      states?.send();
    },
    stop: () => {
      session = undefined;
      clearTimeout(reminder);
      copy.stop();
      states?.stop();
      void presence.then((letGo) => letGo());
    },
  };
}
