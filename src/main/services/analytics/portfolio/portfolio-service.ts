import type {
  PortfolioExerciseSummary,
  PortfolioMetrics,
} from '@shared/analytics/portfolio-metrics';
import type { SurveyPortfolioResult } from '@shared/surveys/survey-portfolio';
import { mainSdkService } from '../../sdk/main-sdk-service';
import { type AnalyticsService, analyticsService } from '../analytics-service';
import { computeClientOutline, type ProgressListener } from '../client/client-bundle';
import { BUNDLE_DAYS } from '../client/client-data';
import { readContracts, readSubject } from '../client/consistency-rows';
import { loadSessionDetail } from '../client/session-detail';
import { daysBefore, isoInstant } from '../client/time-spans';
import type { JobReads } from '../job-reads';
import { withOneRetry } from '../read-scope';
import { RevisionResultCache } from '../revision-result-cache';
import { ExerciseTally } from './exercise-tally';
import { type PortfolioSubject, portfolioClientIds, type Viewer } from './portfolio-clients';
import { portfolioFigures } from './portfolio-figures';
import { type PortfolioMember, toPortfolioMember } from './portfolio-member';
import { computeSurveyPortfolio } from './survey-portfolio';

export interface PortfolioOptions extends Pick<PortfolioSubject, 'portfolioScope'> {
  /** Publishes no snapshots of the clients. */
  readonly liveRead?: boolean;
  readonly skipCache?: boolean;
}

/**
 * Room for a whole company. Entries end with any change of the client's rows anyway; the hour only
 * bounds how far the rolling windows may lag behind the clock.
 */
const CACHE_LIMITS = { maxEntries: 16_384, maxBytes: 64 * 1024 * 1024, ttlMs: 60 * 60_000 };

interface PortfolioJob {
  readonly clientIds: readonly string[];
  readonly reads: JobReads;
}

/**
 * Figures over all clients of a member of staff. Only the clients' own figures are cached, so after
 * one client's change a portfolio computes just that client again.
 */
export class PortfolioService {
  readonly #members = new RevisionResultCache<PortfolioMember>(CACHE_LIMITS);
  /** The trainers whose next portfolio uses no cached figures. */
  readonly #cleared = new Set<string>();

  constructor(
    private readonly clients: AnalyticsService,
    private readonly viewer: () => Viewer,
  ) {}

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
        const percent = Math.floor((100 * members.length) / clientIds.length);
        if (percent > reported) onProgress({ stage: 'clients', percent });
        reported = Math.max(reported, percent);
        members.push(await this.#memberOf(id, options, reads));
      }
      await reads.checkpoint();
      return portfolioFigures(members, Date.now());
    });
    onProgress({ stage: 'complete', percent: 100 });
    return metrics;
  }

  /** Of the completed sessions of the last 90 days. */
  getPortfolioExercises(trainerId: string, companyId: string): Promise<PortfolioExerciseSummary[]> {
    return this.#run({ trainerId, companyId }, async ({ clientIds, reads }) => {
      const tally = new ExerciseTally();
      const since = daysBefore(Date.now(), BUNDLE_DAYS);
      // Compared only at the end: comparing every client after every query would be quadratic.
      const inputs = this.clients.scope();
      for (const user_id of clientIds) {
        inputs.watch(user_id);
        const sessions = await reads.rows('workout_sessions', {
          user_id,
          status: 'completed',
          started_at: { gte: isoInstant(since) },
        });
        const dated = sessions.map(({ id, started_at }) => ({
          id,
          at: Date.parse(started_at ?? ''),
        }));
        tally.addClient(await loadSessionDetail(reads, dated));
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
    this.#cleared.clear();
  }

  async #memberOf(
    clientId: string,
    options: PortfolioOptions & { readonly companyId: string },
    sharedReads: JobReads,
  ): Promise<PortfolioMember> {
    const { companyId, liveRead, skipCache } = options;
    const scope = this.clients.clientScope(clientId);
    const [key, revision] = [`${clientId} ${companyId}`, scope.watch(clientId)];
    const reads = sharedReads.within(scope.assertCurrent);
    await reads.checkpoint();
    const cached = liveRead && !skipCache && this.#members.get(key, revision);
    if (cached) return cached;

    const subject = await readSubject(reads, clientId, companyId);
    // Only a snapshot needs all of a client's figures.
    const client = liveRead
      ? await computeClientOutline(reads, subject)
      : await this.clients.computeClientAnalytics(clientId, options, undefined, reads);
    const member = toPortfolioMember(
      client,
      subject.profile?.last_health_sync_at ?? null,
      await readContracts(reads, subject),
    );
    if (reads.isComplete) this.#members.set(key, revision, member, subject.timeZone);
    return member;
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
