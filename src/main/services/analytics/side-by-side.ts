import { slices } from '@shared/core/slices';
import type { JobReads } from './job-reads';

/** Their rows are in memory together. */
const CLIENTS = 32;

/** Computes something of each client, a few clients at a time, which share their queries. */
export async function sideBySide<T>(
  job: JobReads,
  clientIds: readonly string[],
  compute: (reads: JobReads, clientId: string) => Promise<T>,
): Promise<T[]> {
  const results: T[] = [];
  const reads = job.merging();
  for (const some of slices(clientIds, CLIENTS)) {
    results.push(...(await Promise.all(some.map((clientId) => compute(reads, clientId)))));
  }
  return results;
}
