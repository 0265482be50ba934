/*
 * Runs the dashboard sync against the real store and a fake transport whose saves echo the metrics
 * they receive. The cases cover edits that overlap a save, the first upload of a local list, and
 * replies that must not be stored.
 */
import { beforeEach, expect, it, vi } from 'vitest';
import { createDashboardSync, type DashboardTransport } from './dashboard-sync';
import { useTrainerDashboardStore } from './trainer-dashboard-store';

const [STEPS, WEIGHT] = ['health.steps', 'health.body_weight'];
const store = useTrainerDashboardStore.getState;
const stored = (metrics: readonly string[], more = {}) =>
  ({ success: true, data: { user_id: 't', metrics, configured: true, ...more } }) as const;

function setUp(onServer = stored([STEPS]), isCurrent = () => true) {
  const save = vi.fn<DashboardTransport['save']>(async ({ metrics }) => stored(metrics));
  return { save, sync: createDashboardSync({ get: async () => onServer, save }, isCurrent) };
}

// The store outlives a test, so its data is reset; `setState` merges, which keeps the actions.
beforeEach(() => void useTrainerDashboardStore.setState({ byTrainer: {}, pending: {} }));

it('gives an edit made during a save its own save, and keeps an empty list empty', async () => {
  const { save, sync } = setUp();
  save.mockImplementationOnce(async ({ metrics }) => {
    store().setMetrics('t', []);
    return stored(metrics);
  });
  // The blank entry is dropped and the short key is the same metric as WEIGHT, so one entry
  // remains.
  store().setMetrics('t', [WEIGHT, ' ', 'body_weight']);
  // The second call joins the first run; the edit made during the save leads to the second save.
  await Promise.all([sync('t'), sync('t')]);
  expect(save.mock.calls.map(([{ metrics }]) => metrics)).toEqual([[WEIGHT], []]);
  expect([store().byTrainer, store().pending]).toEqual([{ t: [] }, {}]);
});

it.each([
  [false, [WEIGHT], [true]],
  [true, [STEPS], []],
])(
  'uploads a local list only to an account without a choice (configured: %s)',
  async (configured, shown, saves) => {
    const { save, sync } = setUp(stored([STEPS], { configured }));
    // Set directly, so the list is known locally but no edit is pending.
    useTrainerDashboardStore.setState({ byTrainer: { t: [WEIGHT] } });
    await sync('t');
    expect(store().byTrainer.t).toEqual(shown);
    expect(save.mock.calls.map(([body]) => body.initialize_only)).toEqual(saves);
  },
);

it("keeps the edit when the server returns somebody else's record", async () => {
  const { save, sync } = setUp();
  save.mockResolvedValue(stored([STEPS], { user_id: 'other' }));
  store().setMetrics('t', [WEIGHT]);
  await expect(sync('t')).rejects.toThrow('Dashboard synchronization failed');
  expect(store().pending.t?.metrics).toEqual([WEIGHT]);
});

it('writes nothing once the account has changed', async () => {
  // Current when the run starts, but no longer when the reply arrives.
  const { sync } = setUp(stored([STEPS]), vi.fn(() => false).mockReturnValueOnce(true));
  await sync('t');
  expect(store().byTrainer).toEqual({});
});
