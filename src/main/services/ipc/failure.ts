import { isRecord } from '@shared/guards';
import type { IpcFailure } from '@shared/ipc-response';

/** The text of anything that can be thrown. */
export function failureText(error: unknown): string {
  if (typeof error === 'string') return error;
  if (isRecord(error) && typeof error.message === 'string') return error.message;
  try {
    const written = JSON.stringify(error);
    if (written !== undefined && written !== '{}') return written;
  } catch {
    // A value that refers to itself still has a generic text.
  }
  return String(error);
}

/** The failure's own message, or the sentence of the operation when it brings none. */
export function messageOr(error: unknown, fallback: string): string {
  const message = isRecord(error) ? error.message : error;
  return (typeof message === 'string' && message) || fallback;
}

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
