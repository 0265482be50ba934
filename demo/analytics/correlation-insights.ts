/*
 * Turns raw metric entries into at most one row per user that tells how strongly two metrics move
 * together. The wanted rows are split by user, then by metric key, reduced to one value a day and
 * handed to `correlate`. A user for whom that finds nothing usable gets no row.
 */
import { groupBy } from '@shared/core/group-by';
import { finiteOrNull } from '@shared/core/numbers';
import { dateOnly } from '@shared/days/civil-day';
import type { DerivedRows } from '../tables/derived-rows';
import type { Row } from '../tables/stored-table';
import { correlate } from './correlate';

const [A, B] = ['sleep_hours', 'energy_level'];

/**
 * The last reading of a day wins, because the Map overwrites equal keys. A value of 0 counts, and
 * a metric without readings gives an empty Map.
 */
const valuesByDay = (readings: readonly Row[] = []) =>
  new Map(
    readings.flatMap((reading) => {
      const [day, value] = [dateOnly(reading.measured_at), finiteOrNull(reading.value_number)];
      return day && value !== null ? [[day, value] as const] : [];
    }),
  );

/** How sleep and energy go together. The server looks for that at night, not with each reading. */
export const correlationInsights: DerivedRows = {
  table: 'client_correlation_insights',
  from: [],
  keys: ['metric_a_key', 'metric_b_key'],
  derive(source, isWanted) {
    const readings = source.find(
      'metric_entries',
      (row) => (row.metric_key === A || row.metric_key === B) && isWanted(row),
    );
    return [...groupBy(readings, ({ user_id }) => user_id)].flatMap(([user_id, own]) => {
      const byKey = groupBy(own, ({ metric_key }) => metric_key);
      const found = correlate(valuesByDay(byKey.get(A)), valuesByDay(byKey.get(B)));
      if (!found) return [];
      return {
        user_id,
        metric_a_key: A,
        metric_b_key: B,
        coefficient: found.rho,
        sample_size: found.sampleSize,
      };
    });
  },
};
