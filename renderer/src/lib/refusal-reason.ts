/*
 * Turns the code of a refused change into a sentence for the user. `refusalReason` first asks
 * `refusalKey` for a translation key, which looks at the permission reason, then the table of
 * codes, then the `conflict_` prefix. What has no key goes to `friendlyError`, together with an
 * HTTP status if the code holds one.
 */
import type { SyncDeadLetterEvent } from '@shared/bridge/dead-letter';
import type { ParseKeys, TFunction } from 'i18next';
import { friendlyError } from './friendly-error';

type Refusal = Pick<SyncDeadLetterEvent, 'code' | 'permissionReason' | 'message'>;

const REASON_KEYS = new Map<string, ParseKeys>([
  ['permission_denied', 'errors.forbidden'],
  ['validation_error', 'errors.validation'],
  ['missing_required_field', 'errors.validation'],
  ['conflict_not_found', 'errors.notFound'],
  ['tenant_mismatch', 'sync.unsent.reasonCompany'],
  ['invalid_table', 'sync.unsent.reasonUnsupported'],
  ['table_not_configured', 'sync.unsent.reasonUnsupported'],
  ['unknown_operation', 'sync.unsent.reasonUnsupported'],
  ['idempotency_mismatch', 'sync.unsent.reasonUnclearChange'],
  ['assigned_twice', 'sync.unsent.reasonAssignedTwice'],
  ['parent_dropped', 'sync.unsent.reasonParentMissing'],
  ['health_consent_epoch_changed', 'sync.unsent.reasonSharingChanged'],
  ['http_410', 'sync.waitedTooLong'],
  ['network', 'errors.network'],
  ['network_error', 'errors.network'],
  ['timeout', 'errors.timeout'],
  ['rate_limited', 'errors.rateLimit'],
  ['server_error', 'errors.server'],
]);

const PERMISSION_KEYS = new Map<string | null, ParseKeys>([
  ['consent_missing', 'sync.unsent.reasonConsentMissing'],
  ['client_lost', 'sync.unsent.reasonClientLost'],
]);

/** The sentence for the code of a refused change, if it has one. */
export function refusalKey(code: string, permissionReason: string | null): ParseKeys | undefined {
  // A known reason beats the general sentence: `permission_denied` with `client_lost` gives
  // `reasonClientLost`, while with null or an unlisted reason it falls through to
  // `errors.forbidden`.
  const ofPermission = code === 'permission_denied' && PERMISSION_KEYS.get(permissionReason);
  if (ofPermission) return ofPermission;
  // The table comes before the prefix, so `conflict_not_found` stays `errors.notFound` and other
  // `conflict_` codes become `errors.conflict`.
  return REASON_KEYS.get(code) ?? (code.startsWith('conflict_') ? 'errors.conflict' : undefined);
}

/** Why the server has refused a change for good. Its own message is written for logs. */
export function refusalReason({ code, permissionReason, message }: Refusal, t: TFunction): string {
  const key = refusalKey(code ?? '', permissionReason);
  if (key) return t(key);
  // `http_503` gives 503; a code of another form, or none, gives NaN. `http_410` has its own
  // sentence and does not get this far.
  const status = Number(/^http_(\d+)$/.exec(code ?? '')?.[1]);
  return friendlyError({ code, status, message: permissionReason || message || code }, t);
}
