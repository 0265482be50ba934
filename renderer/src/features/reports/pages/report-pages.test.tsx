/*
 * Renders the report pages against a stubbed bridge and checks what a reader sees and which
 * requests go out. A test sets the bridge's answers, mounts a page with its own query cache and
 * waits for a text that marks the state it is after. The first group drives the cohort page
 * through its job cycle of submitting, polling, refreshing and losing a job. The rest cover
 * refusals, loading on scroll, partial failures, client time zones, restricted access and locked
 * goals.
 */
import { churnResponseSchema } from '@shared/analytics/churn-predictions';
import { churnReport } from '@shared/analytics/churn-report';
import { DAY_MS } from '@shared/days/civil-day';
import { act, fireEvent, render, screen, waitFor } from '@testing-library/react';
import { StrictMode } from 'react';
import { beforeAll, describe, expect, it, onTestFinished, vi } from 'vitest';
import { GoalProgressBridgeWidget } from '@/features/analytics/components/panel/goal-progress-bridge-widget';
import { showLanguage } from '@/i18n';
import { queryKeys } from '@/lib/query/keys';
import { refreshReads } from '@/lib/query/refresh-reads';
import { datedReads, rowReadsOf } from '@/lib/query/table-reads';
import { useLookupStore } from '@/stores/lookup-store';
import { useSyncStore } from '@/stores/sync-store';
import { ok, stubBridge } from '@/test/page-bridge';
import { ACCOUNT, signedIn } from '@/test/signed-in';
import { withCache } from '@/test/with-cache';
import { ChurnPredictionPage } from './churn-prediction-page';
import { CohortAnalyticsPage } from './cohort-analytics-page';
import { ExerciseProgressionPage } from './exercise-progression-page';
import { StaffPerformancePage } from './staff-performance-page';
import { SurveyInsightsPage } from './survey-insights-page';

signedIn();
// The tests find elements by their English texts, so the language has to be set before the first
// page renders.
beforeAll(() => showLanguage('en'));

const failure = (status: number) => ({ success: false, error: 'No', status });

describe('a job page', () => {
  // Mounts the cohort page with the given roster answer. Each id in forgotten uses up one
  // submission, which is answered with a pending job that the bridge no longer knows afterwards.
  // The return value is a function listing the submissions so far, with the query cache attached
  // to it as a property.
  function open(roster: object, ...forgotten: string[]) {
    // Null cohorts make the page say "No cohorts", which the tests use as the sign that a
    // completed report is on screen.
    const result = { cohorts: null, retention: null };
    const job = {
      ...{ id: 'job', companyId: ACCOUNT.companyId, createdAt: '2026-12-31T12:00:00Z' },
      ...{ status: 'completed', result },
    };
    const submitAnalyticsJob = vi.fn(async (..._args: unknown[]) => {
      // Takes one id per submission. Once the list is used up, shift gives undefined and the
      // completed job is returned instead.
      const id = forgotten.shift();
      return ok({ job: id ? { ...job, id, status: 'pending' } : job });
    });
    stubBridge({
      submitAnalyticsJob,
      // Only the completed job can be read back; a forgotten id gets a 404.
      getAnalyticsJob: async (id: string) => (id === job.id ? ok(job) : failure(404)),
      getClientRoster: async () => roster,
      listAnalyticsPresets: async () => ok([]),
      onAnalyticsJobUpdated: () => () => {},
    });
    const pages = withCache();
    render(
      <StrictMode>
        <CohortAnalyticsPage />
      </StrictMode>,
      pages,
    );
    // Keeps the client id, the job type and the parameters, so that further arguments do not
    // matter to the comparisons.
    const submitted = () => submitAnalyticsJob.mock.calls.map((args) => args.slice(0, 3));
    return Object.assign(submitted, pages);
  }

  it('submits once for each choice', async () => {
    const submitted = open(ok({ items: [{ id: 'kim' }], total: 1 }));
    await screen.findByText('No cohorts');
    fireEvent.click(screen.getByLabelText('Period'));
    fireEvent.click(screen.getByRole('option', { name: 'Last 6 months' }));
    await screen.findByText('No cohorts');
    // StrictMode runs effects twice on mounting in development, so exactly two entries also show
    // that the second run submits nothing.
    expect(submitted()).toEqual([
      ['kim', 'cohort', { months: 12 }],
      ['kim', 'cohort', { months: 6 }],
    ]);
  });

  it('submits again when somebody asks, and not for a changed contract or a new day', async () => {
    const submitted = open(ok({ items: [{ id: 'kim' }], total: 1 }));
    await screen.findByText('No cohorts');
    screen.getByText(/^Updated 31\.12\.2026/);
    // These are the reads that a changed contract or a new day makes stale. Refreshing them must
    // leave the count at one; only the button raises it to two.
    const reads = [...rowReadsOf('client_contracts'), ...datedReads];
    await act(() => refreshReads(submitted.cache, reads));
    expect(submitted()).toHaveLength(1);
    fireEvent.click(screen.getByText('Refresh'));
    await waitFor(() => expect(submitted()).toHaveLength(2));
  });

  it('keeps its report over a lost connection', async () => {
    const submitted = open(ok({ items: [{ id: 'kim' }], total: 1 }));
    await screen.findByText('No cohorts');
    act(() => useSyncStore.setState({ isOnline: false }));
    // The report leaves the screen while offline, so finding it again below proves that it came
    // back, and the count proves that no new job was needed for it.
    expect(screen.queryByText('No cohorts')).toBeNull();
    act(() => useSyncStore.setState({ isOnline: true }));
    await screen.findByText('No cohorts');
    expect(submitted()).toHaveLength(1);
  });

  it('asks anew, by itself, for a report of yesterday, but not for one that was lost at once', async () => {
    // The single forgotten id spoils the first submission only, so the second one gets the
    // completed job.
    const submitted = open(ok({ items: [{ id: 'kim' }], total: 1 }), 'lost');
    await screen.findByText('Try again');
    // The loss alone must not cause another submission, or a job that keeps getting lost would be
    // submitted without end.
    expect(submitted()).toHaveLength(1);
    // Without fake timers this shifts only the date, so the waits below still run on real time.
    // The real clock has to be restored afterwards for the tests that follow.
    vi.setSystemTime(Date.now() + DAY_MS);
    onTestFinished(() => void vi.useRealTimers());
    await act(() => submitted.cache.invalidateQueries());
    await screen.findByText('No cohorts');
    expect(submitted()).toHaveLength(2);
  });

  // The submissions above carry the id of the roster's client, so an empty roster leaves nothing
  // to submit for.
  it('submits nothing for a company without clients', async () => {
    const submitted = open(ok({ items: [], total: 0 }));
    await screen.findByText('No clients yet');
    expect(submitted()).toEqual([]);
  });

  it('does not mistake a failed roster for an empty company', async () => {
    open(failure(400));
    await screen.findByText('Try again');
    expect(screen.queryByText('No clients yet')).toBeNull();
  });
});

it.each([
  [403, true],
  [400, false],
])('churn treats status %i as a refusal: %s', async (status, isRefusal) => {
  stubBridge({ getChurnPredictions: async () => failure(status) });
  render(<ChurnPredictionPage />, withCache());
  const states = () => [screen.queryByText(/You may not see/), screen.queryByText('Try again')];
  // Compares both texts together, so exactly one of the two states may be on screen: 403 expects
  // the refusal without a retry, 400 the reverse.
  await waitFor(() => expect(states().map(Boolean)).toEqual([isRefusal, !isRefusal]));
});

it('loads the rest of the churn report when its table is scrolled to the end', async () => {
  // Holds one callback for each observer that is watching. Calling one reports its element as
  // visible, which stands in for scrolling to it.
  const inView = new Set<() => void>();
  vi.stubGlobal(
    'IntersectionObserver',
    class {
      readonly #report: () => void;
      constructor(callback: (entries: object[]) => void) {
        this.#report = () => callback([{ isIntersecting: true }]);
      }
      observe = () => inView.add(this.#report);
      disconnect = () => inView.delete(this.#report);
    },
  );
  const figures = { riskLevel: 'low', probability: 5, confidence: 5, engagementScore: 5 };
  const response = churnResponseSchema.parse({
    predictions: ['Kim', 'Lou'].map((clientName) => ({
      clientId: clientName,
      clientName,
      ...figures,
    })),
  });
  // Any limit the page sends is narrowed to one, so two clients are enough to make a cut report. A
  // call without a limit passes undefined on and can bring Lou as well.
  const getChurnPredictions = vi.fn(async (_id: string, limit?: number) =>
    ok(churnReport(response, limit && 1)),
  );
  stubBridge({ getChurnPredictions });
  render(<ChurnPredictionPage />, withCache());
  await screen.findByText('Kim');
  // The observer must be in place before it is fired, and the single call up to here shows that
  // the page does not fetch the rest unasked.
  await waitFor(() => expect(inView.size).toBe(1));
  expect(getChurnPredictions).toHaveBeenCalledOnce();
  act(() => [...inView][0]?.());
  await screen.findByText('Lou');
});

it('says that the other clients of the exercise report could not be loaded', async () => {
  // The first client differs from the others in its negative contractDaysRemaining, and the test
  // expects it to be left out.
  const clients = Array.from({ length: 8 }, (_, index) => ({
    id: `c${index}`,
    name: `Client ${index}`,
    quickStats: { workouts30d: 1, prs30d: 0 },
    contractDaysRemaining: index === 0 ? -1 : 9,
  }));
  const leaders = {
    overview: { totalClients: 20 },
    performance: { workouts: { totalSessions: 0 } },
    clientSegments: { bands: [{ clients }] },
  };
  stubBridge({
    // Tells the two requests apart by their options: the one that names clients succeeds, and the
    // one for the remaining clients fails.
    computePortfolioMetrics: async (_trainer: string, _company: string, options: object) =>
      'clients' in options ? ok(leaders) : failure(400),
    getKnownPortfolio: async () => ok(null),
    getPortfolioExercises: async () => ok([]),
  });
  const nothing = async () => ok({ items: [], total: 0 });
  vi.stubGlobal('api', { entity: () => ({ getPageAdvanced: nothing }) });
  const pages = withCache();
  render(<ExerciseProgressionPage />, pages);
  const showMore = await screen.findByText(/14/);
  expect(screen.queryByText('Client 0')).toBeNull();
  fireEvent.click(showMore);
  await screen.findByText('Try again');
  // The clients of the first answer stay listed beside the error for the rest.
  screen.getByRole('button', { name: 'Client 7' });

  // What is on screen outlives a refresh that fails.
  stubBridge({ computePortfolioMetrics: async () => failure(400) });
  await act(() => refreshReads(pages.cache, [queryKeys.analytics.all()]));
  screen.getByRole('button', { name: 'Client 7' });
});

// Midnight UTC on 10 May is 18:00 on 9 May in Denver, six hours behind in summer, so the page has
// to show the ninth.
it("dates a client's last answer by the client's own evening", async () => {
  const tally = { expected: 1, actual: 1, skipped: 0, rate: 100 };
  const kim = {
    ...tally,
    clientId: 'kim',
    insights: [],
    lastCompletedDate: '2027-05-10T00:00:00Z',
  };
  const summary = { ...tally, totalClients: 1, clientsWithWarnings: 0 };
  stubBridge({ getSurveyPortfolio: async () => ok({ summary, surveys: [], clients: [kim] }) });
  vi.stubGlobal('api', {
    entity: () => ({ getPageAdvanced: async () => ok({ items: [], total: 0 }) }),
  });
  useLookupStore.setState({
    profiles: new Map([['kim', { id: 'kim', timezone: 'America/Denver' }]]),
  });
  render(<SurveyInsightsPage />, withCache());
  await screen.findByText('09.05.2027');
});

it('turns a trainer away from the staff page without a request', () => {
  stubBridge();
  const { cache, wrapper } = withCache();
  render(<StaffPerformancePage />, { wrapper });
  screen.getByText('Access restricted');
  // An empty cache proves that no query was even set up, not merely that none succeeded.
  expect(cache.getQueryCache().getAll()).toEqual([]);
});

it('shows no value, bar or line of a goal that is locked', async () => {
  // The locked goal carries real values and a title without digits, so any digit found in the card
  // must have come from those values.
  const goal = {
    goalId: 'goal',
    title: 'Race weight',
    consentLocked: true,
    currentValue: 77,
    targetValue: 72,
    progressPercent: 40,
    recentValues: [{ value: 80 }, { value: 77 }],
    flags: [],
  };
  stubBridge({ computeGoalProgressBridge: async () => ok({ bridges: [goal], summary: {} }) });
  render(<GoalProgressBridgeWidget clientId="kim" companyId={ACCOUNT.companyId} />, withCache());
  const card = await screen.findByRole('article');
  expect(card.textContent).not.toMatch(/\d/);
  expect(card.querySelector('svg, [role="progressbar"]')).toBeNull();
});
