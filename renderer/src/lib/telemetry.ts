import type { IpcResponse } from '@shared/bridge/ipc-response';
import type { Release } from '@shared/core/release';
import type { UsageScreen } from '@shared/usage/screens';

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

/** The window's navigation state is about to change; its new screen has not rendered yet. */
export function beginDesktopNavigation(): void {}

export function desktopScreenCommitted(_screen: UsageScreen): void {}

/** Runs `setup` while performance diagnostics are on, and its clean-up when they end. */
export function onDesktopPerformanceEnabled(_setup: () => Release): Release {
  return () => {};
}

/** Reports an upload as one flow; of the file only the kind that its extension tells is told. */
export function withUploadUsage<T>(
  _filePath: string,
  upload: () => Promise<IpcResponse<T>>,
): Promise<IpcResponse<T>> {
  return upload();
}
