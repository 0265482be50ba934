import { PRODUCT_USAGE_CATALOG_VERSION } from '@shared/usage/catalogue';
import { USAGE_MAX_DURATION_MS, USAGE_SESSION_GAP_MS } from '@shared/usage/collection';
import type { UsageScreen } from '@shared/usage/screens';
import { sanitizeUsageProps, type UsageSignal } from '@shared/usage/signals';

interface UsageFact {
  readonly kind: 'screen' | 'feature' | 'flow' | 'active';
  readonly name: string;
  readonly screen?: UsageScreen;
  readonly props?: Readonly<Record<string, string>>;
  readonly flow_id?: string;
  /** Absent at the start of a flow. */
  readonly result?: FlowEnd['result'];
  readonly duration_ms?: number;
}

export interface ProductUsageEvent extends UsageFact {
  readonly id: string;
  readonly session_id: string;
  readonly occurred_at: string;
  readonly app: 'desktop';
  readonly app_version: string;
  readonly platform: TrackerOptions['platform'];
  readonly catalog_version: number;
}

export interface TrackerOptions {
  readonly now: () => number;
  readonly uuid: () => string;
  readonly actor: () => string | null;
  readonly enabled: () => boolean;
  /** Somebody is working in a window of the application. */
  readonly active: () => boolean;
  readonly version: string;
  readonly platform: 'windows' | 'macos' | 'linux';
  readonly record: (event: ProductUsageEvent) => void;
}

type FlowEnd = Extract<UsageSignal, { kind: 'flow_end' }>;

/** Turns the windows' signals and the time spent in them into usage events. */
export class ProductUsageTracker {
  #session: { readonly id: string; readonly lastEventAt: number } | null = null;
  #screen: UsageScreen | undefined;
  /** The last tick, if the user was active then. */
  #activeSince: number | null = null;
  #unreportedMs = 0;
  readonly #flows = new Map<string, { readonly start: UsageFact; readonly at: number }>();

  constructor(private readonly options: TrackerOptions) {}

  setScreen(screen: UsageScreen | undefined): void {
    if (!this.#isCollecting()) return;
    this.tick();
    if (screen === this.#screen) return;
    this.#reportActiveTime();
    this.#screen = screen;
    if (screen) this.#record({ kind: 'screen', name: screen, screen });
  }

  signal(signal: UsageSignal, windowScreen = this.#screen): void {
    if (!this.#isCollecting() || signal.kind === 'screen') return;
    if (signal.kind === 'flow_end') {
      const { flowId, name, result, props } = signal;
      if (this.#flows.get(flowId)?.start.name === name) this.#endFlow(flowId, result, props);
      return;
    }
    const { name, screen = windowScreen } = signal;
    if (signal.kind === 'feature') {
      const props = sanitizeUsageProps('event', name, signal.props);
      this.#record({ kind: 'feature', name, screen, props });
    } else if (!this.#flows.has(signal.flowId)) {
      const props = sanitizeUsageProps('flow', name, signal.props);
      const start = { kind: 'flow', name, screen, props, flow_id: signal.flowId } as const;
      this.#flows.set(signal.flowId, { start, at: this.options.now() });
      this.#record(start);
    }
  }

  /** Books the time since the last tick, if the user was active at that one. */
  tick(): void {
    if (!this.#isCollecting()) return;
    const now = this.options.now();
    // Bounded, for the clock may be set and a sleep may go unannounced.
    const elapsed = Math.min(Math.max(0, now - (this.#activeSince ?? now)), USAGE_MAX_DURATION_MS);
    if (this.#unreportedMs + elapsed > USAGE_MAX_DURATION_MS) this.#reportActiveTime();
    this.#unreportedMs += elapsed;
    this.#activeSince = this.options.active() ? now : null;
    if (this.#activeSince === null) this.#reportActiveTime();
  }

  end(): void {
    if (this.#isCollecting()) {
      this.#reportActiveTime();
      for (const id of this.#flows.keys()) this.#endFlow(id, 'abandoned', { outcome: 'cancelled' });
    }
    this.reset();
  }

  /** Forgets everything that is open, without a word of it. */
  reset(): void {
    this.#session = null;
    this.#screen = undefined;
    this.#activeSince = null;
    this.#unreportedMs = 0;
    this.#flows.clear();
  }

  #isCollecting(): boolean {
    return this.options.enabled() && this.options.actor() !== null;
  }

  #endFlow(flowId: string, result: FlowEnd['result'], rawProps: unknown): void {
    const flow = this.#flows.get(flowId);
    if (!flow) return;
    this.#flows.delete(flowId);
    const { start, at } = flow;
    const props = { ...start.props, ...sanitizeUsageProps('flow', start.name, rawProps) };
    this.#record({ ...start, props, result, duration_ms: Math.max(0, this.options.now() - at) });
  }

  #reportActiveTime(): void {
    const screen = this.#screen;
    if (screen && this.#unreportedMs > 0)
      this.#record({ kind: 'active', name: screen, screen, duration_ms: this.#unreportedMs });
    this.#unreportedMs = 0;
  }

  #record(fact: UsageFact): void {
    const { uuid, version, platform, record } = this.options;
    const now = this.options.now();
    const running = this.#session;
    const id = running && now - running.lastEventAt < USAGE_SESSION_GAP_MS ? running.id : uuid();
    this.#session = { id, lastEventAt: now };
    record({
      id: uuid(),
      session_id: id,
      occurred_at: new Date(now).toISOString(),
      app: 'desktop',
      app_version: version,
      platform,
      catalog_version: PRODUCT_USAGE_CATALOG_VERSION,
      ...fact,
    });
  }
}
