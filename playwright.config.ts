import { defineConfig } from '@playwright/test';
import { quickBrowserOptions } from './scripts/chromium.mjs';

// Several checkouts on one machine can test at once, each on a port of its own.
const port = process.env.E2E_PORT ?? '4186';
const address = `http://127.0.0.1:${port}`;

export default defineConfig({
  testDir: 'e2e',
  testMatch: '*.e2e.ts',
  outputDir: 'test-results',
  fullyParallel: true,
  workers: '100%',
  forbidOnly: Boolean(process.env.CI),
  // No test is about speed, and a machine without a graphics card draws the 3D view slowly.
  timeout: 180_000,
  expect: { timeout: 30_000 },
  reporter: 'list',
  use: {
    baseURL: address,
    actionTimeout: 60_000,
    viewport: { width: 1440, height: 900 },
    launchOptions: quickBrowserOptions(),
    // A browser that has been through the setup wizard.
    storageState: {
      cookies: [],
      origins: [{ origin: address, localStorage: [{ name: 'vantrel.config.v1', value: '{"configured":true}' }] }],
    },
    // A trace of each test takes longer than the test. The setting TRACE keeps those of the tests that fail.
    trace: process.env.TRACE ? 'retain-on-failure' : 'off',
  },
  // The built application, served once for all tests.
  webServer: { command: `npx vite preview --host 127.0.0.1 --port ${port} --strictPort --bypass-lock`, url: address },
});
