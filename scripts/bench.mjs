/*
 * Builds the benchmarks for Node.js, then runs them with the caller's arguments passed on.
 */
import { finish, installPackages, run } from './install.mjs';

await finish(() => {
  installPackages();
  run('npx', 'vite', 'build', '--ssr', 'bench/main.ts', '--outDir', 'node_modules/.bench', '--logLevel', 'warn');
  run('node', '--expose-gc', 'node_modules/.bench/main.js', ...process.argv.slice(2));
});
