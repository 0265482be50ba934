/*
 * Builds the query of a pull and handles servers that don't know its sensor options.
 * `refusesSensorOption` recognises such a refusal, and `withoutSensorOptions` gives the query for
 * a second attempt.
 */
import { asRecord } from '@shared/core/guards';
import type { SyncOptions } from './sync-options';

const SENSOR_PARAMETERS = [
  'sensor_history_days',
  'source_day_protocol',
  'training_pulse_protocol',
  'metric_window_protocol',
  'omit_metric_keys',
] as const;

/**
 * The word boundary keeps a longer name that merely starts like one of these from matching.
 */
const UNSUPPORTED_SENSOR_OPTION = new RegExp(
  `^unsupported (${SENSOR_PARAMETERS.join('|')})\\b`,
  'i',
);

/** A pull's options as the server reads them, in a fixed order. */
export function queryOf(options: SyncOptions): URLSearchParams {
  // An empty cursor, a limit of 0 and a false flag are left out. An empty key list is not: it
  // joins to an empty string and is sent as `omit_metric_keys=`.
  const parameters: readonly (readonly [string, string | number | undefined])[] = [
    ['cursor', options.cursor || undefined],
    ['limit', options.limit || undefined],
    ['include_deleted', options.includeSoftDeleted ? 'true' : undefined],
    ['sensor_history_days', options.sensorHistoryDays],
    ['source_day_protocol', options.sourceDayProtocol],
    ['training_pulse_protocol', options.trainingPulseProtocol],
    ['metric_window_protocol', options.metricWindowProtocol],
    ['omit_metric_keys', options.omitMetricKeys?.join(',')],
  ];
  return new URLSearchParams(
    parameters.flatMap(([name, value]) => (value === undefined ? [] : [[name, String(value)]])),
  );
}

export function withoutSensorOptions(query: URLSearchParams): URLSearchParams {
  // A copy, since the caller still needs the full query.
  const kept = new URLSearchParams(query);
  for (const name of SENSOR_PARAMETERS) kept.delete(name);
  return kept;
}

/** Whether the server refused a pull only because it doesn't know one of its sensor options. */
export async function refusesSensorOption(response: Response): Promise<boolean> {
  if (response.status !== 400) return false;
  // Reads a clone, because a body can be read only once and the caller still needs it for its
  // error message.
  const body = asRecord(
    await response
      .clone()
      .json()
      .catch(() => null),
  );
  const message = body.message ?? body.error;
  return typeof message === 'string' && UNSUPPORTED_SENSOR_OPTION.test(message);
}
