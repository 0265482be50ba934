/*
 * Keeps at most one timer for the next try at a connection, which the owner makes in
 * `steps.connect`. The owner calls `schedule` after each failure: offline it only looks again
 * later, otherwise it counts the failure, reports the delay and arms the timer. `cancel` stops the
 * timer but keeps the count; `forgetFailures` resets the count and the slow pace.
 */
import { logger } from '../../logger';
import { desktop } from '../../platform/current';
import { addBreadcrumb } from '../performance/telemetry';
import { API_BASE_URL } from '../server-address';
import { EscalationGate } from '../sync/escalation-gate';
import { computeMqttReconnectDelay } from './reconnect-delay';

const MAX_RECONNECT_ATTEMPTS = 10;
const OFFLINE_RECHECK_MS = 5_000;
const OUTAGE = { minFailures: 5, minDurationMs: 10 * 60_000 };
const MQTT_CHANNEL_DEAD_MESSAGE =
  '[MqttRealtime] The realtime channel has been down for an extended period';

interface ReconnectionSteps {
  connect(): void;
  /** The next attempt has a time. */
  scheduled(attempt: { attempt: number; delay: number; maxAttempts: number }): void;
  /** It will take longer: nobody should wait for the next attempt. */
  disconnected(outage: { reason: string; attempts: number }): void;
}

/** Decides when a lost connection is tried again: soon at first, then ever more rarely. */
export class Reconnection {
  private timer: NodeJS.Timeout | undefined;
  private attempts = 0;
  private hasGivenUp = false;
  private readonly health = new EscalationGate(OUTAGE);

  constructor(private readonly steps: ReconnectionSteps) {}

  schedule(): void {
    // A waiting timer already stands for the next try, so a second call neither counts a failure
    // nor moves it.
    if (this.timer) return;
    if (!desktop().networkOnline(API_BASE_URL)) {
      logger.info('[MqttRealtime] Network offline, waiting for connectivity');
      this.steps.disconnected({ reason: 'network_offline', attempts: this.attempts });
      // Returns before the count goes up, so time without a network never leads to the slow pace.
      this.arm(OFFLINE_RECHECK_MS, () => this.schedule());
      return;
    }
    this.attempts += 1;
    const attempt = this.attempts;
    if (this.health.noteFailure()) this.escalate();
    if (attempt >= MAX_RECONNECT_ATTEMPTS && !this.hasGivenUp) {
      logger.warn(`[MqttRealtime] Switching to slow reconnect after ${attempt} failed attempts`);
      // Set before the delay is computed, so the tenth attempt already waits 240 to 300 s. The
      // flag also keeps this report to one per outage.
      this.hasGivenUp = true;
      this.steps.disconnected({ reason: 'reconnecting_slowly', attempts: attempt });
    }
    const delay = computeMqttReconnectDelay(attempt, this.hasGivenUp);
    logger.info(`[MqttRealtime] Reconnecting in ${delay}ms (attempt ${attempt})`);
    this.steps.scheduled({ attempt, delay, maxAttempts: MAX_RECONNECT_ATTEMPTS });
    this.arm(delay, () => this.steps.connect());
  }

  cancel(): void {
    clearTimeout(this.timer);
    this.timer = undefined;
  }

  /** The link is up, or ends on purpose: the next failure counts as the first. */
  forgetFailures(): void {
    this.attempts = 0;
    this.health.noteSuccess();
    this.hasGivenUp = false;
  }

  private arm(delay: number, action: () => void): void {
    this.timer = setTimeout(() => {
      // Cleared before the action runs: the offline recheck calls `schedule`, which would return
      // at once if the timer still seemed to be waiting.
      this.timer = undefined;
      action();
    }, delay);
    // A waiting retry must not keep the process alive.
    this.timer.unref();
  }

  private escalate(): void {
    const { failures, durationMinutes } = this.health.snapshot();
    addBreadcrumb({
      category: 'mqtt',
      level: 'error',
      message: 'Realtime reconnect escalation',
      data: { failedAttempts: failures, downForMinutes: durationMinutes },
    });
    logger.error(MQTT_CHANNEL_DEAD_MESSAGE);
  }
}
