/*
 * Answers which metrics a client has and how one of them developed. `metricsOf` merges stored
 * entries with the daily values of the health panel and sums up each metric. `metricSeries` loads
 * the detail of one metric, brings yes-or-no answers and daily values into one list of days, and
 * groups these by day, week or month. Both take units from the metric catalogue first and from
 * stored rows only where it has none.
 */
import { METRIC_DETAIL_MAX_DAYS } from '@shared/activity/metric-detail';
import { requireAi } from '@shared/ai/ai-error';
import { AnalyticsReadSupersededError } from '@shared/analytics/analytics-read';
import { groupBy } from '@shared/core/group-by';
import { textOrNull, type UnknownRecord } from '@shared/core/guards';
import { mean, sum } from '@shared/core/numbers';
import { isoMonday } from '@shared/days/civil-day';
import { metricDefinition, metricUnitFor } from '@shared/metrics/catalogue';
import type { HealthPanelModel } from '@shared/metrics/health-panel';
import { canonicalMetricKey, storedMetricKey } from '@shared/metrics/keys';
import { isWholeDay } from '@shared/metrics/whole-days';
import { clientFrame } from '../../activity/client-frame';
import { loadMetricDetail } from '../../activity/metrics/metric-detail';
import { metricSources } from '../../activity/metrics/metric-sources';
import { sessionViewer } from '../../activity/metrics/viewer';
import { healthPanelService } from '../../analytics/health-panel-service';
import { mirrorReader } from '../../persistence/reader/mirror-reader';
import { isInPeriod, type Period } from './select-records';

/**
 * Maps a day to the first day of its bucket, which also serves as the group's key. Thursday the
 * 16th goes to Monday the 13th by week, and to the 1st by month.
 */
const BUCKET_START = {
  day: (day: string) => day,
  week: isoMonday,
  month: (day: string) => `${day.slice(0, 7)}-01`,
};

/** Whatever phones send meanwhile ends it. A window then asks again by itself. */
const healthPanel = (clientId: string): Promise<HealthPanelModel> =>
  healthPanelService.read({ clientId }).catch((error) => {
    // For any other error `reason` is undefined, so it is thrown on. Only 'cache' and 'inputs'
    // lead to a new read.
    const { reason } = error instanceof AnalyticsReadSupersededError ? error : {};
    if (reason === 'cache' || reason === 'inputs') return healthPanel(clientId);
    throw error;
  });

/** The company's metrics and those of a client's entries, with what devices measure as one a day. */
export async function metricsOf(clientId: string, rows: readonly UnknownRecord[]) {
  const { series, incomplete } = await healthPanel(clientId);
  // Each measured day is shaped like an entry, so both kinds can be counted together: three
  // entries and thirty measured days give a count of 33.
  const measured = series.flatMap(({ metricKey: metric_key, unit, daily }) =>
    daily.map(({ day }) => ({ metric_key, unit, measured_at: day })),
  );
  // Different spellings that lead to the same stored key fall into one group.
  const keyOf = ({ metric_key }: UnknownRecord) =>
    storedMetricKey(canonicalMetricKey(String(metric_key)));
  // `String` would turn a missing key into the text "undefined" and make a metric of it.
  const named: UnknownRecord[] = [...rows, ...measured].filter(({ metric_key }) => metric_key);
  const metrics = [...groupBy(named, keyOf)]
    .map(([metric_key, entries]) => {
      // Sorted as text, which puts the earliest first and the latest last. Entries without a time
      // are left out of the count as well.
      const times = entries.flatMap(({ measured_at }) => textOrNull(measured_at) ?? []).sort();
      // A name given in the entries wins over that of the catalogue, whereas for the unit the
      // catalogue wins.
      return {
        metric_key,
        name:
          entries.find(({ name }) => name)?.name ?? metricDefinition(metric_key)?.nameDe ?? null,
        unit: metricUnitFor(metric_key) ?? entries.find(({ unit }) => unit)?.unit ?? null,
        count: times.length,
        first_measured_at: times[0] ?? '',
        last_measured_at: times.at(-1) ?? '',
      };
    })
    .sort((a, b) => a.metric_key.localeCompare(b.metric_key));
  return { metrics, truncated: incomplete };
}

/** The days of a metric's page, oldest first. */
export async function metricSeries(
  clientId: string,
  metricKey: string,
  resolution: keyof typeof BUCKET_START,
  period?: Period,
) {
  const { keys, today, timeZone, withheld, truncated, consent } = await loadMetricDetail(
    // A page shows what is cached and follows the server; whoever reads once can't.
    { ...metricSources, ensureDailyMirror: async () => {}, hasDailyMirror: () => false },
    clientFrame(mirrorReader, clientId),
    sessionViewer({}),
    { metricKey, days: METRIC_DETAIL_MAX_DAYS, dailyOnly: true },
  );
  // Of what nobody measures, the client withholds nothing.
  const isKnown = !withheld || consent !== 'unknown';
  requireAi(isKnown, 'not_found', 'Wähle eine Messgröße aus qv_list_metrics.');
  // Without a key there is nothing to show, and the defaults lead to an empty series instead of an
  // error.
  const [{ entries, daily } = { entries: [], daily: [] }] = keys;
  // An answer of yes or no has no daily value: the newest counts, which comes first.
  const answers = new Map(
    entries
      .toReversed()
      .map(({ day, valueBoolean }) => [day, { day, value: Number(valueBoolean) }]),
  );
  // In the map a later entry replaces an earlier one of the same day: no in the morning and yes in
  // the evening leave a single 1. The day is passed as `log_date` because `isInPeriod` expects a
  // row.
  const days = [...answers.values(), ...daily].filter(
    ({ day }) => !period || isInPeriod({ log_date: day }, period, timeZone),
  );
  // `last` is the final value in list order, so the days have to arrive oldest first.
  const series = [...groupBy(days, ({ day }) => BUCKET_START[resolution](day))].map(
    ([start, points]) => {
      const values = points.map(({ value }) => value);
      // Nobody has walked much by the morning.
      const whole = points.filter(
        ({ day }) => resolution === 'day' || isWholeDay(metricKey, day, today),
      );
      // Only the mean leaves out unfinished days. Daily values of 8,000 and 10,000 and an
      // unfinished 1,000 give a count of 3, a sum of 19,000, a mean of 9,000 and a last value of
      // 1,000.
      return {
        start,
        count: values.length,
        sum: sum(values),
        mean: mean(whole.map(({ value }) => value)),
        last: values.at(-1),
      };
    },
  );
  const ofCompany = mirrorReader.first('progress_metrics', { where: { metric_key: metricKey } });
  const unit = metricUnitFor(metricKey) ?? ofCompany?.unit;
  const about = { unit, timezone: timeZone, withheld, truncated };
  return { series, about };
}
