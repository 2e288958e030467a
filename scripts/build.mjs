/*
 * Installs the packages if needed, then builds the application into "dist".
 */
import { buildApplication, finish, installPackages } from './install.mjs';

await finish(() => {
  installPackages();
  buildApplication();
  console.log('\nThe folder "dist" now holds the application, ready for any web server.');
});
