// Runs before the application, under `npm run dev` and in browser tests. It is no part of what is built.
import { desktopHost } from './desktop-host';

/** What the address asks for, as in "?stand-in=desktop". */
const wanted = new URLSearchParams(location.search).get('stand-in')?.split(',') ?? [];

if (wanted.includes('desktop')) Object.assign(window, { vantrelDesktop: desktopHost() });
