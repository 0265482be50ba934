/*
 * Sends one queued write of a day override and sorts the result into a success, a stale write, a
 * refusal by the server or a network failure. The op's own timestamp goes along in a header, and
 * for an upsert also in the body. Failures come back as values, so the caller decides from the
 * outcome alone whether to drop the write or send it again.
 */
import { failureText } from '@shared/core/failure-text';
import { asRecord, parseJson, textOrNull } from '@shared/core/guards';
import { ApiEndpoints } from '@shared/sdk/schema/endpoints';
import { callEndpoint } from '../../sdk/call-endpoint';
import { ContractsApiError, isAccountContextChange } from '../../sdk/contracts-api-error';
import { leftNoTrace } from '../../sdk/offline/server/failures';
import { serverNow } from '../../server-clock';
import { isFinalRefusal } from '../final-refusal';
import type { PendingDayOverrideOp as Op } from './pending-op';

export type PushOutcome =
  | { readonly kind: 'success'; readonly id: string; readonly updatedAt: string }
  /** The server keeps a newer edit of that day. */
  | { readonly kind: 'stale' }
  | {
      readonly kind: 'http';
      readonly message: string;
      readonly isFinal: boolean;
      readonly retryAfterMs?: number;
    }
  /** `leftNoTrace`: the request can't have arrived. */
  | { readonly kind: 'network'; readonly message: string; readonly leftNoTrace?: boolean };

function send({ id, ns, input, timestamp }: Op): Promise<unknown> {
  const call = {
    params: { ns, id },
    headers: { 'X-Client-Timestamp': timestamp },
    // The status says that the write is committed, even if the body can't be read.
    readResponse: (response: Response) => response.text().then(parseJson, () => undefined),
  };
  // The input decides the endpoint: an op without one is sent as a deletion, whatever its `op`
  // says.
  if (!input) return callEndpoint(ApiEndpoints.nsDeleteDayOverride, call);
  const { feature, override_date, mode, payload = null, note = null } = input;
  const { client_contract_id = null } = input;
  const body = { id, feature, override_date, mode, payload, note, client_contract_id };
  return callEndpoint(ApiEndpoints.nsCreateDayOverride, {
    ...call,
    body: { ...body, client_timestamp: timestamp },
  });
}

/** Never throws. */
export async function pushOverride(op: Op): Promise<PushOutcome> {
  // An unreadable body still counts as a success, with the op's own id and the server clock's
  // present time filling the gaps.
  const committed = (id: unknown, updatedAt: unknown): PushOutcome => ({
    kind: 'success',
    id: textOrNull(id) ?? op.id,
    updatedAt: textOrNull(updatedAt) ?? new Date(serverNow()).toISOString(),
  });
  try {
    const { stale, id, updated_at } = asRecord(await send(op));
    return stale === true ? { kind: 'stale' } : committed(id, updated_at);
  } catch (error) {
    // A change of account says nothing about the write itself, so it counts as a network failure
    // and not as a refusal.
    if (!(error instanceof ContractsApiError) || isAccountContextChange(error)) {
      return { kind: 'network', message: failureText(error), leftNoTrace: leftNoTrace(error) };
    }
    const { status, retryAfterMs } = error;
    // The row is already gone, which is what the deletion wanted.
    if (op.op === 'delete' && status === 404) return committed(null, null);
    // "API 409: Conflict" becomes "Conflict"; if nothing is left, the status stands in as "Server
    // returned 409".
    const message = error.message.replace(`API ${status}: `, '') || `Server returned ${status}`;
    return { kind: 'http', message, isFinal: isFinalRefusal(error), retryAfterMs };
  }
}
