/*
 * Caches one user's flags in memory and asks the server again once they are old, empty or
 * explicitly refused by `force`. Each read first compares the cache's owner with the current user
 * and empties it if they differ. A failed request is logged and leaves the cache as it was.
 */
import { asRecord } from '@shared/core/guards';
import { logger } from '../../logger';
import { callEndpoint } from '../sdk/call-endpoint';
import { ContractsApiError } from '../sdk/contracts-api-error';
import { mainSdkService } from '../sdk/main-sdk-service';

type Flags = Readonly<Record<string, boolean>>;

/**
 * The signed-in user's feature flags, fetched when a window asks. They are bound to their owner
 * instead of being cleared at sign-out, so the next account never sees them, not even offline.
 */
export class FeatureFlagsService {
  private readonly ttlMs = 5 * 60_000;
  private flags: Flags = {};
  private lastFetched = 0;
  private ownerId: string | null = null;

  constructor(
    private readonly userId: () => string | null,
    private readonly request: () => Promise<unknown>,
  ) {}

  /** Never fails: without a response it returns what is cached. */
  async fetchFlags(force = false): Promise<Flags> {
    const owner = this.ensureOwner();
    // An empty cache is never fresh, so a user without flags causes a request at each call.
    const isFresh =
      Date.now() - this.lastFetched < this.ttlMs && Object.keys(this.flags).length > 0;
    if (isFresh && !force) return this.getAll();
    if (!owner) {
      logger.info('[FeatureFlags] No auth token — returning cached flags');
      return this.getAll();
    }
    // `logFetchFailure` returns nothing, so after a failure `response` is undefined and the cached
    // flags are returned.
    const response = await this.request().then(asRecord, logFetchFailure);
    // The user may have changed during the request, or `clear` may have reset the owner. Storing
    // the answer then would give one user's flags to another.
    if (this.userId() !== owner || this.ownerId !== owner) return {};
    if (response) {
      // Only a literal true switches a flag on: 'true' and 1 become false.
      const flags = Object.entries(response).map(([key, value]) => [key, value === true]);
      this.flags = Object.fromEntries(flags);
      this.lastFetched = Date.now();
      logger.info('[FeatureFlags] Fetched', flags.length);
    }
    return this.getAll();
  }

  isEnabled(key: string): boolean {
    return this.getAll()[key] === true;
  }

  getAll(): Flags {
    this.ensureOwner();
    // A copy, so callers can't change the cache.
    return { ...this.flags };
  }

  clear(): void {
    this.flags = {};
    this.lastFetched = 0;
    this.ownerId = null;
  }

  private ensureOwner(): string | null {
    const userId = this.userId();
    // Must come before the new owner is set, since `clear` also resets the owner.
    if (userId !== this.ownerId) this.clear();
    this.ownerId = userId;
    return userId;
  }
}

function logFetchFailure(error: unknown): void {
  if (error instanceof ContractsApiError) {
    logger.warn(`[FeatureFlags] Server returned ${error.status}`);
  } else {
    logger.warn('[FeatureFlags] Fetch failed:', error);
  }
}

export const featureFlagsService = new FeatureFlagsService(
  () => mainSdkService.getUserId(),
  () => callEndpoint('GET /api/v2/feature-flags'),
);
