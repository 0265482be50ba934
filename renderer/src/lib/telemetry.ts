import type { IpcResponse } from '@shared/bridge/ipc-response';

/**
 * The seams at which a page reports its failures and its use. Nothing collects yet: callers are
 * written against the final signatures, and none of these calls ever fails its caller.
 */
export interface Breadcrumb {
  readonly category: string;
  readonly level: 'info' | 'warning' | 'error';
  readonly message: string;
  readonly data?: Readonly<Record<string, unknown>>;
}

/** Travels with the page's next error report. */
export function addBreadcrumb(_breadcrumb: Breadcrumb): void {}

/** Sends a failure to the error report, with its identifiers and secrets taken out. */
export function captureException(
  _error: unknown,
  _context: {
    readonly tags: Readonly<Record<string, string>>;
    readonly extra?: Readonly<Record<string, unknown>>;
  },
): void {}

export function trackUsage(_event: string, _properties?: Readonly<Record<string, string>>): void {}

/** Reports an upload as one flow; of the file only the kind that its extension tells is told. */
export function withUploadUsage<T>(
  _filePath: string,
  upload: () => Promise<IpcResponse<T>>,
): Promise<IpcResponse<T>> {
  return upload();
}
