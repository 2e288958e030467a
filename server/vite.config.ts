import { defineConfig } from 'vite';

// Node.js runs no TypeScript, so the server is built too. Its packages stay outside and are found from the folder.
export default defineConfig({
  publicDir: false,
  logLevel: 'warn',
  build: {
    ssr: true,
    target: 'node20',
    outDir: 'node_modules/.server',
    rolldownOptions: { input: ['server/main.ts', 'server/heavy/worker.ts'] },
  },
});
