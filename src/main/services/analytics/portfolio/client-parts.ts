/*
 * Computes what single clients contribute to a portfolio and keeps it in three caches: members,
 * exercise summaries and surveys. A read hands its cache the client ids, the company and a
 * function that computes one client's part. Members can also be backed by stored summaries, and
 * callers can ask which are missing or what was last known. Queries go through the JobReads of the
 * calling job, so they take their turn and stop counting once its scope is superseded.
 */
import type { PortfolioExerciseSummary } from '@shared/analytics/portfolio-metrics';
import type { AnalyticsService, ClientReadOptions } from '../analytics-service';
import { computeClientOutline } from '../client/client-bundle';
import { readContracts, type Subject } from '../client/consistency-rows';
import type { JobReads } from '../job-reads';
import { readExerciseSummaries } from './exercise-tally';
import { PerClientCache } from './per-client-cache';
import { hasBegun, type PortfolioMember, toPortfolioMember } from './portfolio-member';
import type { StoredSummaries } from './stored-summaries';
import { type ClientSurveys, readClientSurveys } from './survey-portfolio';

/** Some clients of a company, and the queries of the computation that wants them. */
export interface ClientJob {
  readonly clientIds: readonly string[];
  readonly companyId: string;
  readonly reads: JobReads;
}

type MemberOptions = Pick<ClientReadOptions, 'liveRead' | 'skipCache'> &
  Pick<Parameters<PerClientCache<PortfolioMember>['readAll']>[0], 'begin' | 'onProgress'>;

/** What each client adds to the figures over many, kept until that client's rows change. */
export class ClientParts {
  readonly #members: PerClientCache<PortfolioMember>;
  readonly #exercises: PerClientCache<PortfolioExerciseSummary[]>;
  readonly #surveys: PerClientCache<ClientSurveys>;

  constructor(
    private readonly clients: AnalyticsService,
    stored: StoredSummaries<PortfolioMember> | null,
  ) {
    this.#members = new PerClientCache(clients, stored);
    this.#exercises = new PerClientCache(clients);
    this.#surveys = new PerClientCache(clients);
  }

  members(job: ClientJob, options: MemberOptions): Promise<readonly PortfolioMember[]> {
    return this.#members.readAll(this.#membersOf(job, options), job.reads);
  }

  /** The clients whose member isn't known, or out of date. */
  async missingMembers(job: ClientJob): Promise<readonly string[]> {
    // Asked as a live read, because #membersOf sets skipCache without liveRead, and the question
    // here is what the cache holds.
    const { missing } = await this.#members.findAll(
      this.#membersOf(job, { liveRead: true }),
      job.reads,
    );
    return missing;
  }

  /** As they were last computed, even if they are out of date. */
  knownMembers({ clientIds, reads }: ClientJob) {
    return this.#members.findKnown(clientIds, reads);
  }

  exercises({ clientIds, companyId, reads }: ClientJob) {
    const request = {
      clientIds,
      companyId,
      sharedRevision: reads.catalog.revision(),
      // Contracts are read first, so a client whose contract hasn't begun by today gets an empty
      // list without a read of the exercise summaries.
      compute: async (own: JobReads, subject: Subject) =>
        hasBegun(await readContracts(own, subject), subject.today)
          ? readExerciseSummaries(own, subject)
          : [],
    };
    return this.#exercises.readAll(request, reads);
  }

  surveys({ clientIds, companyId, reads }: ClientJob, days: number) {
    // The number of days shapes the result, so it goes into the revision beside the catalogue's.
    // Otherwise surveys over 30 days could pass for those over 90.
    const request = {
      clientIds,
      companyId,
      sharedRevision: `${days} ${reads.catalog.revision()}`,
      compute: (own: JobReads, { clientId }: Subject) =>
        readClientSurveys(own, clientId, companyId, days),
    };
    return this.#surveys.readAll(request, reads);
  }

  clear(): void {
    this.#members.clear();
    this.#exercises.clear();
    this.#surveys.clear();
  }

  #membersOf({ clientIds, companyId }: ClientJob, options: MemberOptions) {
    // Splits off begin and onProgress, which go to the cache as they are. A call without liveRead
    // skips the cache even if skipCache isn't set.
    const { liveRead, skipCache, ...listeners } = options;
    return {
      ...listeners,
      clientIds,
      companyId,
      skipCache: skipCache || !liveRead,
      compute: (reads: JobReads, subject: Subject) => this.#computeMember(reads, subject, options),
    };
  }

  /**
   * The live outline and the full analytics both end in toPortfolioMember, so callers get the same
   * type either way. An empty companyId is left out of the options and not passed on.
   */
  async #computeMember(reads: JobReads, subject: Subject, { liveRead, skipCache }: MemberOptions) {
    const { clientId, companyId, today } = subject;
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
    return toPortfolioMember(client, contracts, today);
  }
}
