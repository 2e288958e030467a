/** Puts a text on the system's clipboard; tells whether the browser allowed it. */
export async function writeClipboardText(text: string): Promise<boolean> {
  try {
    await navigator.clipboard.writeText(text);
    return true;
  } catch {
    return writeThroughCopyEvent(text);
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

/** The only way for a page that is served without HTTPS. */
function writeThroughCopyEvent(text: string): boolean {
  let isWritten = false;
  const write = (event: ClipboardEvent) => {
    event.preventDefault();
    event.stopPropagation();
    event.clipboardData?.setData('text/plain', text);
    isWritten = true;
  };
  window.addEventListener('copy', write, { capture: true });
  document.execCommand('copy');
  window.removeEventListener('copy', write, { capture: true });
  return isWritten;
}
