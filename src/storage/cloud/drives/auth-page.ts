// The script of auth.html. It hands Microsoft's answer to the page that is waiting for it, and closes the window.
import { broadcastResponseToMainFrame } from '@azure/msal-browser/redirect-bridge';

const { title } = document;
// It fails when the page was opened by hand, and then nobody waits.
broadcastResponseToMainFrame().catch(() => {});
// The library has put a title of its own there.
document.title = title;
