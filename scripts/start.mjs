import { finish, installPackages, run } from './install.mjs';

finish(() => {
  installPackages();
  run('npx', 'vite', 'build', '--logLevel', 'warn');
  run('npx', 'vite', 'preview', '--bypass-lock', '--port', process.env.PORT ?? '4180');
});
