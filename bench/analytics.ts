/**
 * An owner's portfolio of 500 clients with 90 days of rows each, then two rollups after the company
 * has grown to 5,000. Times are compared with parsing the same tables in one go, stalls with the 50
 * ms for which the main loop may be blocked.
 */

import { analyticsService } from '@main/services/analytics/analytics-service';
import { PortfolioService } from '@main/services/analytics/portfolio/portfolio-service';
import { portfolioRollupService } from '@main/services/analytics/rollups/rollup-service';
import { installHealthProtection } from '@main/services/persistence/health/install';
import { sdkStorage } from '@main/services/persistence/sdk-storage';
import { BusyCompany } from './analytics/busy-company';
import { type Figure, figure, withinStall } from './measuring/figure';
import { onStandInDesktop } from './measuring/on-stand-in-desktop';
import { settleHeap } from './measuring/settle-heap';
import { longestStall, milliseconds } from './measuring/times';

const PORTFOLIO = 500;

/**
 * The yardstick for this bench: reads the `data` column of every row in the given tables and
 * parses it, with no further work. Rows are iterated one by one, so a large table is not held in
 * memory as a whole. Without an open connection nothing is read and the time is close to zero.
 */
const parseAll = (tables: Iterable<string>) =>
  milliseconds(() => {
    for (const table of tables) {
      const rows = sdkStorage.connection
        ?.prepare<[], string>(`SELECT data FROM "${table}"`)
        .pluck();
      for (const text of rows?.iterate() ?? []) JSON.parse(text);
    }
  });

/**
 * Settles the heap, then runs the work once for both figures. `beside.time` is the parsing time of
 * the tables involved and `beside.limit` the allowed multiple of it: with 200 ms of parsing and a
 * limit of 1.5, the work may take 300 ms.
 */
async function timeAndStall(
  name: string,
  work: () => Promise<unknown>,
  beside: { readonly time: number; readonly limit: number },
): Promise<Figure[]> {
  await settleHeap();
  const start = performance.now();
  const stall = await longestStall(work);
  const times = { ours: performance.now() - start, bare: beside.time };
  return [
    figure(name, times, { limit: beside.limit, bare: 'parsing its tables' }),
    withinStall('  its longest stall', stall),
  ];
}

/** The owner's, with nothing computed yet. */
function portfolioService({ people: { companyId, owner } }: BusyCompany): PortfolioService {
  const viewer = { userId: owner.id, companyId, roles: ['owner'] };
  return new PortfolioService(analyticsService, () => viewer);
}

/**
 * Both figures share one service, and their order carries the meaning: the first call computes the
 * portfolio, the second asks again with nothing changed and may take only a twentieth of the
 * parsing time.
 */
async function portfolioFigures(company: BusyCompany): Promise<Figure[]> {
  const { companyId, owner } = company.people;
  const service = portfolioService(company);
  const compute = async () => {
    const options = { liveRead: true };
    // This `performance` is part of the result and hides the global timer inside `compute`.
    const { performance } = await service.computePortfolioMetrics(owner.id, companyId, options);
    // At least 20 sessions per client, 10,000 in total; fewer would mean that the figure covers
    // too little work.
    if (performance.workouts.totalSessions < PORTFOLIO * 20)
      throw new Error('Sessions are missing');
  };
  const time = await parseAll(company.tables);
  return [
    ...(await timeAndStall('a portfolio of 500 clients, cold', compute, { time, limit: 3 })),
    ...(await timeAndStall('the same portfolio, unchanged', compute, { time, limit: 0.05 })),
  ];
}

/**
 * Creates a service of its own, so the portfolio figures that follow start with another fresh one.
 */
async function engagementFigures(company: BusyCompany) {
  const service = portfolioService(company);
  const compute = async () => {
    const { scores } = await service.getEngagementOverview(company.people.companyId);
    if (scores.length === 0) throw new Error('Scores are missing');
  };
  const time = await parseAll(company.tables);
  return timeAndStall('the engagement of 500 clients, cold', compute, { time, limit: 1.5 });
}

/**
 * Each kind is compared with parsing just the tables listed beside it. The parsing covers all
 * their rows, including the first clients' older history, whereas the rollup is asked for the last
 * 30 days.
 */
async function rollupFigures({ people: { companyId }, seed }: BusyCompany): Promise<Figure[]> {
  const figures: Figure[] = [];
  for (const [kind, tables] of [
    ['engagement-counts', ['workout_sessions', 'chat_messages', 'survey_completions']],
    ['muscle-load', ['workout_sessions', 'workout_session_exercises']],
  ] as const) {
    const compute = () => portfolioRollupService.compute({ companyId, kind, since: seed.day(-30) });
    const time = await parseAll(tables);
    figures.push(
      ...(await timeAndStall(`${kind} of 5,000 clients`, compute, { time, limit: 1.5 })),
    );
  }
  return figures;
}

export const run = () =>
  onStandInDesktop(async (): Promise<readonly Figure[]> => {
    installHealthProtection();
    await sdkStorage.initialize();
    // The constructor binds the owner and writes rows, so the store has to be initialized by now.
    const company = new BusyCompany(PORTFOLIO);
    const engagement = await engagementFigures(company);
    const portfolio = await portfolioFigures(company);
    // Has to stay behind the engagement and portfolio figures, which are meant for 500 clients,
    // and ahead of the rollups, which are named for 5,000.
    company.grow();
    const rollups = await rollupFigures(company);
    sdkStorage.close();
    return [...engagement, ...portfolio, ...rollups];
  });
