import { asRecord, isRecord, parseJson, type UnknownRecord } from '@shared/core/guards';

/** An error response of the server, or a local check that fails in its place. */
export class ContractsApiError extends Error {
  override readonly name = 'ContractsApiError';
  /** The retry delay that the server asked for, when it named a usable one. */
  retryAfterMs?: number;
  /** The response's text; absent for a local check. */
  body?: string;

  constructor(
    message: string,
    readonly status: number,
    public code?: string,
    readonly details?: UnknownRecord,
  ) {
    super(message);
  }
}

const CONTEXT_CHANGED = 'AUTH_CONTEXT_CHANGED';

export const accountContextChanged = (message = 'Request account context changed') =>
  new ContractsApiError(message, 409, CONTEXT_CHANGED);

export const isAccountContextChange = (
  error: unknown,
): error is ContractsApiError & { readonly code: typeof CONTEXT_CHANGED } =>
  error instanceof ContractsApiError && error.code === CONTEXT_CHANGED;

/** What the server said: its message, else its body as text. Null for an empty body. */
export const serverMessageOf = ({ message, status }: ContractsApiError): string | null =>
  message.replace(`API ${status}: `, '') || null;

const text = (value: unknown): string | undefined =>
  typeof value === 'string' ? value : undefined;

const record = (value: unknown): UnknownRecord | undefined => (isRecord(value) ? value : undefined);

/** What the server adds beside its error and message counts as details of the error. */
function otherMembers(body: UnknownRecord): UnknownRecord | undefined {
  const { error: _error, error_code: _code, message: _message, ...rest } = body;
  return Object.keys(rest).length > 0 ? rest : undefined;
}

export function parseErrorBody(status: number, raw: string): ContractsApiError {
  const body = asRecord(parseJson(raw));
  const inner = record(body.error) ?? {};
  const message = text(inner.message) ?? text(body.message);
  return new ContractsApiError(
    message || `API ${status}: ${raw}`,
    status,
    text(inner.code) ?? text(body.error_code),
    record(inner.details) ?? record(body.decision) ?? otherMembers(body),
  );
}

/** Rethrows an error response as `Kind`. Timeouts and local errors pass unchanged. */
export const rethrowAs =
  (Kind: new (status: number, body: string) => Error) =>
  (error: unknown): never => {
    if (!(error instanceof ContractsApiError) || error.body === undefined) throw error;
    throw new Kind(error.status, error.body);
  };
