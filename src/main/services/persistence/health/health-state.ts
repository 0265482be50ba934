import { z } from 'zod';

const pendingWithdrawal = z.object({
  acceptanceId: z.string(),
  /** Stays the same however often the request is sent. */
  requestId: z.string(),
  scope: z.string(),
  sequence: z.string(),
});

/** A withdrawal that the server has not confirmed yet; it is sent again until it is. */
export type PendingWithdrawal = Readonly<z.infer<typeof pendingWithdrawal>>;

const texts = z.array(z.string()).readonly().default([]);
const textByKey = z.record(z.string(), z.string()).readonly().default({});
const numberByKey = z.record(z.string(), z.number()).readonly().default({});

const healthState = z.object({
  /** By scope, the largest epoch that the server has reported. */
  epochs: numberByKey,
  /** Acceptance id to scope. */
  receipts: textByKey,
  /** Scopes without consent. */
  blocked: texts,
  withdrawals: z.array(pendingWithdrawal).readonly().default([]),
  /** The server is still erasing. */
  processing: z.boolean().default(false),
  /** By scope, the latest time up to which data was erased; outlives a new consent. */
  cutoffs: textByKey,
  /** Erasures that need no further check. */
  completed: texts,
  deniedMedia: texts,
  /** What clients don't share with the company (any longer), as sharing keys. */
  sharingDenied: texts,
  /** By sharing key, the number of its changes. */
  sharingVersions: numberByKey,
  /** By sharing key, the change after which its history was pulled again. */
  sharingRecoveredVersions: numberByKey,
  sharingMedia: z.record(z.string(), z.array(z.string()).readonly()).readonly().default({}),
});

/**
 * What one user's own consents, and those of the company's clients, allow on this machine.
 * A state never changes: every step makes a new one.
 */
export type HealthState = Readonly<z.infer<typeof healthState>>;

/** Throws for a damaged record: queries must never run under a partial state. */
export const parseHealthState = (stored: unknown): HealthState => healthState.parse(stored);

/** Memoises, per state, a value that many rows need. */
export function perState<T>(compute: (state: HealthState) => T): (state: HealthState) => T {
  const known = new WeakMap<HealthState, { readonly value: T }>();
  return (state) => {
    const computed = known.get(state) ?? { value: compute(state) };
    known.set(state, computed);
    return computed.value;
  };
}
