/** A page's error reports. While reporting is off, every call here does nothing. */
import type { Scope } from '@sentry/browser';
import type { ErrorReportSettings } from '@shared/error-reports/identity';
import type { Breadcrumb, ReportOptions } from '@shared/error-reports/report';
import { beforeBreadcrumb } from './hooks';

let client: Promise<Scope> | null = null;

/** The page doesn't wait for the library: early reports do. Resolves with whether it started. */
export async function startErrorReporting(settings: ErrorReportSettings): Promise<boolean> {
  if (!settings.enabled) return false;
  client = import('./client').then(({ startClient }) => startClient(settings));
  await client;
  return true;
}

function withClient(use: (scope: Scope) => unknown): void {
  client?.then(use).catch(() => undefined);
}

/** Travels with the page's next error report. */
export const addBreadcrumb = (breadcrumb: Breadcrumb): void =>
  withClient((scope) => scope.addBreadcrumb(beforeBreadcrumb(breadcrumb)));

/** Reports a failure without its identifiers and secrets. Returns the report's id, if any. */
export function captureException(
  error: unknown,
  captureContext: ReportOptions,
): string | undefined {
  if (!client) return undefined;
  const id = crypto.randomUUID().replaceAll('-', '');
  withClient((scope) => scope.captureException(error, { event_id: id, captureContext }));
  return id;
}
