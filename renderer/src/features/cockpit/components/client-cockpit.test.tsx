/*
 * Checks what the cockpit tells a trainer in awkward states: failed reads, unknown days, withdrawn
 * consent, ended contracts and figures that are easily misread. The components are rendered for
 * real, while the bridge and the global `api` are stubbed with just the answers that a case needs.
 * Several cases assert that a text or button is absent, and most of these first wait for something
 * that must be there, since an empty page would pass as well. Texts are matched in English, which
 * is set once before all tests.
 */
import type { ActivityFeedRow } from '@shared/activity/activity-feed';
import type { NutritionComparisonCard } from '@shared/activity/comparison-rail';
import type { StatusRailResult } from '@shared/activity/status-rail';
import {
  absoluteComparison,
  percentageComparison,
  sumComparison,
} from '@shared/analytics/comparison';
import { resolveComparisonWindow } from '@shared/analytics/comparison-window';
import { nutritionTargetSummary } from '@shared/analytics/nutrition-target-summary';
import { render, screen, waitFor, within } from '@testing-library/react';
import userEvent from '@testing-library/user-event';
import { flushSync } from 'react-dom';
import { createRoot } from 'react-dom/client';
import { beforeAll, expect, it, vi } from 'vitest';
import { PhaseExpiryNotice } from '@/features/habits/components/phase-expiry-notice';
import { showLanguage } from '@/i18n';
import { useAuthStore } from '@/stores/auth-store';
import { ok, stubBridge } from '@/test/page-bridge';
import { ACCOUNT, signedIn } from '@/test/signed-in';
import { withCache } from '@/test/with-cache';
import { useTrainerDashboardStore } from '../lib/trainer-dashboard-store';
import { DomainCardGrid } from './cards/domain-card-grid';
import { ClientCockpit } from './client-cockpit';
import { ActivityRowDetail } from './feed/activity-row-detail';
import { UnplannedNote } from './figures';
import { HeldInBackground } from './held';
import { WithOfferedPanels } from './panel-links';
import { NutritionCard } from './rail/comparison-cards';
import { LatestMetricsCard } from './rail/latest-metrics-card';
import { StatusRail } from './rail/status-rail';
import { TrainerMetric } from './tiles/trainer-metric';

signedIn();
// The assertions below look for English wording, so the language has to be set before the first
// render.
beforeAll(() => showLanguage('en'));

/** Every query but that of the contracts is unserved, and so fails. */
function show(contracts: readonly object[]) {
  stubBridge({ getClientContracts: async () => ({ success: true, data: contracts }) });
  // The failing queries are expected here, so their error output is silenced.
  vi.spyOn(console, 'error').mockImplementation(() => {});
  render(<ClientCockpit clientId="c" onOpenPanel={() => {}} />, withCache());
}

it('says so when the client has no contract', async () => {
  show([]);
  await screen.findByText('This client has no contract yet');
});

it('shows failed queries as failures with a retry, never as a rate', async () => {
  // An active contract gets the cockpit past its notice for clients without one, so that the cards
  // themselves are drawn and their queries fail.
  show([{ id: 'k', status: 'active', start_date: '2020-01-01' }]);
  for (const name of ['Activity feed', 'Habits', 'Check-ins', 'Supplements']) {
    const region = await screen.findByRole('region', { name });
    await within(region).findByRole('button', { name: 'Try again' });
    // Neither a percentage nor a "Nothing" text may stand in the region: both would pass off a
    // failed read as a result.
    expect(region.textContent).not.toMatch(/%|Nothing/);
  }
});

it('says of a period whose days are still unknown that they are, not that nothing was done', async () => {
  vi.spyOn(console, 'error').mockImplementation(() => {});
  // The period begins three days after the day given to `resolveComparisonWindow` below, so none
  // of its days has come yet.
  const period = { type: 'custom', from: '2020-05-04', to: '2020-05-06' } as const;
  // The read is neither loading nor failed, yet the data below is undefined. That leaves the
  // unknown days as the reason that the cards must give.
  const read = { isLoading: false, error: null, refetch: vi.fn() };
  const queried = { comparison: undefined, groups: undefined, rail: undefined };
  render(
    <DomainCardGrid
      {...queried}
      clientId="c"
      contractId="k"
      window={resolveComparisonWindow(period, '2020-05-01')}
      comparisonRead={read}
      groupsRead={read}
      onOpenPanel={vi.fn()}
      onOpenMetric={vi.fn()}
    />,
    withCache(),
  );
  for (const name of ['Workouts', 'Supplements', 'Body metrics']) {
    const card = await screen.findByRole('region', { name });
    expect(card.textContent).toContain('Not known yet');
    // The blank after "No" matters: without it, the pattern would match the expected "Not known
    // yet" as well.
    expect(card.textContent).not.toMatch(/No |Nothing/);
  }
});

it('finds no day on target missing just because the running one is not counted yet', () => {
  const days = ['2026-08-09', '2026-08-10', '2026-08-11'];
  const kcal = new Map(days.map((day) => [day, 1600]));
  // Eats 1600 against a target of 1600 on every day, so each day counted is a hit, and the two
  // summaries differ just in how many days they count.
  const summaryOf = (some: readonly string[]) => nutritionTargetSummary(kcal, () => 1600, some);
  // The current window counts two days and the previous one three, giving 2 hits of 2 and 3 hits
  // of 3.
  const [current, previous] = [summaryOf(days.slice(1)), summaryOf(days)];
  const nutrition: NutritionComparisonCard = {
    current,
    previous,
    targetBasis: 'resolved',
    avgActual: absoluteComparison(current.avgCompared, previous.avgCompared, 'kcal'),
    avgVsTargetPct: percentageComparison(current.avgVsTargetPct, previous.avgVsTargetPct),
    hitDays: sumComparison(current.hitDays, previous.hitDays, 3, 3),
    hitRatePct: percentageComparison(current.hitRatePct, previous.hitRatePct),
    series: [],
    activeEnergy: [],
  };
  render(<NutritionCard nutrition={nutrition} />);
  const row = screen.getByText('Days on target').parentElement;
  // The text runs together label, "2 of 2" and "0%". Set against each other as bare counts, 2 and
  // 3 would show a drop of a third although no day missed its target.
  expect(row).toHaveTextContent('Days on target2 of 20%');
});

it('reports no failure while a withdrawn consent has emptied the status', () => {
  // No data, no loading and no error at once: an emptied status must not be taken for a failed
  // one.
  const nothing = { rail: undefined, comparison: undefined, isLoading: false, error: null };
  render(<StatusRail clientId="c" {...nothing} onRetry={() => {}} onOpenPanel={() => {}} />);
  expect(screen.queryByText('Could not load the status')).toBeNull();
});

it('says that the plans of a former client go on, and offers a trainer none as a button', async () => {
  const contract = { id: 'k', status: 'terminated', start_date: '2020-01-01' };
  stubBridge({ getClientContracts: async () => ok([contract]) });
  // Answers each entity with an empty page, so that no query fails for want of a stub.
  vi.stubGlobal('api', { entity: () => ({ getPageAdvanced: async () => ok({ items: [] }) }) });
  // Holds just the fields that this case needs, hence the cast through `unknown`.
  const rail = {
    currentPlans: [{ kind: 'workout', id: 'p', name: 'Strength' }],
    latestMetrics: [],
    openItems: {
      ...{ unansweredSurveys: [], overdueGoals: [] },
      overdueTasks: [{ id: 't', title: 'Call', due_date: null }],
    },
  } as unknown as StatusRailResult;
  const read = { comparison: undefined, isLoading: false, error: null, onRetry: vi.fn() };
  render(
    <WithOfferedPanels clientId="c">
      <StatusRail clientId="c" {...read} rail={rail} onOpenPanel={vi.fn()} />
    </WithOfferedPanels>,
    withCache(),
  );
  // The overdue task is a button, which shows that the rail does offer buttons and that the plan
  // further down lacks one for its own reason.
  await screen.findByRole('button', { name: /1 overdue task/ });
  screen.getByText('Strength');
  await screen.findByText(/^No contract is running/);
  // Stands after the awaited texts, when the plan's name is known to be on the page. Asked
  // earlier, the absence would prove nothing.
  expect(screen.queryByRole('button', { name: /Strength/ })).toBeNull();
});

// The number is how many "Go to habits" buttons the role should get: the owner one, the trainer
// none.
it.each([
  ['owner', 1],
  ['trainer', 0],
] as const)('leads an %s from an ended phase to its habits: %d', async (role, links) => {
  useAuthStore.getState().setAuth({ ...ACCOUNT, role });
  const phase = { id: 'p', name: 'Base', start_date: '2020-01-01', end_date: '2020-02-01' };
  // Tied to the phase by `phase_id` and still active, so the ended phase has a habit to lead to.
  const habit = { id: 'h', phase_id: 'p', is_active: true };
  const rows: Record<string, readonly object[]> = { phases: [phase], habits: [habit] };
  // Serves rows by entity name; a name not listed in `rows` gets an empty page with a total of 0.
  const entity = (name: string) => ({
    getPageAdvanced: async () => ok({ items: rows[name] ?? [], total: rows[name]?.length ?? 0 }),
  });
  vi.stubGlobal('api', { entity });
  const contract = { id: 'k', status: 'terminated', start_date: '2020-01-01' };
  stubBridge({ getClientContracts: async () => ok([contract]) });
  render(<PhaseExpiryNotice clientId="c" />, withCache());
  await screen.findByText(/Base/);
  // The notice itself is on the page by now, for either role. `waitFor` repeats the count, because
  // the button may follow later than the text.
  await waitFor(() =>
    expect(screen.queryAllByRole('button', { name: 'Go to habits' })).toHaveLength(links),
  );
});

it('leads from a metric without a trend page to no panel that a trainer has no longer', async () => {
  // Puts the metric on the trainer's dashboard before the render, so that its tile is there to be
  // clicked.
  useTrainerDashboardStore.getState().confirm(ACCOUNT.userId, ['health.heart_rate']);
  show([{ id: 'k', status: 'terminated', start_date: '2020-01-01' }]);
  const tiles = await screen.findByRole('region', { name: 'My metrics' });
  await userEvent.click(within(tiles).getByRole('button', { name: /heart rate/i }));
  // Awaited first, so that the missing button is judged on the opened detail and not on the page
  // before it.
  await screen.findByText('This metric has no trend page');
  expect(screen.queryByRole('button', { name: 'Open sessions' })).toBeNull();
});

it('writes ten thousand steps on a tile as on the cards beside it, not as ten', async () => {
  const daily = [{ day: '2026-08-01', value: 10_432 }];
  // The answer is keyed `steps`, while the tile below is asked for `health.steps`.
  const detail = { keys: [{ metricKey: 'steps', daily }], today: '2026-08-02' };
  stubBridge({ clientActivityMetricDetail: async () => ok(detail) });
  render(<TrainerMetric clientId="c" metricKey="health.steps" onOpen={vi.fn()} />, withCache());
  // The full number with its separator is required; a shortened or misread form such as "10" would
  // not match.
  await screen.findByText('10,432');
});

it('tells measurements that a client keeps back from none taken', async () => {
  // A consent record for the body category that carries a revocation date. The stub below returns
  // it for any entity asked for.
  const data = { items: [{ category: 'body', revoked_at: '2026-08-01' }], total: 1 };
  const entity = () => ({ getPageAdvanced: async () => ({ success: true, data }) });
  vi.stubGlobal('api', { entity });
  const card = (
    <LatestMetricsCard clientId="c" latest={[]} comparison={undefined} onOpen={vi.fn()} />
  );
  render(card, withCache());
  await screen.findByText(/client’s consent/);
  // With `latest` empty, this text would be the tempting one; it would claim that nothing was
  // measured, when the values are in fact withheld.
  expect(screen.queryByText('No measurements entered in this period')).toBeNull();
});

it.each([
  [true, 'withdrawn'],
  [false, '70 kg'],
])('waits for no background when urgent: %s', (isUrgent, shown) => {
  // `act` would render the background, too.
  vi.stubGlobal('IS_REACT_ACT_ENVIRONMENT', false);
  const container = document.createElement('div');
  const root = createRoot(container);
  // The first pass mounts "70 kg" and the second replaces it. An urgent change must show
  // "withdrawn" at once, while one that is not urgent still shows the old text at this point.
  for (const text of ['70 kg', 'withdrawn']) {
    const content = (
      <HeldInBackground when={false} isUrgent={isUrgent}>
        {text}
      </HeldInBackground>
    );
    // Forces the urgent part of the render to finish before the next line, so the assertion sees
    // the state before any background work.
    flushSync(() => root.render(content));
  }
  expect(container.textContent).toBe(shown);
  // This root was created by hand and not through `render`, so the test has to remove it itself.
  root.unmount();
});

it('reads out a recorded activity as its row does', () => {
  // 3868 seconds are 1 hour, 4 minutes and 28 seconds, hence "1:04:28"; 11,900 metres are "11.9
  // km".
  const recorded = { activity_type: 'RUNNING', duration_s: 3868, distance_m: 11_900 };
  const row = { type: 'external_activity', title: 'Laufen', payload: recorded };
  render(<ActivityRowDetail row={row as unknown as ActivityFeedRow} clientId="c" />, withCache());
  const texts = screen.getAllByRole('definition').map(({ textContent }) => textContent);
  expect(texts).toEqual(['Laufen', '1:04:28', '11.9 km']);
});

// The note needs both a missed day, seen as a 0 in the series, and counts that are met all the
// same. With 2 of 2 another session must have stood in; with 1 of 2 the miss still shows in the
// counts; with 3 of 2 there is an extra session but no missed day to make up for.
it.each([
  [[0, 100, null], { numerator: 2, denominator: 2 }, true],
  [[0, 100, null], { numerator: 1, denominator: 2 }, false],
  [[100, 100, null], { numerator: 3, denominator: 2 }, false],
])('says that other sessions stand in for missed days: %j, %j', (series, counts, isSaid) => {
  // `pct` stays at 100 in all three cases, even for 1 of 2, so the outcome has to turn on the
  // counts and the series.
  const current = { pct: 100, ...counts };
  const comparison = percentageComparison(100, null);
  const card = { domain: 'training', current, previous: null, comparison, series } as const;
  render(<UnplannedNote card={{ ...card, activeInWindow: true }} />);
  // `Number` turns the flag into the expected length: 1 note or 0.
  expect(screen.queryAllByText(/count as well/)).toHaveLength(Number(isSaid));
});
