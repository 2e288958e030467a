import { installChromium } from './chromium.mjs';
import { finish, installPackages, run } from './install.mjs';

finish(() => {
  installPackages();
  installChromium();
  run('npx', 'vite', 'build', '--logLevel', 'warn');
  run('npx', 'vite', 'build', '--ssr', 'bench/main.ts', '--outDir', 'node_modules/.bench', '--logLevel', 'warn');
  run('node', '--expose-gc', 'node_modules/.bench/main.js');
});
