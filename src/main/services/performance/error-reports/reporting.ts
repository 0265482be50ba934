/** The main process's error reports. While reporting is off, every call here does nothing. */
import type { Scope } from '@sentry/node';
import type { UnknownRecord } from '@shared/core/guards';
import { errorReportSettings } from '@shared/error-reports/identity';
import type { Breadcrumb, ReportOptions } from '@shared/error-reports/report';
import { logger } from '../../../logger';
import type { DesktopApp } from '../../../platform/desktop';
import { type Incident, PERFORMANCE_MESSAGE, PERFORMANCE_SOURCE } from '../watchdog/protocol';
import { pseudonym } from './pseudonym';

const FLUSH_LIMIT_MS = 2000;

let client: Promise<Scope | null> | null = null;

/** Returns whether reporting is on. The start doesn't wait for the library: early reports do. */
export function startErrorReporting(app: DesktopApp): boolean {
  const settings = errorReportSettings(app.packaged);
  if (!settings.enabled) return false;
  client ??= import('./client')
    .then(({ startClient }) => startClient(settings, app))
    .catch((error) => {
      logger.warn('[Startup] Errors will not be reported:', error);
      return null;
    });
  return true;
}

function withClient(use: (scope: Scope) => unknown): void {
  // A failure isn't logged: an error line would be the next report.
  client?.then((scope) => scope && use(scope)).catch(() => undefined);
}

export async function flushErrorReports(): Promise<void> {
  await (await client)?.getClient()?.flush(FLUSH_LIMIT_MS);
}

/** Whose reports follow; null when nobody is signed in. */
export const reportingUser = (userId: string | null): void =>
  withClient((scope) => scope.setUser(userId ? { id: pseudonym(userId) } : null));

/** Travels with the next error report. */
export const addBreadcrumb = (breadcrumb: Breadcrumb): void =>
  withClient((scope) => scope.addBreadcrumb(breadcrumb));

export const reportMessage = (message: string, options: ReportOptions = {}): void =>
  withClient((scope) => scope.captureEvent({ message, level: 'error', ...options }));

export const reportException = (error: Error, options: ReportOptions = {}): void =>
  withClient((scope) => scope.captureException(error, { captureContext: options }));

/** Sends on what a page's own client has built and scrubbed. */
export function forwardPageReport(report: { readonly event_id: string }): void {
  const header = { event_id: report.event_id, sent_at: new Date().toISOString() };
  withClient((scope) => scope.getClient()?.sendEnvelope([header, [[{ type: 'event' }, report]]]));
}

export interface StackFrame {
  readonly filename?: string;
  readonly function?: string;
  readonly lineno?: number;
  readonly colno?: number;
}

interface ReportedEvent {
  readonly message: string;
  readonly level: ReportOptions['level'];
  readonly contexts?: Readonly<Record<string, UnknownRecord>>;
  readonly exception?: {
    readonly type: string;
    readonly value: string;
    /** The outermost call first. */
    readonly frames: readonly StackFrame[];
  };
}

export function reportEvent({ exception, ...event }: ReportedEvent): void {
  const values = exception && [
    { type: exception.type, value: exception.value, stacktrace: { frames: [...exception.frames] } },
  ];
  withClient((scope) => scope.captureEvent({ ...event, ...(values && { exception: { values } }) }));
}

export function reportIncident(desktopPerformance: Incident): void {
  const { kind, operation = '', recovered } = desktopPerformance;
  const event = {
    message: PERFORMANCE_MESSAGE,
    tags: { source: PERFORMANCE_SOURCE },
    // Keeps the duplicate filter, which runs before the envelope is built, from merging incidents.
    fingerprint: [kind, operation, String(recovered), String(Date.now())],
  };
  withClient((scope) => scope.captureEvent(event, { data: { desktopPerformance } }));
}
