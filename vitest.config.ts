import { availableParallelism } from 'node:os';
import { defineConfig, type Plugin } from 'vitest/config';
import { BaseSequencer, type TestSpecification } from 'vitest/node';
import { aliases, flavorDefine, readyTexts } from './scripts/bundles.ts';
import { reportFonts } from './scripts/report-fonts.ts';

/** Built fresh for each project: Vitest takes the defines out of what it is given. */
const shared = () => ({ resolve: { alias: aliases }, define: { ...flavorDefine } });

/** Limits that only a hang reaches: many tests start the whole main process on a busy machine. */
const patient = {
  testTimeout: 60_000,
  hookTimeout: 120_000,
  expect: { poll: { timeout: 15_000 } },
  setupFiles: ['scripts/patient-waits.ts'],
};

/** A single worker would run the tests of all pages in one page. */
const severalWorkers: Plugin = {
  name: 'several-workers',
  configureVitest({ vitest: { config } }) {
    config.maxWorkers = Math.max(2, config.maxWorkers ?? availableParallelism() - 1);
  },
};

/** Started last, they would keep one core busy while the others rest. Vitest goes by their size. */
const LONGEST = /\/(every-screen|every-control|simulation)\/|\/chat\/outbox\./;

class LongestFirst extends BaseSequencer {
  override async sort(files: TestSpecification[]) {
    const sorted = await super.sort(files);
    const isLong = ({ moduleId }: TestSpecification) => LONGEST.test(moduleId);
    return [...sorted.filter(isLong), ...sorted.filter((file) => !isLong(file))];
  }
}

const TIMED = 'e2e/**/*.timed.test.ts';

/** Real windows of the real application. Each file has its own server and its own folder. */
const inWindows = {
  environment: 'node',
  // Without the user's display and keyring, each file starts virtual ones of its own.
  env: { DISPLAY: '', WAYLAND_DISPLAY: '', XDG_SESSION_TYPE: 'x11', DBUS_SESSION_BUS_ADDRESS: '' },
  globalSetup: 'e2e/support/global-setup.mjs',
  setupFiles: ['scripts/patient-waits.ts', 'e2e/support/report-failures.ts'],
  testTimeout: 180_000,
  // Longer than all waits within a hook together: those say what is missing.
  hookTimeout: 1_200_000,
};

/**
 * A file keeps less than one core busy, and more only while it starts. Only Linux can give each its own
 * display and keyring.
 */
const windowFilesAtOnce =
  process.platform === 'linux' ? Math.ceil(availableParallelism() * 0.75) : 1;

export default defineConfig({
  test: {
    // Many tests make something fail on purpose: what that logs looks like a fault.
    silent: 'passed-only',
    // Each page test leaves some memory taken: from here on, a new process goes on.
    vmMemoryLimit: '500MB',
    sequence: { sequencer: LongestFirst },
    projects: [
      {
        ...shared(),
        test: {
          ...patient,
          name: 'unit',
          environment: 'node',
          include: ['{src,demo,scripts,simulation}/**/*.test.ts'],
          pool: 'forks',
        },
      },
      {
        ...shared(),
        plugins: [reportFonts(), readyTexts(), severalWorkers],
        // Else the first run looks for packages to bundle, and reports the built page's own modules
        // as missing.
        environments: { __vitest_vm__: { optimizeDeps: { noDiscovery: true } } },
        test: {
          ...patient,
          name: 'pages',
          environment: 'jsdom',
          // Loading this environment takes longer than most files: one process lends it to many, each
          // with globals and modules of its own.
          pool: 'vmForks',
          include: ['renderer/**/*.test.{ts,tsx}', 'login/**/*.test.ts'],
          setupFiles: [...patient.setupFiles, 'renderer/src/test/setup.ts'],
        },
      },
      {
        ...shared(),
        test: {
          ...inWindows,
          name: 'windows',
          include: ['e2e/**/*.test.ts'],
          exclude: [TIMED],
          maxWorkers: windowFilesAtOnce,
          sequence: { groupOrder: 1 },
          // A generous limit: other files compete for the machine.
          expect: { poll: { timeout: 60_000 } },
        },
      },
      {
        // Tests that time something run last, one at a time.
        ...shared(),
        test: {
          ...inWindows,
          name: 'timed',
          include: [TIMED],
          maxWorkers: 1,
          sequence: { groupOrder: 2 },
        },
      },
    ],
  },
});
