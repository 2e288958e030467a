import { buildApplication, finish, installPackages } from './install.mjs';

const port = Number(process.env.PORT || 4180);
const portIsTaken = `Port ${port} is in use: if Vantrel 4D runs in another window, open http://localhost:${port}; if not, stop the program that has it, or choose another with PORT.`;

await finish(async () => {
  installPackages();
  buildApplication();
  // Not on the next free port: a browser keeps the projects of each address apart, and they would seem lost.
  const { preview } = await import('vite');
  const server = await preview({ logLevel: 'error', preview: { port, strictPort: true } }).catch((error) => {
    throw /already in use/.test(error.message) ? new Error(portIsTaken) : error;
  });
  console.log(`
Vantrel 4D is running. Open this address in your browser:

    ${server.resolvedUrls.local[0]}

Leave this window open while you work. Ctrl+C ends the program.`);
});
