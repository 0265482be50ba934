/*
 * Turns a queued write and a partial verdict into one sync dead-letter broadcast, with null for
 * whatever the verdict leaves out. The client is found through the mirror, from contract to client
 * id to profile, so without a contract row clientId goes out undefined.
 */
import { displayNameOf } from '@shared/people/display-name';
import { formatAs } from '@shared/text/format-date';
import { joinFacts } from '@shared/text/join-facts';
import { broadcast } from '../../broadcast';
import { mirrorReader } from '../../persistence/reader/mirror-reader';
import type { Verdict } from '../../sdk/offline/change/pending-change';
import type { PendingDayOverrideOp as Op } from './pending-op';

/** Tells the author of an exception that it came to nothing. */
export function announceDroppedOverride(op: Op, verdict: Partial<Verdict>): void {
  // Only a priorRow that holds a row makes an upsert an update: null and undefined both give
  // 'insert'. A delete ignores this value.
  const upsert = op.priorRow ? 'update' : 'insert';
  const { note } = op.input ?? {};
  const day = formatAs('date')(op.override_date, '');
  const clientId = mirrorReader.get('client_contracts', op.client_contract_id ?? '')?.client_id;
  const client = displayNameOf(mirrorReader.get('profiles', clientId ?? '') ?? undefined);
  broadcast('onSyncDeadLetter', {
    table: 'day_overrides',
    id: op.id,
    operation: op.op === 'delete' ? 'delete' : upsert,
    code: verdict.code ?? null,
    permissionReason: verdict.permission_reason ?? null,
    message: verdict.message ?? null,
    clientId,
    changedAt: op.timestamp,
    // One notice then tells all days of a holiday.
    ...(note ? { about: client, text: joinFacts(day, note) } : { about: joinFacts(client, day) }),
  });
}
