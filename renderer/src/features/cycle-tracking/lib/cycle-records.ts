/*
 * Turns stored rows of periods and logs into the items that the phase calculation and the rows
 * work with. Numbers that are missing or not finite become null, and only a literal `true` marks a
 * period as predicted.
 */
import { finiteOrNull } from '@shared/core/numbers';
import { parseSymptoms } from '@shared/cycle/tokens';
import { utcMidnight } from '@shared/days/civil-day';
import type { TableRow } from '@shared/sdk/table-row';

/** Days are midnights in UTC, and are formatted in UTC. */
export const toPeriodItem = (row: TableRow<'cycle_periods'>) => ({
  id: row.id,
  startDate: utcMidnight(row.start_date ?? ''),
  endDate: row.end_date ? utcMidnight(row.end_date) : null,
  cycleLength: finiteOrNull(row.cycle_length),
  periodLength: finiteOrNull(row.period_length),
  isPredicted: row.is_predicted === true,
  notes: row.notes ?? null,
});

/**
 * `mood` keeps the column as stored, while `moods` is the list read from it.
 */
export const toLogItem = (row: TableRow<'cycle_logs'>) => ({
  id: row.id,
  logDate: utcMidnight(row.log_date ?? ''),
  flowIntensity: row.flow_intensity ?? null,
  symptoms: parseSymptoms(row.symptoms),
  mood: row.mood ?? null,
  /** Newer apps store several moods in the one column. */
  moods: parseSymptoms(row.mood),
  basalTemperature: finiteOrNull(row.basal_temperature),
  cervicalMucus: row.cervical_mucus ?? null,
  notes: row.notes ?? null,
});

/**
 * Derived from the converters, so a field changed there changes the type for all users.
 */
export type CyclePeriodItem = ReturnType<typeof toPeriodItem>;
export type CycleLogItem = ReturnType<typeof toLogItem>;
