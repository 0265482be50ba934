/*
 * Tests the walk back through raw readings with scripted pages instead of a server, and with a
 * read context that always counts as current.
 */
import { beforeEach, expect, it, vi } from 'vitest';
import { readRecentMetricEntries } from './recent-entries';
import { metricWindowReader } from './window-reader';

vi.mock('./read-context', () => ({
  captureMetricReadContext: () => ({ assertCurrent() {} }),
  currentMetricReadContext: () => null,
}));

const pages = vi.spyOn(metricWindowReader, 'pages');
beforeEach(() => {
  pages.mockReset();
});

/**
 * Each index is also the time in milliseconds, so a higher id is newer. Of 101 readings, id 100
 * comes first and id 0 is cut.
 */
const readings = (metric_key: string, count: number) =>
  Array.from({ length: count }, (_, index) => ({
    id: `${index}`,
    metric_key,
    measured_at: new Date(index).toISOString(),
  }));

it('keeps the newest hundred of a key, and then asks only for the others', async () => {
  pages.mockImplementation(async function* ({ keys }) {
    yield { data: keys.includes('full') ? readings('full', 101) : [], withheld: [] };
  });
  // 62 days make two windows of 31, hence two calls; the full key is left out of the second.
  const { entries } = await readRecentMetricEntries('client', ['full', 'sparse'], 62);
  expect([entries.length, entries[0]?.id]).toEqual([100, '100']);
  expect(pages.mock.calls.map(([{ keys }]) => keys)).toEqual([['full', 'sparse'], ['sparse']]);
});

// With a refusal at hand the failure only truncates the result; without one it is thrown.
it.each([
  [['secret'], { entries: [], withheld: ['secret'], truncated: true }],
  [[], new Error('offline')],
])('after the refusals %j, a failure', async (withheld, outcome) => {
  pages.mockImplementation(async function* () {
    yield { data: readings('secret', 1), withheld: [] };
    yield { data: [], withheld };
    throw new Error('offline');
  });
  expect(await readRecentMetricEntries('client', ['secret']).catch((error) => error)).toEqual(
    outcome,
  );
});
