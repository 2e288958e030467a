import react from '@vitejs/plugin-react';
import { defineConfig, type Plugin } from 'vitest/config';
import { courseShare, isOfCourse } from './scripts/course-share.ts';
import { leanIfcLibrary } from './scripts/lean-ifc-library.ts';
import { licencePage } from './scripts/licence-page.ts';
import { offlineWorker } from './scripts/offline-worker.ts';

/** Only the development server offers them. */
const standIns: Plugin = {
  name: 'stand-ins',
  apply: 'serve',
  transformIndexHtml: () => [{ tag: 'script', attrs: { type: 'module', src: '/stand-ins/main.ts' } }],
};

const licences = licencePage();

const allTests = ['{src,learn,server,stand-ins,scripts}/**/*.test.ts'];
const pureTests = ['src/{basics,core,interchange}/**/*.test.ts', 'learn/**/*.test.ts'];

export default defineConfig({
  base: './',
  plugins: [react(), licences, offlineWorker(), standIns],
  worker: { plugins: () => [leanIfcLibrary(), licences] },
  // Only a worker imports it. Found as late as that, it could make the development server reload the page.
  optimizeDeps: { include: ['web-ifc'] },
  build: {
    target: 'es2023',
    // Whoever starts the application for the first time would read these two notes as faults.
    chunkSizeWarningLimit: 1000,
    rolldownOptions: {
      checks: { pluginTimings: false },
      // Beside the application: where Microsoft's sign-in window lands, and the course.
      input: ['index.html', 'auth.html', 'learn/index.html'],
      output: {
        codeSplitting: {
          groups: [
            // React changes seldom, so in a file of its own it stays in the browser's cache from one release to the next.
            { name: 'react', test: /node_modules.react(-dom)?\b/ },
            // What the course takes from the application. From the file of the start, it would start the application too.
            { name: courseShare, debugName: 'common', test: (id) => !isOfCourse(id) && !/vite\//.test(id) },
            // What the start needs stays one file, whatever is shared with later ones: so its styles keep their order.
            {
              name: 'start',
              tags: ['$initial'],
              test: (id) => !isOfCourse(id) && !/auth-page|auth\.html|@azure|index\.html|vite\//.test(id),
            },
          ],
        },
      },
    },
  },
  test: {
    // No test is about speed, so none should fail because the machine is busy.
    testTimeout: 60_000,
    projects: [
      // Most of the time would go into loading the same modules anew for each file. These keep nothing between tests.
      { extends: true, test: { name: 'pure', include: pureTests, isolate: false } },
      { extends: true, test: { name: 'live', include: allTests, exclude: pureTests } },
    ],
  },
});
