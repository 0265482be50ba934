import { isOneOf } from '@shared/core/guards';
import { DAY_MS } from '@shared/days/civil-day';
import { instantMs } from '@shared/days/client-day';
import {
  CORRELATION_EXCLUDED_PAIRS,
  CORRELATION_LAGS,
  CORRELATION_MAX_PER_AREA_PAIR,
  CORRELATION_MAX_ROWS,
  CORRELATION_MIN_ABS_RHO,
  CORRELATION_MIN_OVERLAP_DAYS,
  type CorrelationRow,
} from '@shared/insights/correlations';

/** What a row doesn't say is null here, and is never filled with a default. */
export interface ServableRow {
  readonly id: string;
  /** The metric that moved first, and the other. */
  readonly leadingKey: string;
  readonly followingKey: string;
  readonly rho: number;
  readonly previousRho: number | null;
  readonly sharedDays: number;
  readonly windowDays: number | null;
  readonly lagMagnitude: (typeof CORRELATION_LAGS)[number] | null;
  readonly confidence: string | null;
  readonly stability: string | null;
}

const rhoOf = (row: CorrelationRow): number => row.rho ?? row.coefficient;
const keysOf = (row: CorrelationRow): string[] => [row.metric_a_key, row.metric_b_key];
const isThin = (row: CorrelationRow): boolean => row.sample_size < CORRELATION_MIN_OVERLAP_DAYS;

const areaPair = (row: CorrelationRow): string =>
  keysOf(row)
    .map((key) => key.split('.')[0])
    .sort()
    .join();

const passes = (row: CorrelationRow): boolean =>
  row.confidence !== 'low' &&
  Math.abs(rhoOf(row)) >= CORRELATION_MIN_ABS_RHO &&
  !isThin(row) &&
  !CORRELATION_EXCLUDED_PAIRS.some((pair) => pair.every((key) => keysOf(row).includes(key)));

function toServable(row: CorrelationRow): ServableRow {
  const { lag_days: lag, metric_a_key: a, metric_b_key: b } = row;
  const magnitude = lag === null ? null : Math.abs(lag);
  const isReversed = lag !== null && lag < 0;
  return {
    id: row.id,
    leadingKey: isReversed ? b : a,
    followingKey: isReversed ? a : b,
    rho: rhoOf(row),
    previousRho: row.prev_rho,
    sharedDays: row.sample_size,
    windowDays: row.window_days,
    lagMagnitude: isOneOf(CORRELATION_LAGS, magnitude) ? magnitude : null,
    confidence: row.confidence || null,
    stability: row.stability || null,
  };
}

/** The rows that may be shown, in the server's order. No pair of areas may fill the block. */
export function servableRows(rows: readonly CorrelationRow[]): ServableRow[] {
  const passing = rows.filter(passes);
  const earlierAlike = (row: CorrelationRow, index: number) =>
    passing.slice(0, index).filter((other) => areaPair(other) === areaPair(row)).length;
  return passing
    .filter((row, index) => earlierAlike(row, index) < CORRELATION_MAX_PER_AREA_PAIR)
    .slice(0, CORRELATION_MAX_ROWS)
    .map(toServable);
}

/** Why there is nothing to show: a young contract, too few shared days, or nothing found. */
export function waitingState(
  rows: readonly CorrelationRow[],
  contractStart: string | null,
  now: number,
): 'new' | 'collecting' | 'none' {
  const start = instantMs(contractStart);
  if (start !== null && now - start < CORRELATION_MIN_OVERLAP_DAYS * DAY_MS) return 'new';
  return rows.length > 0 && rows.every(isThin) ? 'collecting' : 'none';
}
