import { setTimeout as pause } from 'node:timers/promises';
import type { EngagementOverview } from '@shared/analytics/engagement-overview';
import { type ShownClients, withFewerClients } from '@shared/analytics/fewer-clients';
import type {
  PortfolioExerciseSummary,
  PortfolioMetrics,
} from '@shared/analytics/portfolio-metrics';
import { slices } from '@shared/core/slices';
import {
  SURVEY_PORTFOLIO_DAYS,
  type SurveyPortfolioResult,
} from '@shared/surveys/survey-portfolio';
import { mainSdkService } from '../../sdk/main-sdk-service';
import { untilWindowsRest } from '../../windows-at-rest';
import { type AnalyticsService, analyticsService } from '../analytics-service';
import { computeClientOutline, type ProgressListener } from '../client/client-bundle';
import { readContracts, type Subject } from '../client/consistency-rows';
import type { JobReads } from '../job-reads';
import { withOneRetry } from '../read-scope';
import { engagementOverview } from './engagement-overview';
import { clientsWhoTrained, ExerciseTally, readExerciseSummaries } from './exercise-tally';
import { PerClientCache } from './per-client-cache';
import {
  clientIdsOf,
  companyContracts,
  type PortfolioSubject,
  portfolioClientIds,
  type Viewer,
} from './portfolio-clients';
import { portfolioFigures } from './portfolio-figures';
import { type PortfolioMember, toPortfolioMember } from './portfolio-member';
import { type StoredSummaries, storedMembers } from './stored-summaries';
import {
  type ClientSurveys,
  clientsWithSurveys,
  readClientSurveys,
  surveyPortfolio,
} from './survey-portfolio';

/** Clients who are computed within the time that a page may take to open. */
const COMPUTED_AT_ONCE = 64;
/** Fewer share less of their queries, but a screen that opens meanwhile soon has its turn. */
const PREPARED_AT_ONCE = 16;
/** Fewer, and the figures would say little about the whole. The others may have joined since. */
const KNOWN_SHARE = 0.9;
/** In which a portfolio is usually there, so that nobody needs the last known one. */
const READY_MS = 60;

export interface PortfolioOptions extends Pick<PortfolioSubject, 'portfolioScope'> {
  /** Publishes no snapshots of the clients. */
  readonly liveRead?: boolean;
  readonly skipCache?: boolean;
  /** All of them when absent. */
  readonly clients?: ShownClients;
}

const nameOf = ({ trainerId, companyId, portfolioScope }: PortfolioSubject): string =>
  JSON.stringify([trainerId, companyId, portfolioScope]);

interface PortfolioJob {
  readonly clientIds: readonly string[];
  readonly reads: JobReads;
}

/**
 * Figures over all clients of a member of staff. Only the clients' own figures are cached, so after
 * one client's change a portfolio computes just that client again.
 */
export class PortfolioService {
  readonly #members: PerClientCache<PortfolioMember>;
  readonly #exercises: PerClientCache<PortfolioExerciseSummary[]>;
  readonly #surveys: PerClientCache<ClientSurveys>;
  /** What a page shows meanwhile is found before anything is computed. */
  #recalling: Promise<PortfolioMetrics | null> = Promise.resolve(null);
  /** The trainers whose next portfolio uses no cached figures. */
  readonly #cleared = new Set<string>();
  /** Of each list of members, which the cache returns again while nobody has changed. */
  readonly #figures = new WeakMap<readonly PortfolioMember[], PortfolioMetrics>();
  /** When each portfolio was last computed, for those that were since the start. */
  readonly #computed = new Map<string, number>();

  constructor(
    private readonly clients: AnalyticsService,
    private readonly viewer: () => Viewer,
    private readonly stored: StoredSummaries<PortfolioMember, PortfolioMetrics> | null = null,
  ) {
    this.#members = new PerClientCache(clients, stored);
    this.#exercises = new PerClientCache(clients);
    this.#surveys = new PerClientCache(clients);
  }

  async computePortfolioMetrics(
    trainerId: string,
    companyId: string,
    options: PortfolioOptions = {},
    onProgress: ProgressListener = () => {},
  ): Promise<PortfolioMetrics> {
    const skipCache = this.#cleared.delete(trainerId) || options.skipCache;
    let reported = -1;
    const subject = { trainerId, companyId, portfolioScope: options.portfolioScope };
    // The page shows the last known figures, and next needs its other cards.
    if (!this.#computed.has(nameOf(subject)) && (await this.#recalling)) await untilWindowsRest();
    const metrics = await this.#run(subject, async ({ clientIds, reads }) => {
      const request = {
        ...this.#membersOf(clientIds, companyId, { ...options, skipCache }),
        onProgress(done: number) {
          const percent = Math.floor((100 * done) / clientIds.length);
          if (percent > reported && percent < 100) onProgress({ stage: 'clients', percent });
          reported = Math.max(reported, percent);
        },
      };
      return this.#figuresOf(subject, await this.#members.readAll(request, reads), reads);
    });
    // A page that nothing was computed for would only render once more before it has the figures.
    if (reported >= 0) onProgress({ stage: 'complete', percent: 100 });
    this.#computed.set(nameOf(subject), performance.now());
    return withFewerClients(metrics, options.clients);
  }

  async #figuresOf(
    subject: PortfolioSubject,
    members: readonly PortfolioMember[],
    reads: JobReads,
  ): Promise<PortfolioMetrics> {
    const now = Date.now();
    const known = this.#figures.get(members);
    if (known) return { ...known, lastUpdated: new Date(now).toISOString() };
    await reads.checkpoint();
    const metrics = await portfolioFigures(members, now, () => reads.checkpoint());
    this.#figures.set(members, metrics);
    this.stored?.storeTotals(nameOf(subject), withFewerClients(metrics, 'none'));
    return metrics;
  }

  /**
   * The portfolio as it was last known, to be shown while the current one takes a while: on the
   * first opening of a day, all clients of a large company are computed again. Null when it takes
   * no time, or too little is known.
   */
  getKnownPortfolio(
    subject: PortfolioSubject,
    options: Pick<PortfolioOptions, 'clients'> = {},
  ): Promise<PortfolioMetrics | null> {
    const known = this.#findKnownPortfolio(subject, options);
    this.#recalling = known.catch(() => null);
    return known;
  }

  async #findKnownPortfolio(
    subject: PortfolioSubject,
    { clients }: Pick<PortfolioOptions, 'clients'>,
  ): Promise<PortfolioMetrics | null> {
    const name = nameOf(subject);
    const lastTotals = () => (clients === 'none' ? this.stored?.readTotals(name) : undefined);
    if (this.#computed.has(name)) {
      const askedAt = performance.now();
      await pause(READY_MS);
      if (Number(this.#computed.get(name)) >= askedAt) return null;
    } else {
      // Finding out which clients' figures still hold already takes too long.
      const last = lastTotals();
      if (last) return last;
    }
    return this.#run(subject, async ({ clientIds, reads }) => {
      const request = this.#membersOf(clientIds, subject.companyId, { liveRead: true });
      const { missing } = await this.#members.findAll(request, reads);
      if (missing.length <= COMPUTED_AT_ONCE) return null;
      const totals = lastTotals();
      if (totals) return totals;
      const known = await this.#members.findKnown(clientIds, reads);
      if (known.length < KNOWN_SHARE * clientIds.length) return null;
      const since = known.reduce((first, { computedAt }) => Math.min(first, computedAt), Infinity);
      const figures = await portfolioFigures(
        known.map(({ value }) => value),
        since,
        () => reads.checkpoint(),
      );
      return withFewerClients(figures, clients);
    });
  }

  /** Of all the company's clients, whoever trains them. */
  getEngagementOverview(companyId: string): Promise<EngagementOverview> {
    return withOneRetry(this.clients.scope(), async () => {
      const reads = this.clients.reads(this.clients.scope());
      const contracts = await reads.run((reader) => companyContracts(reader, companyId));
      const request = this.#membersOf(clientIdsOf(contracts), companyId, { liveRead: true });
      const members = await this.#members.readAll(request, reads);
      return engagementOverview(members, contracts, reads);
    });
  }

  /** Computes the signed-in member's clients ahead, while the windows need nothing. */
  async prepare(): Promise<void> {
    const { userId, companyId } = this.viewer();
    if (!userId || !companyId) return;
    const subject = { trainerId: userId, companyId };
    const inSteps = async (
      { assertCurrent }: JobReads,
      all: readonly string[],
      compute: (some: readonly string[]) => Promise<unknown>,
    ) => {
      for (const some of slices(all, PREPARED_AT_ONCE)) {
        await untilWindowsRest();
        assertCurrent();
        await compute(some);
      }
    };
    await this.#run(subject, async ({ clientIds, reads }) => {
      const membersOf = (some: readonly string[]) =>
        this.#membersOf(some, companyId, { liveRead: true });
      const { missing } = await this.#members.findAll(membersOf(clientIds), reads);
      await inSteps(reads, missing, (some) => this.#members.readAll(membersOf(some), reads));
    });
    await this.computePortfolioMetrics(userId, companyId, { liveRead: true });
    await this.#run(subject, async ({ clientIds, reads }) => {
      await inSteps(reads, await clientsWhoTrained(reads, clientIds), (some) =>
        this.#exercises.readAll(this.#exercisesOf(some, companyId, reads), reads),
      );
      const days = SURVEY_PORTFOLIO_DAYS;
      await inSteps(reads, await clientsWithSurveys(reads, clientIds, companyId, days), (some) =>
        this.#surveys.readAll(this.#surveysOf(some, companyId, days, reads), reads),
      );
    });
  }

  getPortfolioExercises(trainerId: string, companyId: string): Promise<PortfolioExerciseSummary[]> {
    return this.#run({ trainerId, companyId }, async ({ clientIds, reads }) => {
      const trained = await clientsWhoTrained(reads, clientIds);
      // Compared only at the end: comparing every client after every query would be quadratic.
      const inputs = this.clients.scope();
      for (const clientId of trained) inputs.watch(clientId);
      const request = this.#exercisesOf(trained, companyId, reads);
      const tally = new ExerciseTally();
      for (const summaries of await this.#exercises.readAll(request, reads))
        tally.addClient(summaries);
      inputs.assertCurrent();
      return tally.summaries();
    });
  }

  computeSurveyPortfolio(subject: PortfolioSubject, days: number): Promise<SurveyPortfolioResult> {
    const { companyId } = subject;
    return this.#run(subject, async ({ clientIds, reads }) => {
      const asked = await clientsWithSurveys(reads, clientIds, companyId, days);
      const request = this.#surveysOf(asked, companyId, days, reads);
      const surveys = await this.#surveys.readAll(request, reads);
      return surveyPortfolio(surveys, clientIds.length, days);
    });
  }

  clearPortfolioCache(trainerId: string): void {
    this.#cleared.add(trainerId);
  }

  clearCache(): void {
    this.#members.clear();
    this.#exercises.clear();
    this.#surveys.clear();
    this.#cleared.clear();
    this.#computed.clear();
  }

  #membersOf(clientIds: readonly string[], companyId: string, options: PortfolioOptions) {
    return {
      clientIds,
      companyId,
      skipCache: options.skipCache || !options.liveRead,
      begin: async (missing: number) => {
        if (missing > COMPUTED_AT_ONCE) await this.#recalling;
      },
      compute: (reads: JobReads, subject: Subject) => this.#computeMember(reads, subject, options),
    };
  }

  #exercisesOf(clientIds: readonly string[], companyId: string, { catalog }: JobReads) {
    return {
      clientIds,
      companyId,
      sharedRevision: catalog.revision(),
      compute: readExerciseSummaries,
    };
  }

  #surveysOf(clientIds: readonly string[], companyId: string, days: number, { catalog }: JobReads) {
    return {
      clientIds,
      companyId,
      sharedRevision: `${days} ${catalog.revision()}`,
      compute: (reads: JobReads, { clientId }: Subject) =>
        readClientSurveys(reads, clientId, companyId, days),
    };
  }

  async #computeMember(
    reads: JobReads,
    subject: Subject,
    { liveRead, skipCache }: PortfolioOptions,
  ) {
    const { clientId, companyId, profile } = subject;
    // Only a snapshot needs all of a client's figures.
    const client = liveRead
      ? await computeClientOutline(reads, subject)
      : await this.clients.computeClientAnalytics(
          clientId,
          { skipCache, ...(companyId && { companyId }) },
          undefined,
          reads,
        );
    const contracts = await readContracts(reads, subject);
    return toPortfolioMember(client, profile?.last_health_sync_at ?? null, contracts);
  }

  #run<T>(subject: PortfolioSubject, compute: (job: PortfolioJob) => Promise<T>): Promise<T> {
    return withOneRetry(this.clients.scope(), async () => {
      const reads = this.clients.reads(this.clients.scope());
      const clientIds = await reads.run((reader) =>
        portfolioClientIds(reader, this.viewer(), subject),
      );
      const result = await compute({ clientIds, reads });
      reads.assertCurrent();
      return result;
    });
  }
}

export const portfolioService = new PortfolioService(
  analyticsService,
  () => ({
    userId: mainSdkService.getUserId(),
    companyId: mainSdkService.getEffectiveTenantId(),
    roles: mainSdkService.getUserRoles(),
  }),
  storedMembers,
);
