import { onServerBack, useSyncStore } from '@/stores/sync-store';
import type { FetchOutcome } from './media-fetch';

const RETRY_DELAYS_MS = [1000, 3000, 10_000];
/** An attempt that took this long for no answer met a server that hangs: asking again has to wait. */
const HUNG_AFTER_MS = 20_000;
const AFTER_HANG_MS = 60_000;
const PROCESSING_RETRY_MS = 3000;
const MAX_PROCESSING_RETRIES = 100;

/**
 * Repeats a fetch through transient failures and while the medium is being processed, and reports
 * every outcome that is worth showing. While the server is out of reach, it only waits for its return.
 * Returns the cancellation; nothing is reported after it.
 */
export function resolveMedia(
  fetch: () => Promise<FetchOutcome>,
  report: (outcome: FetchOutcome) => void,
): () => void {
  let timer: ReturnType<typeof setTimeout> | undefined;
  let isCancelled = false;
  let isWaitingForServer = false;
  let isServerBack = false;
  let hasHungBefore = false;

  async function attempt(failures: number, polls: number): Promise<void> {
    clearTimeout(timer);
    isWaitingForServer = false;
    isServerBack = false;
    const startedAt = Date.now();
    const outcome = await fetch();
    if (isCancelled) return;
    const hasHung = !outcome.isAnswered && Date.now() - startedAt > HUNG_AFTER_MS;
    const canSucceed = isServerBack || (!hasHung && useSyncStore.getState().isOnline);
    const delay = outcome.retryable && canSucceed ? RETRY_DELAYS_MS[failures] : undefined;
    if (delay !== undefined) {
      timer = setTimeout(attempt, delay, failures + 1, polls);
      return;
    }
    isWaitingForServer = outcome.retryable ?? false;
    report(outcome);
    if (outcome.retryable && hasHung && !hasHungBefore) {
      hasHungBefore = true;
      timer = setTimeout(attempt, AFTER_HANG_MS, 0, polls);
    }
    if (outcome.pending && polls < MAX_PROCESSING_RETRIES) {
      timer = setTimeout(attempt, PROCESSING_RETRY_MS, 0, polls + 1);
    }
  }

  const release = onServerBack(() => {
    isServerBack = true;
    if (isWaitingForServer) void attempt(0, 0);
  });
  void attempt(0, 0);
  return () => {
    isCancelled = true;
    release();
    clearTimeout(timer);
  };
}
