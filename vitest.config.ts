import { defineConfig } from 'vitest/config';
import { aliases, flavorDefine } from './scripts/bundles.ts';

/** Made anew for each project: Vitest takes the defines out of what it is given. */
const shared = () => ({ resolve: { alias: aliases }, define: { ...flavorDefine } });

export default defineConfig({
  test: {
    projects: [
      {
        ...shared(),
        test: {
          name: 'unit',
          environment: 'node',
          include: ['src/**/*.test.ts', 'demo/**/*.test.ts', 'scripts/**/*.test.ts'],
          pool: 'forks',
        },
      },
      {
        ...shared(),
        test: {
          name: 'pages',
          environment: 'jsdom',
          include: ['renderer/**/*.test.{ts,tsx}', 'login/**/*.test.ts'],
          setupFiles: ['renderer/src/test/setup.ts'],
        },
      },
      {
        // Real windows of the real application: one file at a time, each with its own server.
        ...shared(),
        test: {
          name: 'windows',
          environment: 'node',
          include: ['e2e/**/*.test.ts'],
          fileParallelism: false,
          testTimeout: 120_000,
          hookTimeout: 180_000,
        },
      },
    ],
  },
});
