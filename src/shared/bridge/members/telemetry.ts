import type { DesktopRendererPerformanceBatch } from '../../performance/timing';
import { bareRequest, event, message, own, request } from '../member';

export type RendererLogLevel = 'log' | 'warn' | 'error';

/** Logs, performance, usage and screen time. */
export const telemetryMembers = {
  /** Arrives as one record of `level`, `tag` and `args`. */
  rendererLog:
    own<(level: RendererLogLevel, tag: string, ...values: unknown[]) => void>('renderer:log'),

  /** A page's scrubbed error report, on its way to the collector. */
  relayErrorReport: message<[report: unknown]>('renderer:error-report'),

  desktopPerformanceGetEnabled: own<() => Promise<boolean>>('performance:get-enabled'),
  desktopPerformanceSignal:
    own<(batch: DesktopRendererPerformanceBatch) => void>('performance:signal'),
  productUsageGetSetting: bareRequest<
    [],
    { readonly available: boolean; readonly enabled: boolean }
  >('product-usage:setting:get'),
  productUsageSetSetting: bareRequest<[enabled: boolean], { readonly enabled: boolean }>(
    'product-usage:setting:set',
  ),
  productUsageSignal: bareRequest<[signal: unknown], void>('product-usage:signal'),
  enqueueScreenTimeEvents: request<[events: readonly unknown[]], { readonly queued: number }>(
    'screen-time:enqueue',
  ),
  onScreenTimeIdle: event<boolean>('screen-time:idle'),
};
