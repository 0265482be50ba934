import { setTimeout as pause } from 'node:timers/promises';
import type { EngagementOverview } from '@shared/analytics/engagement-overview';
import { type ShownClients, withFewerClients } from '@shared/analytics/fewer-clients';
import type {
  PortfolioExerciseSummary,
  PortfolioMetrics,
} from '@shared/analytics/portfolio-metrics';
import type { SurveyPortfolioResult } from '@shared/surveys/survey-portfolio';
import { mainSdkService } from '../../sdk/main-sdk-service';
import type { SessionIdentity } from '../../sdk/session-identity';
import { untilWindowsRest } from '../../windows-at-rest';
import { type AnalyticsService, analyticsService } from '../analytics-service';
import type { ProgressListener } from '../client/client-bundle';
import type { JobReads } from '../job-reads';
import { withOneRetry } from '../read-scope';
import { type ClientJob, ClientParts } from './client-parts';
import { engagementOverview } from './engagement-overview';
import { clientsWhoTrained, ExerciseTally } from './exercise-tally';
import {
  clientIdsOf,
  companyContracts,
  type PortfolioSubject,
  portfolioClientIds,
} from './portfolio-clients';
import { portfolioFigures } from './portfolio-figures';
import type { PortfolioMember } from './portfolio-member';
import { type StoredSummaries, storedMembers } from './stored-summaries';
import { clientsWithSurveys, surveyPortfolio } from './survey-portfolio';

/** Clients who are computed within the time that a page may take to open. */
const COMPUTED_AT_ONCE = 64;
/** Fewer, and the figures would say little about the whole. The others may have joined since. */
const KNOWN_SHARE = 0.9;
/** In which a portfolio is usually there, so that nobody needs the last known one. */
const READY_MS = 30;

export interface PortfolioOptions extends Pick<PortfolioSubject, 'portfolioScope'> {
  /** Publishes no snapshots of the clients. */
  readonly liveRead?: boolean;
  readonly skipCache?: boolean;
  /** All of them when absent. */
  readonly clients?: ShownClients;
}

const nameOf = ({ trainerId, companyId, portfolioScope }: PortfolioSubject): string =>
  JSON.stringify([trainerId, companyId, portfolioScope]);

/**
 * Figures over all clients of a member of staff. Only the clients' own figures are cached, so after
 * one client's change a portfolio computes just that client again.
 */
export class PortfolioService {
  readonly parts: ClientParts;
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
    readonly viewer: () => SessionIdentity,
    private readonly stored: StoredSummaries<PortfolioMember, PortfolioMetrics> | null = null,
  ) {
    this.parts = new ClientParts(clients, stored);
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
    const metrics = await this.run(subject, async (job) => {
      const members = await this.parts.members(job, {
        liveRead: options.liveRead,
        skipCache,
        begin: this.#untilRecalled,
        onProgress(done) {
          const percent = Math.floor((100 * done) / job.clientIds.length);
          if (percent > reported && percent < 100) onProgress({ stage: 'clients', percent });
          reported = Math.max(reported, percent);
        },
      });
      return this.#figuresOf(subject, members, job.reads);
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
    const now = reads.now();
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
    if (this.#computed.has(name)) {
      const askedAt = performance.now();
      await pause(READY_MS);
      if (Number(this.#computed.get(name)) >= askedAt) return null;
    }
    // Finding out which clients' figures still hold already takes too long.
    const totals = clients === 'none' && this.stored?.readTotals(name);
    if (totals) return totals;
    return this.run(subject, async (job) => {
      const missing = await this.parts.missingMembers(job);
      if (missing.length <= COMPUTED_AT_ONCE) return null;
      const known = await this.parts.knownMembers(job);
      if (known.length < KNOWN_SHARE * job.clientIds.length) return null;
      const since = known.reduce((first, { computedAt }) => Math.min(first, computedAt), Infinity);
      const figures = await portfolioFigures(
        known.map(({ value }) => value),
        since,
        () => job.reads.checkpoint(),
      );
      return withFewerClients(figures, clients);
    });
  }

  /** Of all the company's clients, whoever trains them. */
  getEngagementOverview(companyId: string): Promise<EngagementOverview> {
    return withOneRetry(this.clients.scope(), async () => {
      const reads = this.clients.reads(this.clients.scope());
      const contracts = await reads.run((reader) => companyContracts(reader, companyId));
      const job = { clientIds: clientIdsOf(contracts), companyId, reads };
      const members = await this.parts.members(job, {
        liveRead: true,
        begin: this.#untilRecalled,
      });
      return engagementOverview(members, reads);
    });
  }

  getPortfolioExercises(trainerId: string, companyId: string): Promise<PortfolioExerciseSummary[]> {
    return this.run({ trainerId, companyId }, async (job) => {
      const trained = await clientsWhoTrained(job.reads, job.clientIds);
      // Compared only at the end: comparing every client after every query would be quadratic.
      const inputs = this.clients.scope();
      for (const clientId of trained) inputs.watch(clientId);
      const tally = new ExerciseTally();
      for (const summaries of await this.parts.exercises({ ...job, clientIds: trained }))
        tally.addClient(summaries);
      inputs.assertCurrent();
      return tally.summaries();
    });
  }

  computeSurveyPortfolio(subject: PortfolioSubject, days: number): Promise<SurveyPortfolioResult> {
    return this.run(subject, async (job) => {
      const { clientIds, companyId, reads } = job;
      const asked = await clientsWithSurveys(reads, clientIds, companyId);
      const surveys = await this.parts.surveys({ ...job, clientIds: asked }, days);
      return surveyPortfolio(surveys, clientIds.length, days);
    });
  }

  clearPortfolioCache(trainerId: string): void {
    this.#cleared.add(trainerId);
  }

  clearCache(): void {
    this.parts.clear();
    this.#cleared.clear();
    this.#computed.clear();
  }

  readonly #untilRecalled = async (missing: number): Promise<void> => {
    if (missing > COMPUTED_AT_ONCE) await this.#recalling;
  };

  /** Computes something over the subject's clients, and again if their rows change underneath. */
  run<T>(subject: PortfolioSubject, compute: (job: ClientJob) => Promise<T>): Promise<T> {
    return withOneRetry(this.clients.scope(), async () => {
      const reads = this.clients.reads(this.clients.scope());
      const clientIds = await reads.run((reader) =>
        portfolioClientIds(reader, this.viewer(), subject),
      );
      const result = await compute({ clientIds, companyId: subject.companyId, reads });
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
