import { clamp } from '@shared/core/numbers';

const MQTT_RECONNECT_BASE_MS = 1_000;
const MQTT_RECONNECT_CAP_MS = 60_000;
const MQTT_RECONNECT_MAX_EXPONENT = 6;
const MQTT_RECONNECT_JITTER = 0.2;
const MQTT_RECONNECT_SLOW_PROBE_MS = 300_000;

/**
 * Doubles with every attempt, with jitter so that a company's machines don't all reconnect at once.
 */
export function computeMqttReconnectDelay(
  attempt: number,
  slowProbe: boolean,
  random: () => number = Math.random,
): number {
  const cap = slowProbe ? MQTT_RECONNECT_SLOW_PROBE_MS : MQTT_RECONNECT_CAP_MS;
  const exponent = clamp(attempt, 0, MQTT_RECONNECT_MAX_EXPONENT);
  const base = slowProbe ? cap : Math.min(cap, MQTT_RECONNECT_BASE_MS * 2 ** exponent);
  const factor = 1 - MQTT_RECONNECT_JITTER + 2 * MQTT_RECONNECT_JITTER * clamp(random(), 0, 1);
  return Math.min(cap, Math.round(base * factor));
}
