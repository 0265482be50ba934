import { dlog } from '@/lib/data-logger';
import { readPreference } from '@/lib/preferences';

/** Read on every call, so that support can switch it on in a running page. */
export function phaseTraceEnabled(): boolean {
  if (typeof window === 'undefined') return false;
  if (Reflect.get(window, '__QV_TRACE_PHASE') === true) return true;
  return readPreference('qv:trace:phase') === '1';
}

export function phaseTrace(event: string, detail: object): void {
  if (phaseTraceEnabled()) dlog.info('[phase-trace]', event, detail);
}
