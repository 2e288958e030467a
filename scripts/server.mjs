import { fileURLToPath } from 'node:url';
import { finish, installPackages, root, run } from './install.mjs';

finish(() => {
  installPackages();
  run('npx', 'vite', 'build', '--logLevel', 'warn');
  run('npx', 'vite', 'build', '--config', 'server/vite.config.ts');
});

// In this very process, so that a signal to stop reaches the server.
process.chdir(fileURLToPath(root));
await import(new URL('node_modules/.server/main.js', root));
