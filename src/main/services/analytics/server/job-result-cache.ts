import type { AnalyticsJob } from '@shared/analytics/analytics-jobs';
import { instantMs } from '@shared/days/client-day';

const DEFAULT_TTL_MS = 15 * 60_000;

interface Entry {
  readonly job: AnalyticsJob;
  readonly expiresAt: number;
  readonly viewer: string;
}

/**
 * Completed jobs, by the hash of their parameters. A job's update event names no job, so windows
 * query every job they show again; a completed one can't have changed.
 */
export class JobResultCache {
  readonly #entries = new Map<string, Entry>();

  /** `viewer` identifies the account and its rights: a result is served only under the same. */
  keep(job: AnalyticsJob, viewer: string): void {
    const now = Date.now();
    for (const [hash, { expiresAt }] of this.#entries) {
      if (expiresAt <= now) this.#entries.delete(hash);
    }
    if (job.status !== 'completed' || !job.result || !job.paramsHash) return;
    const expiresAt = instantMs(job.expiresAt) ?? now + DEFAULT_TTL_MS;
    this.#entries.set(job.paramsHash, { job, expiresAt, viewer });
  }

  find(jobId: string, viewer: string): AnalyticsJob | null {
    const entry = [...this.#entries.values()].find(({ job }) => job.id === jobId);
    return entry?.viewer === viewer && entry.expiresAt > Date.now() ? entry.job : null;
  }

  clearCache(): void {
    this.#entries.clear();
  }
}
