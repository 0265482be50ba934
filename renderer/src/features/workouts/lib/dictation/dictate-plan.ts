/*
 * Sends a dictation request and returns the parsed draft, or throws a `PlanDictationError` whose
 * kind the dialog state can hold. Failed responses are classified by the server's reason first and
 * by HTTP status second.
 */
import { asRecord, isFiniteNumber, isOneOf } from '@shared/core/guards';
import type { IpcFailure } from '@shared/core/ipc-response';
import {
  type DictationDraft,
  type DictationRequest,
  PlanDictationWireError,
  parsePlanDictationDraft,
} from '@shared/training/dictation-draft';
import { dlog } from '@/lib/data-logger';
import { ipc } from '@/lib/ipc';

const SERVER_REASONS = [
  'empty_input',
  'audio_too_large',
  'text_too_long',
  'dictation_unavailable',
  'quota_exceeded',
  'feature_disabled',
] as const;

export type PlanDictationErrorKind =
  (typeof SERVER_REASONS)[number] | 'network' | 'invalid_response' | 'unknown';

/**
 * Used only when the response names no reason from the list above.
 */
const BY_STATUS: Readonly<Record<number, PlanDictationErrorKind>> = {
  413: 'audio_too_large',
  429: 'quota_exceeded',
  503: 'dictation_unavailable',
};

export class PlanDictationError extends Error {
  override readonly name = 'PlanDictationError';

  constructor(
    readonly kind: PlanDictationErrorKind,
    /** Whole seconds. */ readonly retryAfter: number | null = null,
  ) {
    super(kind);
  }
}

export function classifyPlanDictationFailure({
  code,
  status,
  details,
}: Pick<IpcFailure, 'code' | 'status' | 'details'>): PlanDictationError {
  // The failure's `code` stands in when the details have no reason. A 429 without a known reason
  // becomes `quota_exceeded`, a 403 `unknown`, and a failure without a status `network`.
  const { reason = code, retry_after, retry_after_seconds } = asRecord(details);
  const wait = [retry_after, retry_after_seconds].find(isFiniteNumber);
  const byStatus = status ? (BY_STATUS[status] ?? 'unknown') : 'network';
  // The wait is rounded up, so a retry doesn't come too early: 3599.2 becomes 3600.
  return new PlanDictationError(
    isOneOf(SERVER_REASONS, reason) ? reason : byStatus,
    wait === undefined ? null : Math.ceil(wait),
  );
}

export async function dictatePlan(request: DictationRequest): Promise<DictationDraft> {
  const response = await ipc.planDictation.dictate(request);
  if (!response.success) throw classifyPlanDictationFailure(response);
  try {
    return parsePlanDictationDraft(response.data);
  } catch (error) {
    // Only a malformed draft is reported as an invalid response; other errors pass through
    // unchanged.
    if (!(error instanceof PlanDictationWireError)) throw error;
    dlog.warn('[PlanDictation]', 'invalid response at', error.path);
    throw new PlanDictationError('invalid_response');
  }
}
