import { defineConfig } from '@playwright/test';
import { browserOptions } from './scripts/chromium.mjs';

const address = 'http://127.0.0.1:4186';

export default defineConfig({
  testDir: 'e2e',
  testMatch: '*.e2e.ts',
  outputDir: 'test-results',
  fullyParallel: true,
  workers: 4,
  forbidOnly: Boolean(process.env.CI),
  reporter: 'list',
  use: {
    baseURL: address,
    viewport: { width: 1440, height: 900 },
    launchOptions: browserOptions(),
    trace: 'retain-on-failure',
  },
  // The built application, served once for all tests.
  webServer: { command: 'npx vite preview --host 127.0.0.1 --port 4186 --strictPort --bypass-lock', url: address },
});
