import { resolve } from 'node:path';
import { messageOf } from '../src/basics/errors';
import { needsSetup } from './accounts/accounts';
import { findBrowser } from './reports/printer';
import { startServer } from './server';
import { settingsOf } from './settings';

try {
  const settings = settingsOf(process.env);
  const server = await startServer(settings, {
    application: resolve('dist'),
    worker: new URL('worker.js', import.meta.url),
    signInDigest: import.meta.env.VITE_SIGN_IN_DIGEST ?? '',
  });
  for (const signal of ['SIGINT', 'SIGTERM']) process.on(signal, () => server.close().finally(() => process.exit()));

  const lines = [
    `\nVantrel Server is running at\n\n    ${server.url}\n`,
    settings.databaseUrl ? 'Its data is in your PostgreSQL database.' : `Its data is in ${settings.dataFolder}`,
    /^(127\.|::1$|localhost$)/.test(settings.host)
      ? 'Only this computer can reach it. docs/SERVER.md tells how to open it to your team.'
      : 'Other computers can reach it over plain HTTP. docs/SERVER.md tells how to put HTTPS in front.',
  ];
  if (!(await findBrowser())) {
    lines.push(
      'It finds no browser to print the PDF of reports with: install Chromium, Chrome or Edge on this computer.',
      'On Debian, Ubuntu, macOS and Windows this does it: npx playwright install --with-deps chromium',
    );
  }
  if (await needsSetup(server.services.database)) {
    lines.push('It has no accounts yet, and the first visitor creates the administrator: open it now and do so.');
  }
  console.log(lines.join('\n'));
} catch (error) {
  console.error(messageOf(error));
  process.exit(1);
}
