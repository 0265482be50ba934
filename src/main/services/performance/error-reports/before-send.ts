/*
 * Decides whether an event leaves the process and in what form. Performance incidents are rebuilt
 * from listed fields and then scrubbed; other events are dropped as shutdown aborts or noise, or
 * scrubbed as they are.
 */
import type { ErrorEvent, EventHint } from '@sentry/node';
import { asRecord } from '@shared/core/guards';
import { isNoiseReport, scrubEventWith } from '@shared/error-reports/scrub';
import { PERFORMANCE_SOURCE } from '../watchdog/protocol';
import { performanceEnvelope } from './performance-envelope';
import { pseudonym } from './pseudonym';

const SHUTDOWN_ABORT = /\bshutting down\b|\b(?:after|during) shutdown\b|\bThe browser has ended\b/i;

/**
 * One matching text is enough, so a shutdown error anywhere in the exception list drops the
 * report.
 */
const isShutdownAbort = ({ exception, message }: ErrorEvent): boolean =>
  [message, ...(exception?.values ?? []).map(({ value }) => value)].some((text) =>
    SHUTDOWN_ABORT.test(text ?? ''),
  );

/** Every report of the main process passes here. Null drops it. */
export function beforeSend(event: ErrorEvent, hint: EventHint = {}): ErrorEvent | null {
  if (event.tags?.source === PERFORMANCE_SOURCE) {
    // The hint's incident wins over one in the event's extra.
    const performance = asRecord(hint.data).desktopPerformance ?? event.extra?.performance;
    const envelope = performanceEnvelope({ ...event, extra: { performance } });
    return envelope && scrubEventWith(envelope, pseudonym);
  }
  return isShutdownAbort(event) || isNoiseReport(event) ? null : scrubEventWith(event, pseudonym);
}
