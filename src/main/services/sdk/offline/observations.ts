import { isOneOf } from '@shared/core/guards';
import {
  type DiagnosticReason,
  type DiagnosticResource,
  type DiagnosticStage,
  TRACED_TABLES,
} from '@shared/mirror/sync-diagnosis';
import { sha256 } from '../../sha256';

/**
 * The seam at which the outbox reports the outcome of local saves. The sync diagnosis installs
 * itself here; until it does, nothing is recorded and nothing is computed.
 */
export interface SyncObservation {
  readonly resource: string;
  readonly object_id: string;
  readonly stage: DiagnosticStage;
  readonly reason: DiagnosticReason;
  readonly attempts?: number;
  readonly http_status?: number;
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

/** Tables outside the workout plans share one entry of the trail. */
export const diagnosticResource = (table: string): DiagnosticResource =>
  isOneOf(TRACED_TABLES, table) ? table : 'other';

const REASON_RULES: readonly [DiagnosticReason, status: number, ...codes: string[]][] = [
  ['authentication_required', 401, 'unauthorized'],
  ['rejected', 403, 'permission_denied'],
  ['route_missing', 404, 'route_missing'],
  ['backoff', 429],
];

const REASON_CODES: readonly [DiagnosticReason, RegExp][] = [
  ['conflict', /^(conflict_|409$)/],
  ['dependency', /^(fk_parent_missing|foreign_key_violation|23503)$/],
  ['validation', /^(validation_error|assigned_twice|missing_required_fields|invalid_id|422)$/],
  ['network', /^(network_error|fetch_failed|offline)$/],
];

/** Reduces a refusal to a listed word, since the server's own text may quote the row. */
export function diagnosticReason(code = '', status = 0): DiagnosticReason {
  const rule = REASON_RULES.find(([, own, ...codes]) => own === status || codes.includes(code));
  if (rule) return rule[0];
  if (status >= 500) return 'server';
  return REASON_CODES.find(([, pattern]) => pattern.test(code))?.[0] ?? 'unknown';
}

export const diagnosticMutationID = (idempotencyKey: string): string => sha256(idempotencyKey);
