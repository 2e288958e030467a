import { isNativeShell } from './device';

interface PrintPlugin {
  print: (options: { name: string }) => Promise<void>;
}

/** The print screen of the phone is given up on after this time. */
const printScreenMs = 120_000;

/** Prints the page; false when printing is not available. */
export async function printPage(title = document.title || 'Vantrel 4D'): Promise<boolean> {
  if (!isNativeShell()) {
    await printInBrowser(title);
    return true;
  }
  try {
    const { registerPlugin } = await import('@capacitor/core');
    await registerPlugin<PrintPlugin>('VantrelPrint').print({ name: title });
  } catch {
    window.alert(
      'Printing needs Vantrel 4D 0.9 or later for Android. Meanwhile use File › Export to Excel, Publish Layout as HTML or Export (XER) and share the file.',
    );
    return false;
  }
  await backFromPrintScreen();
  return true;
}

/** Resolves when the browser's dialog is closed. Most browsers stay in `print` until then; those on phones do not. */
async function printInBrowser(title: string): Promise<void> {
  const watching = new AbortController();
  const { signal } = watching;
  const { title: usualTitle } = document;
  let timer = 0;
  try {
    // It is proposed as the name of a PDF file.
    document.title = title;
    await new Promise<void>((resolve) => {
      let isOpen = false;
      window.addEventListener('beforeprint', () => (isOpen = true), { signal });
      window.addEventListener('afterprint', () => resolve(), { signal });
      timer = window.setTimeout(resolve, printScreenMs);
      window.print();
      if (!isOpen) resolve();
    });
  } finally {
    clearTimeout(timer);
    watching.abort();
    document.title = usualTitle;
  }
}

/** Resolves when the user has left for the system's print screen and is back. */
function backFromPrintScreen(): Promise<void> {
  return new Promise((resolve) => {
    const watching = new AbortController();
    const { signal } = watching;
    let hasLeft = document.hidden;
    const finish = () => {
      clearTimeout(timer);
      watching.abort();
      resolve();
    };
    const leave = () => {
      hasLeft = true;
    };
    const comeBack = () => {
      if (hasLeft) finish();
    };
    const timer = setTimeout(finish, printScreenMs);
    document.addEventListener('visibilitychange', () => (document.hidden ? leave() : comeBack()), { signal });
    window.addEventListener('blur', leave, { signal });
    window.addEventListener('focus', comeBack, { signal });
  });
}
