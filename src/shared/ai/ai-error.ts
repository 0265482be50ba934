export type AiErrorCode =
  | 'scope_denied'
  | 'unsupported'
  | 'app_locked'
  | 'app_unavailable'
  | 'unauthenticated'
  | 'invalid_input'
  | 'not_found'
  | 'busy'
  | 'cursor_expired'
  | 'context_expired'
  | 'context_changed'
  | 'approval_expired'
  | 'version_conflict'
  | 'not_configured'
  | 'context_too_large'
  | 'source_unavailable'
  | 'saved_locally_not_confirmed';

/** Why an approved change did not complete. */
export type AiOperationError =
  | AiErrorCode
  | 'scope_changed'
  | 'interrupted_acknowledgement_unknown'
  | 'implementation_changed'
  | 'sync_rejected'
  | 'privacy_changed';

/** A refusal whose German message may be shown to the trainer and to the assistant. */
export class AiError extends Error {
  override readonly name = 'AiError';

  constructor(
    readonly code: AiErrorCode,
    message: string,
  ) {
    super(message);
  }
}

export function requireAi(
  condition: unknown,
  code: AiErrorCode,
  message: string,
): asserts condition {
  if (!condition) throw new AiError(code, message);
}

/** For what an assistant may say otherwise. */
export function requireInput(condition: unknown, message: string): asserts condition {
  requireAi(condition, 'invalid_input', message);
}

/** Any other failure came from the server or the network. */
export const aiErrorCode = (error: unknown): AiErrorCode =>
  error instanceof AiError ? error.code : 'source_unavailable';
