import type {
  PortfolioExerciseSummary,
  PortfolioMetrics,
} from '@shared/analytics/portfolio-metrics';
import type { SurveyPortfolioResult } from '@shared/surveys/survey-portfolio';
import { mainSdkService } from '../../sdk/main-sdk-service';
import { type AnalyticsService, analyticsService } from '../analytics-service';
import { computeClientOutline, type ProgressListener } from '../client/client-bundle';
import { readContracts } from '../client/consistency-rows';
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
    { portfolioScope, liveRead, skipCache }: PortfolioOptions = {},
    onProgress: ProgressListener = () => {},
  ): Promise<PortfolioMetrics> {
    const options = {
      companyId,
      liveRead,
      skipCache: this.#cleared.delete(trainerId) || skipCache,
    };
    let reported = -1;
    const subject = { trainerId, companyId, portfolioScope };
    const metrics = await this.#run(subject, async ({ clientIds, reads }) => {
      const members: PortfolioMember[] = [];
      for (const id of clientIds) {
        const report = () => {
          const percent = Math.floor((100 * members.length) / clientIds.length);
          if (percent > reported) onProgress({ stage: 'clients', percent });
          reported = Math.max(reported, percent);
        };
        members.push(await this.#memberOf(id, options, reads, report));
      }
      await reads.checkpoint();
      return portfolioFigures(members, Date.now());
    });
    onProgress({ stage: 'complete', percent: 100 });
    return metrics;
  }

  getPortfolioExercises(trainerId: string, companyId: string): Promise<PortfolioExerciseSummary[]> {
    return this.#run({ trainerId, companyId }, async ({ clientIds, reads }) => {
      const tally = new ExerciseTally();
      // Compared only at the end: comparing every client after every query would be quadratic.
      const inputs = this.clients.scope();
      for (const clientId of clientIds) {
        inputs.watch(clientId);
        const request = { clientId, companyId, sharedRevision: reads.catalog.revision() };
        tally.addClient(await this.#exercises.read(request, reads, readExerciseSummaries));
      }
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

  /** Cached members come so fast that reporting their progress would take longer than they do. */
  #memberOf(
    clientId: string,
    options: PortfolioOptions & { readonly companyId: string },
    sharedReads: JobReads,
    onComputing: () => void,
  ): Promise<PortfolioMember> {
    const { companyId, liveRead } = options;
    const request = { clientId, companyId, skipCache: options.skipCache || !liveRead };
    return this.#members.read(request, sharedReads, async (reads, subject) => {
      onComputing();
      // Only a snapshot needs all of a client's figures.
      const client = liveRead
        ? await computeClientOutline(reads, subject)
        : await this.clients.computeClientAnalytics(clientId, options, undefined, reads);
      const lastHealthSyncAt = subject.profile?.last_health_sync_at ?? null;
      return toPortfolioMember(client, lastHealthSyncAt, await readContracts(reads, subject));
    });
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
