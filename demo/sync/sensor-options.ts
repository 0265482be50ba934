/*
 * Turns the sensor options of a query into a policy that says which rows a pull keeps. Every
 * option given is checked first; then `keeps` closes over the time limit and the omitted keys, and
 * `echo` names both for the client. Rows from a source that is no daily mirror source are kept
 * whatever the options say.
 */
import { DAY_MS } from '@shared/days/civil-day';
import { sensorKeys } from '@shared/metrics/catalogue';
import { isDailyMirrorSource } from '@shared/metrics/daily-mirror';
import { type Instant, instantOf } from '../clock';
import { badRequest } from '../http/refusal';
import type { Row } from '../tables/stored-table';

/**
 * The five options by which a pull of measurements leaves out what devices deliver in bulk, and the
 * values that each takes.
 */
const SENSOR_OPTIONS = {
  sensor_history_days: /^[1-9]\d*$/,
  source_day_protocol: /^source-days-v2$/,
  training_pulse_protocol: /^training-pulse-v1$/,
  metric_window_protocol: /^metric-window-v1$/,
  omit_metric_keys: /^[\w,]*$/,
} as const;

export type SensorOption = keyof typeof SENSOR_OPTIONS;

export const isSensorOption = (name: string): name is SensorOption =>
  Object.hasOwn(SENSOR_OPTIONS, name);

export interface SensorPolicy {
  readonly keeps: (row: Row) => boolean;
  /** Sent with the rows, so that the client can prune what it holds already. */
  readonly echo: Readonly<Record<string, unknown>>;
}

const NO_POLICY: SensorPolicy = { keeps: () => true, echo: {} };

export function sensorPolicy(
  query: URLSearchParams,
  unknown: ReadonlySet<SensorOption>,
  now: number,
): SensorPolicy {
  const given = [...query].filter((entry): entry is [SensorOption, string] =>
    isSensorOption(entry[0]),
  );
  for (const [option, value] of given) {
    // An option in `unknown` is refused even when its value is well formed.
    if (unknown.has(option) || !SENSOR_OPTIONS[option].test(value)) {
      throw badRequest(`Unsupported ${option}`);
    }
  }
  if (given.length === 0) return NO_POLICY;

  // The filter drops empty pieces, so `a,,b` gives two keys and an empty value gives none.
  const omitted = (query.get('omit_metric_keys') ?? '').split(',').filter(Boolean);
  // A missing option gives `Number(null)`, which is 0 and sets no limit. A value of 7 sets it
  // seven times `DAY_MS` before `now`, not at a midnight.
  const days = Number(query.get('sensor_history_days'));
  const before: Instant | null = days > 0 ? instantOf(now - days * DAY_MS) : null;
  const sensors: ReadonlySet<unknown> = new Set(sensorKeys);
  const left: ReadonlySet<unknown> = new Set(omitted);
  return {
    keeps: ({ metric_key, measured_at, source_type }) => {
      if (!isDailyMirrorSource(source_type)) return true;
      if (left.has(metric_key)) return false;
      // Instants are compared as text, which holds only while `measured_at` has the same format as
      // `before`. A row measured exactly at the limit stays.
      return !before || !sensors.has(metric_key) || String(measured_at) >= before;
    },
    echo: {
      ...(before && { sensor_history_days: days, sensor_history_before: before }),
      omitted_metric_keys: omitted,
    },
  };
}
