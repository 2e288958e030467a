import type { DisplaySyncMessage, MessageBody } from './messages';

/** What both kinds of window have on the channel. */
export interface Connection {
  /** Sends a message to all windows, or to one. */
  post: (message: MessageBody, to?: string) => void;
  /** Forgets another window. */
  forget: (id: string) => void;
}

/** What one kind of window does on the channel. */
export interface ChannelEnd {
  /** Names a display window, see the messages. */
  page?: string;
  /** Names the main window that it is or belongs to; undefined while it belongs to none, or to one without a name. */
  session: () => string | undefined;
  /** Tells the others that this window is there. */
  greet: () => void;
  receive: (message: DisplaySyncMessage) => void;
  /** Another window has ended, or turned to another main window. */
  onLeft: (id: string, page: string | undefined) => void;
  /** Sends at once what has been changed. */
  flush: () => void;
  stop: () => void;
}
