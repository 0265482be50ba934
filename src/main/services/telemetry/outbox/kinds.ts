import type { EventKind } from '@shared/bridge/performance-names';
import { MINUTE_MS } from '@shared/days/civil-day';
import { usageActor } from '../../performance/main-usage';

export type FlushTrigger = 'start' | 'periodic' | 'window-blur' | 'reconnect' | 'quit';

/** How one kind of event is queued and delivered. */
export interface EventKindSpec {
  readonly kind: EventKind;
  readonly description: string;
  readonly endpoint: `/${string}`;
  readonly buildBody: (payloads: readonly unknown[]) => object;
  readonly batchSize: number;
  /** Beyond it the oldest rows are dropped. */
  readonly cap: number;
  readonly flushAtDepth?: number;
  readonly idempotency: 'per-batch' | 'none';
  readonly onClientError: 'drop' | 'keep';
  readonly queueWhileSignedOut: boolean;
  readonly triggers: readonly FlushTrigger[];
  readonly startDelayMs?: number;
  readonly periodicIntervalMs?: number;
  readonly failureCooldownMs: number;
  /** 0 never logs. */
  readonly alertAfterConsecutiveFailures: number;
  /** With it, an event is sent only for the user and company under which it was queued. */
  readonly actorScope?: () => string | null;
  readonly enabled?: () => boolean;
  readonly maxAgeMs?: number;
  readonly pauseOnUnauthorized: boolean;
}

const DEFAULTS = {
  buildBody: (events) => ({ events }),
  batchSize: 100,
  idempotency: 'per-batch',
  onClientError: 'drop',
  queueWhileSignedOut: false,
  triggers: ['start', 'periodic', 'window-blur', 'reconnect', 'quit'],
  startDelayMs: MINUTE_MS,
  periodicIntervalMs: 5 * MINUTE_MS,
  failureCooldownMs: MINUTE_MS,
  alertAfterConsecutiveFailures: 0,
  pauseOnUnauthorized: true,
} satisfies Partial<EventKindSpec>;

export const BUILT_IN_KINDS: readonly EventKindSpec[] = [
  {
    ...DEFAULTS,
    kind: 'staff_time',
    description: 'How long staff worked in which area and for which client.',
    endpoint: '/api/v2/staff/activity/staff-time',
    cap: 5000,
    alertAfterConsecutiveFailures: 10,
  },
  {
    ...DEFAULTS,
    kind: 'app_opened',
    description: 'Starts of the application, by installation.',
    endpoint: '/api/v2/staff/activity/app-opened',
    cap: 100,
  },
  {
    ...DEFAULTS,
    kind: 'search_events',
    description: 'Searches in the catalogues, and the results that were opened.',
    endpoint: '/api/v2/staff/activity/search-events',
    cap: 1000,
    actorScope: usageActor,
  },
];

export const productUsageKind = (enabled: () => boolean): EventKindSpec => ({
  ...DEFAULTS,
  kind: 'product_usage',
  description:
    'Produktnutzung angemeldeter Nutzer (Screens, Funktionen, Abläufe und aktive Zeit; nur Katalogwerte, keine Inhalte), angenommen per POST /api/v1/product-analytics/events.',
  endpoint: '/api/v1/product-analytics/events',
  cap: 1000,
  // Each event has an id of its own.
  idempotency: 'none',
  periodicIntervalMs: MINUTE_MS,
  failureCooldownMs: 10_000,
  actorScope: usageActor,
  enabled,
  // The server refuses events after 7 days; the rest is for the way there.
  maxAgeMs: (7 * 24 * 60 - 5) * MINUTE_MS,
});
