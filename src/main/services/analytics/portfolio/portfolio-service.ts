import type {
  PortfolioExerciseSummary,
  PortfolioMetrics,
} from '@shared/analytics/portfolio-metrics';
import type { SurveyPortfolioResult } from '@shared/surveys/survey-portfolio';
import { mainSdkService } from '../../sdk/main-sdk-service';
import { type AnalyticsService, analyticsService } from '../analytics-service';
import { computeClientOutline, type ProgressListener } from '../client/client-bundle';
import { readContracts, type Subject } from '../client/consistency-rows';
import type { JobReads } from '../job-reads';
import { withOneRetry } from '../read-scope';
import { ExerciseTally, readExerciseSummaries } from './exercise-tally';
import { PerClientCache } from './per-client-cache';
import { type PortfolioSubject, portfolioClientIds, type Viewer } from './portfolio-clients';
import { portfolioFigures } from './portfolio-figures';
import { type PortfolioMember, toPortfolioMember } from './portfolio-member';
import { computeSurveyPortfolio } from './survey-portfolio';

export interface PortfolioOptions extends Pick<PortfolioSubject, 'portfolioScope'> {
  /** Publishes no snapshots of the clients. */
  readonly liveRead?: boolean;
  readonly skipCache?: boolean;
}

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
  /** The trainers whose next portfolio uses no cached figures. */
  readonly #cleared = new Set<string>();

  constructor(
    private readonly clients: AnalyticsService,
    private readonly viewer: () => Viewer,
  ) {
    this.#members = new PerClientCache(clients);
    this.#exercises = new PerClientCache(clients);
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
    const metrics = await this.#run(subject, async ({ clientIds, reads }) => {
      const members = await this.#members.readAll(
        {
          clientIds,
          companyId,
          skipCache: skipCache || !options.liveRead,
          compute: (own, client) => this.#computeMember(own, client, options),
          onProgress: (done) => {
            const percent = Math.floor((100 * done) / clientIds.length);
            if (percent > reported && percent < 100) onProgress({ stage: 'clients', percent });
            reported = Math.max(reported, percent);
          },
        },
        reads,
      );
      await reads.checkpoint();
      return portfolioFigures(members, Date.now());
    });
    onProgress({ stage: 'complete', percent: 100 });
    return metrics;
  }

  getPortfolioExercises(trainerId: string, companyId: string): Promise<PortfolioExerciseSummary[]> {
    return this.#run({ trainerId, companyId }, async ({ clientIds, reads }) => {
      // Compared only at the end: comparing every client after every query would be quadratic.
      const inputs = this.clients.scope();
      for (const clientId of clientIds) inputs.watch(clientId);
      const request = {
        clientIds,
        companyId,
        sharedRevision: reads.catalog.revision(),
        compute: readExerciseSummaries,
      };
      const tally = new ExerciseTally();
      for (const summaries of await this.#exercises.readAll(request, reads))
        tally.addClient(summaries);
      inputs.assertCurrent();
      return tally.summaries();
    });
  }

  computeSurveyPortfolio(subject: PortfolioSubject, days: number): Promise<SurveyPortfolioResult> {
    return this.#run(subject, ({ clientIds, reads }) =>
      computeSurveyPortfolio(reads, clientIds, subject.companyId, days),
    );
  }

  clearPortfolioCache(trainerId: string): void {
    this.#cleared.add(trainerId);
  }

  clearCache(): void {
    this.#members.clear();
    this.#exercises.clear();
    this.#cleared.clear();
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

export const portfolioService = new PortfolioService(analyticsService, () => ({
  userId: mainSdkService.getUserId(),
  companyId: mainSdkService.getEffectiveTenantId(),
  roles: mainSdkService.getUserRoles(),
}));
