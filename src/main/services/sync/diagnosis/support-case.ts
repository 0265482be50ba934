/*
 * Sends a diagnosis as a support case and keeps its progress in `trail.supportCase`. The id of the
 * case lives in the store, under a key for the account's scope, and is replaced only after a
 * confirmed reply.
 */
import { randomUUID } from 'node:crypto';
import { asRecord, isUuid } from '@shared/core/guards';
import type { SyncDiagnosis } from '@shared/mirror/sync-diagnosis';
import { ApiEndpoints } from '@shared/sdk/schema/endpoints';
import { z } from 'zod';
import { type DiagnosisResponse, send } from './send';
import type { Trail } from './trail';

/**
 * A reply in another form confirms nothing: a code with lowercase digits leaves the case
 * `prepared`, under its old id.
 */
const confirmation = z.object({
  case_id: z.string().refine(isUuid),
  support_code: z.string().regex(/^D-[0-9A-F]{12}$/),
});

/** Every retry carries the same id, also after a restart, until the server has confirmed it. */
export async function sendSupportCase(
  trail: Trail,
  { snapshot, events }: SyncDiagnosis,
): Promise<void> {
  const key = `prepared:${trail.actor.scope}`;
  const body = { client_case_id: trail.store.idOf(key), snapshot, events };
  // The spread keeps the report of an earlier case while this one is under way.
  trail.supportCase = { ...trail.supportCase, reportState: 'prepared' };
  const response = await send(trail, ApiEndpoints.diagnosticCase, { body, manual: true });
  if (!response) return;
  if (!response.ok) {
    trail.supportCase = { ...trail.supportCase, reportState: stateAfterRefusal(response) };
    return;
  }
  if (response.body === undefined) throw new Error('Unexpected server response');
  const { data: report } = confirmation.safeParse(response.body);
  if (!report) return;
  trail.supportCase = { reportState: 'sent', report };
  // Last, because a new id before the confirmation would turn a retry into a second case.
  trail.store.putMeta(key, randomUUID());
}

function stateAfterRefusal({ status, body }: DiagnosisResponse): SyncDiagnosis['reportState'] {
  if (status === 404) return 'unsupported';
  // Other refusals, such as 503, may pass, so the case stays ready for another try.
  if (status !== 400) return 'prepared';
  return asRecord(body).message === 'unsupported_schema' ? 'unsupported' : 'failed';
}
