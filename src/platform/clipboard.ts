/** One thing in several formats, from which each application takes the one that it knows best. */
export type ClipboardContents = Readonly<Record<string, string>>;

/** Puts a text on the system's clipboard; tells whether the browser allowed it. */
export async function writeClipboardText(text: string): Promise<boolean> {
  try {
    await navigator.clipboard.writeText(text);
    return true;
  } catch {
    return writeThroughCopyEvent({ 'text/plain': text });
  }
}

/** The text on the system's clipboard; null when the browser or the user does not allow it to be read. */
export async function readClipboardText(): Promise<string | null> {
  try {
    return await navigator.clipboard.readText();
  } catch {
    return null;
  }
}

/**
 * Puts contents on the system's clipboard by a copy event of their own, while a click or a key is being answered. It is the
 * only way for formats that browsers do not know, and for a page that is served without HTTPS.
 */
export function writeThroughCopyEvent(contents: ClipboardContents): boolean {
  let isWritten = false;
  const write = (event: ClipboardEvent) => {
    event.preventDefault();
    event.stopPropagation();
    isWritten = event.clipboardData !== null && putInto(event.clipboardData, contents);
  };
  window.addEventListener('copy', write, { capture: true });
  document.execCommand('copy');
  window.removeEventListener('copy', write, { capture: true });
  return isWritten;
}

/** Puts contents on the clipboard that a copy event gives. */
export function putInto(clipboard: DataTransfer, contents: ClipboardContents): true {
  for (const [format, text] of Object.entries(contents)) clipboard.setData(format, text);
  return true;
}
