import type { IpcFailure } from '@shared/core/ipc-response';

/** A request that the main process or the server refused. */
export class IpcError extends Error {
  override readonly name = 'IpcError';
  readonly code?: string;
  readonly status?: number;
  readonly details?: Readonly<Record<string, unknown>>;

  constructor(message: string, { code, status, details }: Omit<IpcFailure, 'success'> = {}) {
    super(message);
    if (code) this.code = code;
    if (typeof status === 'number') this.status = status;
    if (details) this.details = details;
  }
}

/** Whether the request failed with one of these statuses. */
export const hasStatus = (error: unknown, ...statuses: readonly number[]): boolean =>
  error instanceof IpcError && statuses.includes(error.status ?? 0);
