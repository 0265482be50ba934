import { createHash } from 'node:crypto';

/**
 * The seam at which the outbox tells what became of local saves. The sync diagnosis installs
 * itself here; until it does, nothing is recorded and nothing is computed.
 */
export interface SyncObservation {
  readonly resource: string;
  readonly object_id: string;
  readonly stage: 'local_saved' | 'superseded' | 'queued';
  readonly reason: 'none' | 'cancelled';
  readonly revision: string;
  readonly mutation_id?: string;
}

export type SyncExchange = 'upload' | 'download';

type ObservationSink = (
  observation: SyncObservation,
  accountId: string | null,
  companyId: string | null,
) => void;
type TransportSink = (
  direction: SyncExchange,
  accountId: string | null,
  companyId: string | null,
) => void;

let sinks: { readonly observed: ObservationSink; readonly exchanged: TransportSink } | null = null;

export function setSyncDiagnosticSink(observed: ObservationSink, exchanged: TransportSink): void {
  sinks = { observed, exchanged };
}

export const isSyncObserved = (): boolean => sinks !== null;

export const observeSync: ObservationSink = (...observation) => sinks?.observed(...observation);

/** An exchange with the server has succeeded. */
export const observeExchange: TransportSink = (...exchange) => sinks?.exchanged(...exchange);

const OWN_RESOURCE: ReadonlySet<string> = new Set([
  'workout_plans',
  'workouts',
  'workout_exercises',
]);

/** Tables outside the workout plans share one entry of the trail. */
export const diagnosticResource = (table: string): string =>
  OWN_RESOURCE.has(table) ? table : 'other';

export const diagnosticMutationID = (idempotencyKey: string): string =>
  createHash('sha256').update(idempotencyKey).digest('hex');
