/*
 * Tests the source first, by types, style and unit tests, and builds the application only after
 * these, right before Playwright's tests.
 */
import { installChromium, installQuickBrowser } from './chromium.mjs';
import { buildApplication, finish, installPackages, run } from './install.mjs';

await finish(() => {
  installPackages();
  installChromium();
  installQuickBrowser();
  console.log('Checking the types and the style…');
  run('npx', 'tsc', '--noEmit');
  run('npx', 'biome', 'check', '--error-on-warnings');
  run('npx', 'vitest', 'run');
  buildApplication();
  run('npx', 'playwright', 'test');
  console.log('\nAll checks passed.');
});
