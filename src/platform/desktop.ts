/** A file that the operating system opens with the desktop host. */
export interface DeliveredFile {
  name: string;
  bytes: Uint8Array<ArrayBuffer>;
}

/** What the desktop host puts on the page; absent in a browser. */
interface DesktopBridge {
  onOpenFile?: (deliver: (file: DeliveredFile) => void) => (() => void) | undefined;
}

/** Has the files delivered that the desktop host is to open; the result ends that. */
export function onDesktopFile(deliver: (file: DeliveredFile) => void): () => void {
  const bridge = (globalThis as { vantrelDesktop?: DesktopBridge }).vantrelDesktop;
  return bridge?.onOpenFile?.(deliver) ?? (() => {});
}
