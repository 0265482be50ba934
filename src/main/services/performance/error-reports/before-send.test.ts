/*
 * Runs beforeSend on made-up events and checks which are dropped and what is left of the others.
 * Results go through JSON first, so fields set to undefined disappear before the comparison, while
 * a dropped event stays null. The word "Aylin" stands wherever a value must not get out, so the
 * exact comparison in the last test fails if one does.
 */
import { CredentialStoreShuttingDownError } from '@main/services/persistence/secrets/credential-store';
import type { ErrorEvent } from '@sentry/node';
import { expect, it } from 'vitest';
import { beforeSend } from './before-send';

const sent = (event: Partial<ErrorEvent>, desktopPerformance?: object) =>
  JSON.parse(
    JSON.stringify(beforeSend({ type: undefined, ...event }, { data: { desktopPerformance } })),
  );

const tags = { source: 'desktop-performance', client: 'Aylin' };
const stall = { kind: 'main.stall', durationMs: 6000, recovered: false };

// Known noise is dropped only when nothing else is in the event: "fetch failed" beside a defect is
// still sent. A shutdown error is stronger and drops the report even when a defect stands next to
// it.
it.each([
  [{ message: 'read ECONNRESET' }, false],
  [{ message: 'Sync failed (status 404): ECONNRESET' }, true],
  [{ exception: { values: [{ value: 'fetch failed' }, { value: 'A defect' }] } }, true],
  [{ exception: { values: [] } }, true],
  [
    {
      exception: {
        values: [
          { value: 'A defect' },
          { value: new CredentialStoreShuttingDownError('app', 'token').message },
        ],
      },
    },
    false,
  ],
])('sends %j: %s', (event, isSent) => {
  expect(sent(event) !== null).toBe(isSent);
});

// Each case spoils one of the three required fields, so the whole report goes instead of the field
// alone.
it.each([{ kind: 'Aylin' }, { recovered: undefined }, { durationMs: -1 }])(
  'drops an incident with %j',
  (fault) => expect(sent({ tags }, { ...stall, ...fault })).toBeNull(),
);

it('builds a performance report from the listed fields only', () => {
  const timing = {
    operation: 'storage.read',
    durationMs: 20,
    metadata: { table: 'Aylin', count: 1.7 },
  };
  // Of the two gpu entries the first wins, and its 101 percent is left out for being above 100.
  const sample = {
    sampledAtMs: 1,
    intervalMs: 1,
    system: { logicalProcessors: 8, totalRamBytes: 2, freeRamBytes: 1, host: 'Aylin' },
    main: { cpuPercent: 3, rssBytes: 4 },
    processes: [
      { role: 'gpu', count: 1, cpuPercent: 101 },
      { role: 'gpu', count: 2 },
    ],
  };
  // The second operation has an unlisted name and the second sample lacks rssBytes, so both
  // entries go. The unknown screen costs only itself, and visible stays.
  const context = {
    activeOperations: [timing, { ...timing, operation: 'Aylin' }],
    resources: [sample, { ...sample, main: { cpuPercent: 3 } }],
    aggregates: [{ ...timing, count: 1, totalMs: 1, maxMs: 1, buckets: [1, 0, 0, 0, 0, 0] }],
    ui: { screen: 'Aylin', visible: true },
  };
  // "beta" isn't a listed environment, the build doesn't begin with a digit, and the device has no
  // listed field, so its whole group goes.
  const event = {
    tags,
    message: 'Aylin',
    breadcrumbs: [{ message: 'Aylin' }],
    release: 'quorvandel-desktop@1.0.33',
    environment: 'beta',
    user: { id: 'Aylin', username: 'Aylin' },
    contexts: { os: { name: 'Linux', build: 'Aylin' }, device: { name: 'Aylin' } },
  };
  expect(sent(event, { ...stall, context })).toEqual({
    message: 'Desktop performance incident',
    level: 'warning',
    platform: 'node',
    tags: { source: 'desktop-performance', kind: 'main.stall' },
    fingerprint: ['desktop-performance', 'main.stall', 'event-loop'],
    release: 'quorvandel-desktop@1.0.33',
    user: { id: expect.stringMatching(/^[\da-f]{8}$/) },
    contexts: { os: { name: 'Linux' } },
    extra: {
      performance: {
        ...stall,
        context: {
          recentOperations: [],
          activeOperations: [{ ...timing, metadata: { count: 1 } }],
          resources: [
            {
              ...sample,
              system: {
                cpuScope: 'all-logical-processors',
                logicalProcessors: 8,
                totalRamBytes: 2,
                freeRamBytes: 1,
              },
              main: { cpuScope: 'whole-machine', cpuPercent: 3, rssBytes: 4 },
              processes: [{ role: 'gpu', count: 1 }],
            },
          ],
          aggregates: [],
          ui: { visible: true },
        },
      },
    },
  });
});
