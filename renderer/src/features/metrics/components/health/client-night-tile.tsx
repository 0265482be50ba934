/*
 * Sums up the last night: sleep duration with its difference, a small chart of recent nights, and
 * resting pulse and heart rate variability. A shared model builder turns the daily values into all
 * of these, and the tile only words and lays them out. Each figure is a button that hands its
 * metric key to onOpen. The parts appear independently, so a night without sleep data can still
 * show a pulse.
 */
import { NIGHT_SUMMARY_SLEEP_KEY } from '@shared/metrics/night-keys';
import {
  buildNightTileModel,
  type NightDaily,
  type NightSegments,
  type NightValue,
} from '@shared/metrics/night-model';
import { METRIC_DISPLAY_PAGES } from '@shared/metrics/pages';
import { useMemo } from 'react';
import { useTranslation } from 'react-i18next';
import { type NightMiniBar, NightMiniChart } from '@/components/charts';
import { EmptyNote } from '@/components/ui/empty-note';
import { formatHealthMetricValue, formatWeekday } from '@/lib/format';
import { useMetricFormat } from '../../hooks/use-metric-format';
import { stageOf } from '../../lib/sleep-page';

/**
 * The negative margin cancels the padding, so the text lines up with its surroundings while the
 * hover area reaches beyond it.
 */
const OPENER = '-mx-2 rounded-control px-2 py-1 text-left hover:bg-surface-2';

/**
 * Rounds before choosing the sign, so -0.4 becomes +0 and -51.4 becomes −51. The absolute value
 * removes the hyphen, leaving just the typographic minus.
 */
function signedMinutes(minutes: number): string {
  const whole = Math.round(minutes);
  return `${whole < 0 ? '−' : '+'}${Math.abs(whole)}`;
}

/**
 * Turns a night of the model into a chart bar. Segments whose key belongs to no stage are left
 * out, and if two keys led to the same stage the later would replace the earlier, not add to it. A
 * night that isn't stacked also passes its first segment's minutes as the unstaged total, or null
 * if it has no segment.
 */
const barOf = ({ day, segments, stacked }: NightSegments, anchor: string): NightMiniBar => ({
  label: formatWeekday(day),
  minutes: Object.fromEntries(
    segments.flatMap(({ key, minutes }) => (stageOf(key) ? [[stageOf(key), minutes]] : [])),
  ),
  unstagedMinutes: stacked ? null : (segments[0]?.minutes ?? null),
  isAnchor: day === anchor,
});

export interface ClientNightTileProps {
  daily: NightDaily;
  /** The client's today. */
  anchor: string;
  /** False where sleep may be missing only because it isn't loaded yet, or isn't shared. */
  mayClaimEmpty?: boolean;
  /**
   * Handed whole to the translation, so time and source must keep the names its text uses.
   */
  measuredAt: { readonly time: string; readonly source: string } | null;
  onOpen: (metricKey: string) => void;
}

/** Last night, without grades. Without data it draws nothing: a padlock would say that some exists. */
export function ClientNightTile(props: ClientNightTileProps) {
  const { daily, anchor, mayClaimEmpty = true, measuredAt, onOpen } = props;
  const { t } = useTranslation();
  // Must stay above the early return, because hooks have to run on each render, even when the tile
  // draws nothing.
  const { hasAnything, hasSleep, sleep, restingHr, hrv } = useMemo(
    () => buildNightTileModel({ byKey: daily, page: METRIC_DISPLAY_PAGES.sleep, anchor }),
    [daily, anchor],
  );
  if (!hasAnything) return null;

  const duration = formatHealthMetricValue(NIGHT_SUMMARY_SLEEP_KEY, sleep.lastNightMinutes);
  // The note about missing sleep depends on mayClaimEmpty, but the chart doesn't: earlier nights
  // can be drawn even if the last one is missing. When both value cells return null, their grid
  // has no children and hides itself, so no gap remains.
  return (
    <section
      aria-label={t('health.night.title')}
      className="flex flex-col gap-2 rounded-card border border-hairline p-4"
    >
      <h3 className="font-semibold">{t('health.night.title')}</h3>
      {sleep.hasLastNight ? (
        <div className="flex flex-wrap items-baseline gap-x-4">
          <button type="button" className={OPENER} onClick={() => onOpen(NIGHT_SUMMARY_SLEEP_KEY)}>
            <span className="figures font-semibold text-lg">{duration}</span>
          </button>
          {sleep.deltaMinutes !== null && (
            <span className="text-2xs text-foreground-muted">
              {t('health.night.delta', { delta: signedMinutes(sleep.deltaMinutes) })}
            </span>
          )}
        </div>
      ) : (
        mayClaimEmpty && <EmptyNote>{t('health.night.noSleepRecorded')}</EmptyNote>
      )}
      {hasSleep && (
        <NightMiniChart
          bars={sleep.nights.map((night) => barOf(night, anchor))}
          meanMinutes={sleep.averageMinutes}
          ariaLabel={t('health.night.chartLabel', { duration, nights: sleep.nights.length })}
        />
      )}
      <div className="grid grid-cols-2 items-start gap-4 empty:hidden">
        <NightValueCell night={restingHr} onOpen={onOpen} />
        <NightValueCell night={hrv} onOpen={onOpen} />
      </div>
      {measuredAt && (
        <p className="text-2xs text-foreground-subtle">
          {t('health.night.measuredAt', measuredAt)}
        </p>
      )}
    </section>
  );
}

function NightValueCell(props: { night: NightValue | null; onOpen: (key: string) => void }) {
  const { t } = useTranslation();
  const format = useMetricFormat();
  // A missing value removes the whole cell, while a value of 0 is shown.
  if (!props.night || props.night.value === null) return null;
  const { metricKey, value, placement, daysUntilBand } = props.night;
  // A placement in the usual range takes precedence. Without one, the last line counts the days
  // until there is a band, and stays blank when that count is 0.
  return (
    <button type="button" className={OPENER} onClick={() => props.onOpen(metricKey)}>
      <span className="block truncate text-2xs text-foreground-muted">
        {format.name(metricKey)}
      </span>
      <span className="figures block font-semibold text-base">
        {format.value(metricKey, value)}
      </span>
      <span className="block text-2xs text-foreground-subtle">
        {placement
          ? t(`health.night.band.${placement}`)
          : daysUntilBand > 0 && t('health.night.band.calibrating', { count: daysUntilBand })}
      </span>
    </button>
  );
}
