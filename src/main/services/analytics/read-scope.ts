import { AnalyticsReadSupersededError } from '@shared/analytics/analytics-read';
import { sdkStorage } from '../persistence/sdk-storage';
import { mainSdkService } from '../sdk/main-sdk-service';

/** Everything outside a computation on which its result depends. */
export interface ReadPremises {
  /** The viewer, the company and the roles as one comparable text. */
  identity(): string;
  /** Moves with every change of rights or consent. */
  scopeRevision(): string;
  /** Without a client, it moves whenever anybody's does. */
  inputRevision(clientId?: string): string | null;
}

/** Its text is compared for every client of a portfolio, and nearly always the same. */
function sessionIdentity() {
  let known: readonly unknown[] = [];
  let text = '';
  return (): string => {
    const roles = mainSdkService.getUserRoles();
    const userId = mainSdkService.getUserId();
    const companyId = mainSdkService.getEffectiveTenantId();
    const owner = sdkStorage.getMirrorOwner();
    const parts = [userId, companyId, roles, owner];
    if (parts.some((part, index) => part !== known[index])) {
      text = JSON.stringify([userId, companyId, roles.toSorted(), owner]);
      known = parts;
    }
    return text;
  };
}

export const sessionPremises: ReadPremises = {
  identity: sessionIdentity(),
  scopeRevision: () => sdkStorage.getAnalyticsScopeRevision(),
  inputRevision: (clientId) => sdkStorage.getAnalyticsInputRevision(clientId),
};

/** The premises of one computation as they were when it began. Check it after every wait. */
export class ReadScope {
  readonly #identity: string;
  readonly #epoch: unknown;
  readonly #scopeRevision: string;
  readonly #inputs = new Map<string, string | null>();

  /** `epoch` changes when the caches that the result would enter are cleared. */
  constructor(
    private readonly premises: ReadPremises,
    private readonly epoch: () => string | number = () => 0,
  ) {
    this.#identity = premises.identity();
    this.#epoch = epoch();
    this.#scopeRevision = premises.scopeRevision();
  }

  /**
   * From now on a change of the client's rows ends the computation, too. Returns a text that is
   * equal for two computations exactly when they read the same state as the same viewer, with no
   * cache cleared in between.
   */
  watch(clientId: string): string {
    const revision = this.premises.inputRevision(clientId);
    this.#inputs.set(clientId, revision);
    return JSON.stringify([this.#identity, this.#epoch, this.#scopeRevision, revision]);
  }

  /** The changes after which trying again is pointless. */
  assertSameSession(): void {
    if (this.premises.identity() !== this.#identity)
      throw new AnalyticsReadSupersededError('identity');
    if (this.epoch() !== this.#epoch) throw new AnalyticsReadSupersededError('cache');
  }

  readonly assertCurrent = (): void => {
    this.assertSameSession();
    if (this.premises.scopeRevision() !== this.#scopeRevision) {
      throw new AnalyticsReadSupersededError('protection');
    }
    for (const [clientId, revision] of this.#inputs) {
      if (this.premises.inputRevision(clientId) !== revision)
        throw new AnalyticsReadSupersededError('inputs');
    }
  };
}

/** Runs a query once more when only its inputs or the viewer's rights changed underneath it. */
export async function withOneRetry<T>(session: ReadScope, read: () => Promise<T>): Promise<T> {
  try {
    return await read();
  } catch (error) {
    if (!(error instanceof AnalyticsReadSupersededError && error.retryable)) throw error;
    session.assertSameSession();
    return read();
  }
}
