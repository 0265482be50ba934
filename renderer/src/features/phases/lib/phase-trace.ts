import { dlog } from '@/lib/data-logger';

/** Read on every call, so that support can switch it on in a running page. */
export function phaseTraceEnabled(): boolean {
  if (typeof window === 'undefined') return false;
  if (Reflect.get(window, '__QV_TRACE_PHASE') === true) return true;
  try {
    return localStorage.getItem('qv:trace:phase') === '1';
  } catch {
    // A page with an opaque origin has no storage.
    return false;
  }
}

export function phaseTrace(event: string, detail: object): void {
  if (phaseTraceEnabled()) dlog.info('[phase-trace]', event, detail);
}
