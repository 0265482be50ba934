/*
 * Lets the reader choose a timeframe and, where that timeframe has arrows, step through earlier
 * periods. It holds no state: both choices go up through callbacks, and the range between the
 * arrows is read from the loaded series.
 */
import { METRIC_DETAIL_MAX_DAYS } from '@shared/activity/metric-detail';
import type { MetricSeries } from '@shared/metrics/series';
import { METRIC_TIMEFRAME_IDS, type MetricTimeframeId } from '@shared/metrics/timeframes';
import { useTranslation } from 'react-i18next';
import { GlyphButton } from '@/components/ui/glyph-button';
import { Segments } from '@/components/ui/segments';
import { formatDayRange } from '@/lib/period-captions';
import { metricDetailDaysFor } from '../../hooks/use-metric-detail';
import { stepOffset, timeframeHasArrows } from '../../lib/metric-detail-model';

interface RangeControlProps {
  timeframeId: MetricTimeframeId;
  /**
   * How many periods back from the current one; 0 is the newest, and the forward arrow is disabled
   * there.
   */
  offset: number;
  /** Absent while it loads. */
  series: MetricSeries | undefined;
  onTimeframeChange: (next: MetricTimeframeId) => void;
  onOffsetChange: (next: number) => void;
}

export function RangeControl(props: RangeControlProps) {
  const { timeframeId, offset, series, onTimeframeChange, onOffsetChange } = props;
  const { t, i18n } = useTranslation();
  // The back arrow tests the offset a click would lead to, not the present one: at offset 3 it
  // asks how many days offset 4 needs and is disabled if that exceeds the maximum. While the
  // series loads the range is blank, but its minimum width keeps the arrows from closing up.
  return (
    <div className="flex flex-wrap items-center justify-between gap-3">
      <Segments
        aria-label={t('common.period')}
        options={METRIC_TIMEFRAME_IDS.map((value) => ({
          value,
          label: t(`clients.metricDetail.timeframe.${value}`),
        }))}
        value={timeframeId}
        onChange={onTimeframeChange}
      />
      {timeframeHasArrows(timeframeId) && (
        <div className="flex items-center gap-1">
          <GlyphButton
            icon="chevron-left"
            label={t('clients.metricDetail.weekBack')}
            // Earlier weeks would come without their days, and look empty.
            disabled={metricDetailDaysFor(timeframeId, offset + 1) > METRIC_DETAIL_MAX_DAYS}
            onClick={() => onOffsetChange(stepOffset(offset, 1))}
          />
          <span aria-live="polite" className="figures min-w-28 text-center">
            {series && formatDayRange(series.displayStart, series.displayEnd, i18n.language)}
          </span>
          <GlyphButton
            icon="chevron-right"
            label={t('clients.metricDetail.weekForward')}
            disabled={offset === 0}
            onClick={() => onOffsetChange(stepOffset(offset, -1))}
          />
        </div>
      )}
    </div>
  );
}
