/*
 * Sorts sensor rows by metric key into daily values and builds the health panel's model from them.
 * Rows and withheld keys both pass through usualKey, so the spellings of one metric meet in one
 * fold. consume() feeds an accepted row to its key's fold, to the source summaries and, for the
 * night's sleep, to the latest night. withhold() undoes that and bars the keys from then on, so it
 * may come before or after their rows.
 */
import { instantMs } from '@shared/days/client-day';
import { consentCategoryOf, metricUnitFor } from '@shared/metrics/catalogue';
import { createDailyHealthAccumulator, type DailySample } from '@shared/metrics/daily-fold';
import { isDailyMirrorSource } from '@shared/metrics/daily-mirror';
import type { HealthKeySeries, HealthPanelModel } from '@shared/metrics/health-panel';
import { bareMetricKey, canonicalMetricKey } from '@shared/metrics/keys';
import { NIGHT_KEYS, NIGHT_SUMMARY_SLEEP_KEY } from '@shared/metrics/night-keys';
import { createNightStages, isNightStageKey } from '@shared/metrics/night-stages';
import { healthSourceDisplayName } from '@shared/metrics/source-names';
import { createWearableSourceAccumulator } from '@shared/metrics/wearable-sources';
import type { SharingCategory } from '@shared/sdk/health-consent';
import { dailySampleOf, type SensorRow } from '../metrics/daily-sample';

const SOURCES_SHOWN = 3;

interface KeyFold {
  readonly category: SharingCategory | undefined;
  readonly days: Pick<ReturnType<typeof createDailyHealthAccumulator>, 'add' | 'points'>;
  readonly sourceIds: Set<string | null>;
}

/** A new watch may store under another spelling than the last one. */
const usualKey = (key: string): string => bareMetricKey(canonicalMetricKey(bareMetricKey(key)));

const sampleOf = (row: SensorRow): DailySample | null =>
  isDailyMirrorSource(row.source_type) ? dailySampleOf(row) : null;

/** Folds a client's sensor rows, in any order and from any source, into the panel's model. */
export class HealthPanelFold {
  readonly #keys = new Map<string, KeyFold>();
  readonly #seen = new Set<string>();
  readonly #withheld = new Set<string>();
  readonly #sources: ReturnType<typeof createWearableSourceAccumulator>;
  readonly #nightStages: ReturnType<typeof createNightStages>;
  #nightLatest: HealthPanelModel['nightLatest'] = null;

  constructor(
    private readonly zone: string,
    /** Days before it are only partly read, so they are left out. */
    private readonly firstDay: string,
    now: number,
  ) {
    this.#sources = createWearableSourceAccumulator(now);
    this.#nightStages = createNightStages(zone);
  }

  consume(row: SensorRow): void {
    const key = usualKey(row.metric_key ?? '');
    const sample = sampleOf(row);
    // The mirror of an older server holds the readings that the server's window returns as well.
    if (!sample || !key || this.#withheld.has(key) || this.#seen.has(row.id)) return;
    // An id is noted only when its row is accepted, so a row that was turned away doesn't block a
    // later one with the same id.
    this.#seen.add(row.id);

    const fold = this.#foldOf(key);
    fold.days.add(sample);
    fold.sourceIds.add(sample.sourceId);
    if (key === NIGHT_SUMMARY_SLEEP_KEY) this.#offerNight(sample);
    // A row that lists several source types is added once for each, any other row once under its
    // own type. The key is passed in its usual spelling because withhold() removes by that
    // spelling.
    for (const source_type of row.__dailyMirrorSourceTypes ?? [row.source_type]) {
      this.#sources.add({ ...row, source_type, metric_key: key });
    }
  }

  /** Drops whatever was folded of these keys, and takes no more of them. */
  withhold(spellings: readonly string[]): void {
    // Rows already folded may have used another spelling than the one given here. The model's
    // withheld list shows the usual form too.
    const keys = spellings.map(usualKey);
    for (const key of keys) {
      this.#withheld.add(key);
      this.#keys.delete(key);
      if (key === NIGHT_SUMMARY_SLEEP_KEY) this.#nightLatest = null;
    }
    this.#sources.removeMetricKeys(keys);
  }

  model(): Omit<HealthPanelModel, 'incomplete'> {
    const folds = [...this.#keys]
      .sort(([a], [b]) => a.localeCompare(b))
      .map(([key, fold]) => ({
        key,
        fold,
        daily: fold.days.points().filter(({ day }) => day >= this.firstDay),
      }));
    const series = folds.flatMap(
      ({ key, fold: { category, sourceIds }, daily }): HealthKeySeries[] => {
        // Undefined when no point is left from firstDay on. Such a key gets no series, nor does
        // one without a consent category.
        const latest = daily.at(-1);
        if (!category || !latest) return [];
        const names = new Set([...sourceIds].flatMap((id) => healthSourceDisplayName(id) ?? []));
        const sources = [...names].sort().slice(0, SOURCES_SHOWN);
        return [{ metricKey: key, category, daily, latest, sources, unit: metricUnitFor(key) }];
      },
    );
    // Taken from the folds and not from the series, so a night key that has no category or no days
    // left still gets an entry, in the latter case an empty list.
    const nights = folds.filter(({ key }) => NIGHT_KEYS.has(key));
    return {
      series,
      nightDaily: Object.fromEntries(nights.map(({ key, daily }) => [key, daily])),
      nightLatest: this.#nightLatest,
      sources: this.#sources.summaries(),
      withheld: [...this.#withheld].sort(),
    };
  }

  #foldOf(key: string): KeyFold {
    // The stage keys share the one #nightStages, which is how the stages of a night can all be
    // taken from the same app.
    const fold = this.#keys.get(key) ?? {
      category: consentCategoryOf(key),
      days: isNightStageKey(key)
        ? this.#nightStages(key)
        : createDailyHealthAccumulator(key, this.zone),
      sourceIds: new Set(),
    };
    this.#keys.set(key, fold);
    return fold;
  }

  #offerNight({ timestamp, sourceId }: DailySample): void {
    // Compared as instants, so rows may come in any order. The first night wins against -Infinity,
    // a tie keeps the one already held, and a timestamp that doesn't parse gives NaN and is never
    // taken.
    const latest = instantMs(this.#nightLatest?.measuredAt) ?? -Infinity;
    if (Date.parse(timestamp) > latest) this.#nightLatest = { measuredAt: timestamp, sourceId };
  }
}
