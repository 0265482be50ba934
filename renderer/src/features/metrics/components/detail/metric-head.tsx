/*
 * Heads the chart with one bucket's value and dates on the left and the reference figure on the
 * right. The pointer's index picks the bucket; without one it is the bucket of `head.currentDay`.
 * For profiles with a band, a chip places that same bucket against its band, so it moves with the
 * pointer while the reference stays put.
 */
import { isMeanOfDay } from '@shared/metrics/daily-fold';
import type { MetricBucket } from '@shared/metrics/series';
import { useTranslation } from 'react-i18next';
import { DeltaChip } from '@/components/ui';
import { formatDayRange } from '@/lib/period-captions';
import { useMetricFormat } from '../../hooks/use-metric-format';
import { bandChipFor, currentBandOf } from '../../lib/metric-detail-model';
import type { MetricView } from '../../lib/metric-view';

/** The newest value, or the one under the pointer, beside the profile's reference figure. */
export function MetricHead({
  view,
  activeIndex,
}: {
  view: MetricView;
  activeIndex: number | null;
}) {
  const { t, i18n } = useTranslation();
  const format = useMetricFormat();
  const { head, buckets } = view.series;
  const key = view.subject.metricKey;
  // Tested against null because index 0 is a valid bucket. `shown` is undefined when nothing
  // matches, and the caption then says why there is no value.
  const shown =
    activeIndex === null ? buckets.find(({ x }) => x === head.currentDay) : buckets[activeIndex];
  // A longer bar is captioned with its days.
  const ofDay = view.subject.daily.find(({ day }) => day === shown?.x && day === shown.end);
  // A missing bucket and a missing second value both become null, so only a real one, 0 included,
  // follows the slash.
  const second = shown?.secondaryValue ?? null;
  // Finds the dates for the caption only. If the reference day starts none of the buckets, its
  // value and label still show, without a range.
  const reference = buckets.find(({ x }) => x === head.referenceDay);
  // An owner may see the readings that the server has, so there is a page for what is not shared.
  const isWithheld = view.data.consentCategory !== null && view.data.consent === 'notShared';

  // The chip for the change appears only when the reference is the first value. Its baseline is
  // fixed to `present` because this branch has already ruled out a null reference value.
  return (
    <header className="flex items-start justify-between gap-6">
      <div>
        <p data-metric-head className="figures font-semibold text-lg">
          {ofDay && isMeanOfDay(key, ofDay) && 'Ø '}
          {format.value(key, shown?.value ?? null)}
          {second !== null && ` / ${format.value(key, second)}`}
        </p>
        <p className="flex flex-wrap gap-x-3 text-2xs text-foreground-subtle">
          {shown
            ? formatDayRange(shown.x, shown.end, i18n.language)
            : t(`clients.metricDetail.${isWithheld ? 'withheld.notShared' : 'noValues'}`)}
          {shown && view.profile.band && <BandChipRow metricKey={key} bucket={shown} />}
        </p>
      </div>
      {head.reference && head.referenceValue !== null && (
        <div className="pt-1 text-right">
          <p className="figures font-semibold text-base">
            {format.value(key, head.referenceValue)}
          </p>
          <p className="text-2xs text-foreground-subtle">
            {t(`clients.metricDetail.reference.${head.reference}`)}
            {reference && ` · ${formatDayRange(reference.x, reference.end, i18n.language)}`}
            {head.reference === 'first' && (
              <DeltaChip
                className="ml-2"
                value={{ baseline: 'present', delta: head.deltaToFirst }}
                emptyLabel=""
                format={(size) => format.amount(key, size)}
              />
            )}
          </p>
        </div>
      )}
    </header>
  );
}

/** Higher than usual is a position, not a verdict: there is no warning tone. */
function BandChipRow({ metricKey, bucket }: { metricKey: string; bucket: MetricBucket }) {
  const { t } = useTranslation();
  const format = useMetricFormat();
  // `currentBandOf` takes a list; passing this one bucket gives the band that belongs to it, not
  // that of the newest bucket.
  const chip = bandChipFor(bucket.value, currentBandOf([bucket]));
  if (chip.kind === 'none') return null;
  // While calibrating there are no limits to print, only the number still missing.
  if (chip.kind === 'calibrating') {
    return <span>{t('clients.metricDetail.band.calibrating', { count: chip.missing })}</span>;
  }
  // The remaining kinds also end the translation key, so each needs its own text with a lower and
  // an upper limit.
  return (
    <span className={chip.kind === 'inside' ? 'text-foreground-muted' : 'text-accent-ink'}>
      {t(`clients.metricDetail.band.${chip.kind}`, {
        lower: format.value(metricKey, chip.lower),
        upper: format.value(metricKey, chip.upper),
      })}
    </span>
  );
}
