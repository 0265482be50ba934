import { randomUUID } from 'node:crypto';
import { BRAND_CONFIG } from '@shared/brand/brand-config';
import { type Release, releaseAll } from '@shared/core/release';
import { productUsageAllowed, USAGE_IDLE_LIMIT_S } from '@shared/usage/collection';
import type { UsageScreen } from '@shared/usage/screens';
import { validUsageSignal } from '@shared/usage/signals';
import { desktop } from '../../../platform/current';
import type { DesktopWindow, PowerEvent } from '../../../platform/desktop';
import {
  onUsageActorChange,
  registerMainUsageSink,
  usageActor,
} from '../../performance/main-usage';
import { clearEventOutboxKind, enqueueEvent, registerEventKind } from '../outbox/event-outbox';
import { productUsageKind } from '../outbox/kinds';
import { readUsagePreference, writeUsagePreference } from './preference';
import { ProductUsageTracker, type TrackerOptions } from './tracker';

const TICK_MS = 15_000;

const PLATFORMS: Partial<Record<NodeJS.Platform, TrackerOptions['platform']>> = {
  win32: 'windows',
  darwin: 'macos',
};

const isAllowedWith = (preference: boolean) =>
  productUsageAllowed(BRAND_CONFIG.flavorId, desktop().app.packaged, preference);

/** Connects the usage tracker to the windows, the machine, the user's preference and the outbox. */
class ProductUsage {
  #preference = false;
  #tracker: ProductUsageTracker | undefined;
  readonly #screens = new WeakMap<DesktopWindow, UsageScreen>();
  /** A machine that wakes up behind its lock screen is still away. */
  readonly #absences = new Set<'suspend' | 'lock'>();

  get setting() {
    return { enabled: this.#preference, available: isAllowedWith(true) };
  }

  /** The returned function closes the usage at quit. */
  start(): Release {
    const { app, windows, power } = desktop();
    const enabled = () => isAllowedWith(this.#preference);
    this.#preference = readUsagePreference();
    registerEventKind(productUsageKind(enabled));
    if (!enabled()) clearEventOutboxKind('product_usage');
    const tracker = new ProductUsageTracker({
      now: () => Date.now(),
      uuid: randomUUID,
      actor: usageActor,
      enabled,
      active: () =>
        this.#absences.size === 0 &&
        windows.focused() !== null &&
        power.idleSeconds() < USAGE_IDLE_LIMIT_S,
      version: app.version,
      platform: PLATFORMS[app.platform] ?? 'linux',
      record: (event) => void enqueueEvent('product_usage', event).catch(() => undefined),
    });
    this.#tracker = tracker;
    const timer = setInterval(() => tracker.tick(), TICK_MS).unref();
    const onPower = (event: PowerEvent, change: () => void) =>
      power.on(event, () => {
        change();
        tracker.tick();
      });
    return releaseAll([
      registerMainUsageSink((signal) => tracker.signal(signal)),
      onUsageActorChange(() => this.#discard()),
      windows.onFocusChange(() => this.#followFocus()),
      onPower('suspend', () => this.#absences.add('suspend')),
      onPower('resume', () => this.#absences.delete('suspend')),
      onPower('lock', () => this.#absences.add('lock')),
      onPower('unlock', () => this.#absences.delete('lock')),
      () => {
        clearInterval(timer);
        tracker.tick();
        tracker.end();
      },
    ]);
  }

  receive(signal: unknown, window: DesktopWindow): void {
    if (!validUsageSignal(signal)) return;
    if (signal.kind === 'screen') {
      this.#screens.set(window, signal.screen);
      if (window.focused) this.#followFocus();
    } else {
      this.#tracker?.signal(signal, this.#screens.get(window));
    }
  }

  /** An opt-out holds at once, and even when the file can't be written. */
  setEnabled(enabled: boolean): void {
    if (!enabled) {
      this.#preference = false;
      this.#discard();
    }
    writeUsagePreference(enabled);
    this.#preference = enabled;
    this.#followFocus();
  }

  #followFocus(): void {
    const window = desktop().windows.focused();
    if (window) this.#tracker?.setScreen(this.#screens.get(window));
    else this.#tracker?.tick();
  }

  #discard(): void {
    this.#tracker?.reset();
    clearEventOutboxKind('product_usage');
  }
}

export const productUsage = new ProductUsage();
