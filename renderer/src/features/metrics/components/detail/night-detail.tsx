/*
 * Draws one chosen night's sleep stages in a card with a close button. The hook reads the night's
 * segments, ReadView passes them on once they are there, and the render function inside decides
 * between a Hypnogram and a short note. The card keeps no state of its own, so the parent picks
 * the night and removes the card when onClose fires.
 */
import type { MetricDetailResult } from '@shared/activity/metric-detail';
import { useTranslation } from 'react-i18next';
import { Hypnogram } from '@/components/charts';
import { ReadView } from '@/components/read-view';
import { EmptyNote } from '@/components/ui/empty-note';
import { GlyphButton } from '@/components/ui/glyph-button';
import { formatTime, NO_VALUE } from '@/lib/format';
import { reveal } from '@/lib/input/reveal';
import { formatDayShort } from '@/lib/period-captions';
import { useNightSegments } from '../../hooks/use-night-segments';

interface NightDetailProps {
  clientId: string;
  data: MetricDetailResult;
  night: string;
  onClose: () => void;
}

/** One night's stages over the client's own clock. */
export function NightDetail({ clientId, data, night, onClose }: NightDetailProps) {
  const { t, i18n } = useTranslation();
  const { language } = i18n;
  // Clock labels on the chart use this zone, so a reader elsewhere still sees the hours the client
  // slept.
  const { timeZone } = data;
  const read = useNightSegments(clientId, data, night);
  const heading = t('clients.metricDetail.sleep.nightOf', { day: formatDayShort(night, language) });

  // The key changes from "night false" to "night true" when the data lands, so React mounts a new
  // div and calls the reveal ref again; another night does the same. The time axis spans the
  // smallest fromMs to the largest toMs, so the segments need not be sorted. Fewer than two
  // segments show the note instead.
  return (
    <div
      // Again when the picture arrives, so that all of it comes into view.
      key={`${night} ${Boolean(read.data)}`}
      ref={reveal}
      className="mt-2 rounded-card border border-hairline p-3"
    >
      <div className="mb-2 flex items-center justify-between">
        <h3 className="font-semibold">{heading}</h3>
        <GlyphButton icon="close" label={t('common.close')} onClick={onClose} />
      </div>
      <ReadView read={read}>
        {(segments) =>
          segments.length > 1 ? (
            <Hypnogram
              segments={segments}
              startMs={Math.min(...segments.map(({ fromMs }) => fromMs))}
              endMs={Math.max(...segments.map(({ toMs }) => toMs))}
              formatClock={(ms) => formatTime(ms, NO_VALUE, timeZone)}
              stageLabel={(stage) => t(`clients.metricDetail.sleep.${stage}`)}
              ariaLabel={heading}
            />
          ) : (
            <EmptyNote>{t('clients.metricDetail.sleep.noIntervals')}</EmptyNote>
          )
        }
      </ReadView>
    </div>
  );
}
