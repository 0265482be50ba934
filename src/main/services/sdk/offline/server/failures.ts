import { failureText } from '@shared/core/failure-text';
import { isRecord } from '@shared/core/guards';
import { isConnectionLifecycleError } from '@shared/sdk/transport-noise';
import { logger } from '../../../../logger';
import type { SyncFailureKind } from '../../failure-reports';
import type { PendingChange, Verdict } from '../change/pending-change';

const CONSENT_MISSING_REASON = 'consent_missing';

/** Ours: the server only says that the sender may not, or that there is no such row. */
export const CLIENT_LOST = { code: 'permission_denied', permission_reason: 'client_lost' } as const;

/** The server holds a newer version of the row: this edit lost under last-writer-wins. */
export const LOST_CONFLICT = 'conflict_concurrent_update';
/** The server has no such live row. */
export const ROW_MISSING = 'conflict_not_found';
/** Ours: what the row belongs to is gone, or never came to be. */
export const PARENT_DROPPED = 'parent_dropped';
/** Ours: the server only says that some value isn't valid. */
export const ASSIGNED_TWICE = 'assigned_twice';
/** Ours, for a mutation that the response omits. */
export const UNCONFIRMED = 'unconfirmed';

const FINAL_CODES: ReadonlySet<string> = new Set([
  'validation_error',
  'missing_required_field',
  'missing_required_fields',
  'permission_denied',
  'tenant_mismatch',
  'invalid_table',
  'table_not_configured',
  'unknown_operation',
  'idempotency_mismatch',
]);

const MISSING_PARENT_CODES: ReadonlySet<string> = new Set([
  'fk_parent_missing',
  'foreign_key_violation',
  '23503',
]);

/** A second assignment of a course to the same person; only the row that is there can be changed. */
export const isAssignedTwice = ({ message = '' }: { readonly message?: string }): boolean =>
  /kb_assignments_course_id_assigned_to_key/i.test(message);

/**
 * Whether a refused write is lost for good. The server's own flags don't help: it marks every
 * refusal as final, a deadlock too.
 */
export function isTerminalError(
  table: string,
  error: { readonly code?: string; readonly message?: string } | null | undefined,
): boolean {
  if (!error) return false;
  const { code = '' } = error;
  return (
    code.startsWith('conflict_') ||
    FINAL_CODES.has(code) ||
    (table === 'kb_assignments' && isAssignedTwice(error))
  );
}

export const waitsForParent = (error: { readonly code?: string }): boolean =>
  MISSING_PARENT_CODES.has(error.code ?? '');

export const isConsentMissingError = (
  error: { readonly code?: string; readonly permission_reason?: string } | null | undefined,
): boolean =>
  error?.code === 'permission_denied' && error.permission_reason === CONSENT_MISSING_REASON;

/**
 * Whether the server surely hasn't applied the change. `http_…` is ours, for a refused request: it says
 * nothing of an earlier one, whose response may have been lost.
 */
export const isDefinite = (verdict: Verdict | undefined): boolean =>
  verdict !== undefined &&
  !['unknown_error', UNCONFIRMED].includes(verdict.code) &&
  !verdict.code.startsWith('http_');

/** After a definite rejection, which the server would replay for the same key forever. */
export const renewedKey = (change: PendingChange): PendingChange => ({
  ...change,
  idempotencyRenewCount: (change.idempotencyRenewCount ?? 0) + 1,
});

export interface SyncFailure {
  readonly kind: SyncFailureKind;
  readonly retryAfterMs: number | null;
}

const memberOf = (error: unknown, name: string): unknown =>
  isRecord(error) ? error[name] : undefined;

export function statusOf(error: unknown): number | null {
  const status = memberOf(error, 'status');
  return typeof status === 'number' ? status : null;
}

function kindOf(error: unknown): SyncFailureKind {
  const status = statusOf(error);
  const message = failureText(error);
  if (status === 429 || /\b429\b|rate limit/i.test(message)) return 'rate_limited';
  if (status === 404 || /\bstatus 404\b/i.test(message)) return 'route_missing';
  if (status !== null && status >= 500) return 'server_fault';
  return isConnectionLifecycleError(error) ? 'transport' : 'other';
}

export function classifySyncFailure(error: unknown): SyncFailure {
  const retryAfterMs = memberOf(error, 'retryAfterMs');
  const usable =
    typeof retryAfterMs === 'number' && Number.isFinite(retryAfterMs) && retryAfterMs >= 0;
  return { kind: kindOf(error), retryAfterMs: usable ? retryAfterMs : null };
}

/** Callers without a typed error end their message with the status. */
export const isAuthFailure = (error: unknown): boolean =>
  statusOf(error) === 401 || (statusOf(error) === null && /: 401$/.test(failureText(error)));

/** For lack of a connection or of a valid session, so that other requests fail alike. */
export const isCutOff = (error: unknown): boolean =>
  isConnectionLifecycleError(error) || isAuthFailure(error);

const BUSY: ReadonlySet<unknown> = new Set([429, 502, 503, 504]);

/** A later attempt may well succeed, whereas other failures of a table may last. */
export const isPassing = (error: unknown): boolean => isCutOff(error) || BUSY.has(statusOf(error));

const NEVER_CONNECTED: ReadonlySet<unknown> = new Set([
  'ECONNREFUSED',
  'ENOTFOUND',
  'EAI_AGAIN',
  'EHOSTUNREACH',
  'ENETUNREACH',
  'ENETDOWN',
  'UND_ERR_CONNECT_TIMEOUT',
  // A hotspot in the server's place, before anything was said.
  'ERR_TLS_CERT_ALTNAME_INVALID',
  'DEPTH_ZERO_SELF_SIGNED_CERT',
  'SELF_SIGNED_CERT_IN_CHAIN',
  'UNABLE_TO_GET_ISSUER_CERT_LOCALLY',
  'UNABLE_TO_VERIFY_LEAF_SIGNATURE',
]);

/** True when a failed request cannot have changed anything on the server. */
export function leftNoTrace(error: unknown): boolean {
  const status = statusOf(error);
  if (status !== null) return status >= 400 && status < 500 && status !== 408;
  return [memberOf(error, 'code'), memberOf(memberOf(error, 'cause'), 'code')].some((code) =>
    NEVER_CONNECTED.has(code),
  );
}

/** Error lines become error reports, and neither a lost connection nor an ended session is a bug. */
export function logFailure(message: string, error: unknown): void {
  if (isCutOff(error)) logger.warn(message, error);
  else logger.error(message, error);
}
