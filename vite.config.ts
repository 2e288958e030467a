import react from '@vitejs/plugin-react';
import { defineConfig } from 'vitest/config';

export default defineConfig({
  base: './',
  plugins: [react()],
  build: { target: 'es2023' },
  // No test is about speed, so none should fail because the machine is busy.
  test: { include: ['src/**/*.test.ts'], testTimeout: 60_000 },
});
