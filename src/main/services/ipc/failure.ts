import type { IpcFailure } from '@shared/bridge/ipc-response';
import { failureText } from '@shared/core/failure-text';
import { isRecord } from '@shared/core/guards';

/** A failed envelope; of the failure itself only well-formed `code`, `status`, `details` pass. */
export function failedResponse(error: unknown, message = failureText(error)): IpcFailure {
  if (!isRecord(error)) return { success: false, error: message };
  const { code, status, details } = error;
  return {
    success: false,
    error: message,
    ...(typeof code === 'string' && { code }),
    ...(typeof status === 'number' && { status }),
    ...(isRecord(details) && { details }),
  };
}

/** The one answer to arguments that fail a check before any work was done. */
export const invalidRequest: IpcFailure = Object.freeze({
  success: false,
  code: 'VAL_INVALID_REQUEST',
  status: 400,
  error: 'Invalid request',
});
