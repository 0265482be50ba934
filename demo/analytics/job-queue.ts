/*
 * Keeps a list of jobs per user and moves each from pending through running to a result or an
 * error. `jobsOf` does the work: it reads the stored list, steps the jobs that are due, saves what
 * changed and sets a timer that calls it again. Submitting goes through it too, so requests and
 * timers advance jobs alike. The list lives in the documents, the timers only in memory.
 */
import { createHash, randomUUID } from 'node:crypto';
import {
  type AnalyticsJobType,
  analyticsJobSchema,
  analyticsJobTypeSchema,
  jobConfigSchema,
} from '@shared/analytics/analytics-jobs';
import { isActiveJob } from '@shared/analytics/job-status';
import type { UnknownRecord } from '@shared/core/guards';
import { DAY_MS } from '@shared/days/civil-day';
import { z } from 'zod';
import type { Caller } from '../people/caller';
import type { ServerParts } from '../route-family';
import { WORKERS } from './workers';

/** Long enough to see each state, and to cancel a queued job. */
const QUEUED_MS = 2500;
const RUNNING_MS = 1000;
const RESULT_LIFETIME_MS = 15 * 60_000;
const DOCUMENT = 'analytics-jobs';

const storedJob = analyticsJobSchema.extend({
  jobType: analyticsJobTypeSchema,
  createdAt: z.string(),
  config: jobConfigSchema,
  /** When the job takes its next step, on the server's clock. */
  dueAt: z.number(),
});
export type StoredJob = z.infer<typeof storedJob>;

/** Each user's analyses of the last day. They move on with the server's clock. */
export class JobQueue {
  /**
   * One timer per user id, set for the earliest step among that user's jobs.
   */
  readonly #timers = new Map<string, NodeJS.Timeout>();

  constructor(private readonly parts: ServerParts) {}

  /** Newest first. Also takes up the jobs that a restart interrupted. */
  jobsOf(caller: Caller): StoredJob[] {
    const now = this.parts.database.clock.now();
    const stored = this.#stored(caller);
    // A due job takes one step per call. Submitted at 0, it runs from 2500 and finishes at 3500;
    // if nobody calls before 10000, it only starts running then and is due at 11000.
    const jobs = stored
      .filter(({ createdAt }) => Date.parse(createdAt) > now - DAY_MS)
      .map((job) => (isActiveJob(job) && job.dueAt <= now ? this.#step(caller, job, now) : job));
    // A dropped job and a stepped one both break the match by identity. Saving only then matters,
    // since `#store` also publishes a hint: a client that reads again on each hint would never
    // stop.
    if (stored.some((job, index) => job !== jobs[index])) this.#store(caller, jobs);
    this.#wakeForNextStep(caller, jobs, now);
    return jobs;
  }

  submit(caller: Caller, clientId: string, jobType: AnalyticsJobType, config: UnknownRecord) {
    const now = this.parts.database.clock.now();
    const parameters = JSON.stringify([clientId, jobType, config]);
    const job: StoredJob = {
      id: randomUUID(),
      companyId: this.parts.reach.company(caller),
      clientId,
      jobType,
      config,
      status: 'pending',
      createdAt: new Date(now).toISOString(),
      paramsHash: createHash('sha256').update(parameters).digest('hex'),
      dueAt: now + QUEUED_MS,
    };
    // `jobsOf` may save the list itself, so it has to run before the new job is stored.
    const jobs = [job, ...this.jobsOf(caller)];
    this.#store(caller, jobs);
    this.#wakeForNextStep(caller, jobs, now);
    return job;
  }

  /**
   * Does not look at the status, so the caller has to make sure that the job is still pending.
   */
  cancel(caller: Caller, id: string): void {
    const jobs = this.#stored(caller);
    this.#store(
      caller,
      jobs.map((job) => (job.id === id ? { ...job, status: 'cancelled' } : job)),
    );
  }

  #step(caller: Caller, job: StoredJob, now: number): StoredJob {
    if (job.status === 'pending') return { ...job, status: 'running', dueAt: now + RUNNING_MS };
    try {
      const worker = WORKERS[job.jobType];
      if (!worker) throw new Error(`No worker computes ${job.jobType} jobs`);
      const computedAt = new Date(now).toISOString();
      // The worker must be synchronous: spreading a promise would leave nothing but `computedAt`.
      const result = { ...worker(this.parts, caller, job.config, job.clientId), computedAt };
      const expiresAt = new Date(now + RESULT_LIFETIME_MS).toISOString();
      return { ...job, status: 'completed', result, expiresAt };
    } catch (error) {
      const errorMessage = error instanceof Error ? error.message : String(error);
      return { ...job, status: 'failed', errorMessage };
    }
  }

  #wakeForNextStep(caller: Caller, jobs: readonly StoredJob[], now: number): void {
    clearTimeout(this.#timers.get(caller.userId));
    const waits = jobs.filter(isActiveJob).map(({ dueAt }) => dueAt - now);
    if (waits.length === 0) return;
    // If the server's clock is still short of `dueAt` when the timer fires, `jobsOf` leaves the
    // job alone and sets a new timer. `unref` keeps a waiting timer from holding the process open.
    const timer = setTimeout(() => this.jobsOf(caller), Math.min(...waits)).unref();
    this.#timers.set(caller.userId, timer);
  }

  #stored({ userId }: Caller): StoredJob[] {
    return z.array(storedJob).parse(this.parts.documents.read(DOCUMENT, userId).jobs ?? []);
  }

  #store({ userId }: Caller, jobs: readonly StoredJob[]): void {
    this.parts.documents.replace(DOCUMENT, userId, { jobs });
    this.parts.broker.publish(userId, 'sync-hints', { t: 'analytics_jobs', op: 'updated' });
  }
}
