// Runs before the application, under `npm run dev` and in browser tests. It is no part of what is built.
import { desktopHost } from './desktop-host';
import { standInForDrives } from './drives/in-browser';

const query = new URLSearchParams(location.search);

/** What the address asks for, as in "?stand-in=desktop" or "?stand-in=desktop,drives&account=ben". */
const wanted = query.get('stand-in')?.split(',') ?? [];

if (wanted.includes('desktop')) Object.assign(window, { vantrelDesktop: desktopHost() });
if (wanted.includes('drives')) standInForDrives(query.get('account') === 'ben' ? 'ben' : 'ana');
