import { messageOf } from '../basics/errors';

/** A file that the operating system opens with the desktop host. */
export interface DeliveredFile {
  name: string;
  bytes: Uint8Array<ArrayBuffer>;
}

/** What the desktop host puts on the page as `vantrelDesktop`. */
export interface DesktopBridge {
  /** Runs an operation on the host's database, mail account or P6 connections. */
  invoke?: (operation: string, ...values: unknown[]) => Promise<unknown>;
  /** An access token to a cloud drive: "token" gives a stored one, "signIn" asks the user in the system's browser. */
  oauth?: (
    command: 'token' | 'signIn',
    client: { provider: 'gdrive' | 'onedrive'; clientId: string; clientSecret?: string | null },
  ) => Promise<{ access_token?: string; expires_in?: number } | null>;
  info?: () => Promise<{ dbFile: string }>;
  onOpenFile?: (deliver: (file: DeliveredFile) => void) => (() => void) | undefined;
}

/** The bridge to the desktop host; absent in a browser. */
export function desktopBridge(): DesktopBridge | undefined {
  return (globalThis as { vantrelDesktop?: DesktopBridge }).vantrelDesktop;
}

/** Whether the page runs inside the desktop host. */
export function hasDesktopBridge(): boolean {
  return desktopBridge()?.invoke !== undefined;
}

/** Has the files delivered that the desktop host is to open; the result ends that. */
export function onDesktopFile(deliver: (file: DeliveredFile) => void): () => void {
  return desktopBridge()?.onOpenFile?.(deliver) ?? (() => {});
}

/** What the bridge puts before the host's own sentence. */
const desktopErrorPrefix = /^Error invoking remote method '[^']*': (Error: )?/;

/** What a call over the bridge has thrown, as the host's own sentence. */
export function hostFailure(error: unknown): Error {
  return new Error(messageOf(error).replace(desktopErrorPrefix, ''));
}
