import { fileURLToPath } from 'node:url';
import { buildApplication, finish, installPackages, root, run } from './install.mjs';

await finish(() => {
  installPackages();
  buildApplication();
  run('npx', 'vite', 'build', '--config', 'server/vite.config.ts');
});

// In this very process, so that a signal to stop reaches the server.
process.chdir(fileURLToPath(root));
await import(new URL('node_modules/.server/main.js', root));
