import { installChromium, installQuickBrowser } from './chromium.mjs';
import { finish, installPackages, run } from './install.mjs';

finish(() => {
  installPackages();
  installChromium();
  installQuickBrowser();
  run('npx', 'tsc', '--noEmit');
  run('npx', 'biome', 'check', '--error-on-warnings');
  run('npx', 'vitest', 'run');
  run('npx', 'vite', 'build', '--logLevel', 'warn');
  run('npx', 'playwright', 'test');
  console.log('\nAll checks passed.');
});
