import type { MetricDetailResult } from '@shared/activity/metric-detail';
import { useMemo } from 'react';
import { useTranslation } from 'react-i18next';
import { Hypnogram } from '@/components/charts';
import { GlyphButton } from '@/components/ui/glyph-button';
import { formatDayShort } from '@/lib/period-captions';
import { hypnogramSegmentsFor } from '../../lib/sleep-page';

interface NightDetailProps {
  data: MetricDetailResult;
  night: string;
  onClose: () => void;
}

const bringIntoView = (element: HTMLElement | null) =>
  void element?.scrollIntoView({ block: 'nearest' });

/** One night's stages over the client's own clock. */
export function NightDetail({ data: { keys, timeZone }, night, onClose }: NightDetailProps) {
  const { t, i18n } = useTranslation();
  const { language } = i18n;
  const segments = useMemo(() => hypnogramSegmentsFor(keys, night), [keys, night]);
  const clock = useMemo(
    () => new Intl.DateTimeFormat(language, { hour: '2-digit', minute: '2-digit', timeZone }),
    [language, timeZone],
  );
  const heading = t('clients.metricDetail.sleep.nightOf', { day: formatDayShort(night, language) });
  const [first, second] = segments;

  return (
    <div ref={bringIntoView} className="mt-2 rounded-card border border-hairline p-3">
      <div className="mb-2 flex items-center justify-between">
        <h3 className="font-semibold">{heading}</h3>
        <GlyphButton icon="close" label={t('common.close')} onClick={onClose} />
      </div>
      {first && second ? (
        <Hypnogram
          segments={segments}
          startMs={first.fromMs}
          endMs={Math.max(...segments.map(({ toMs }) => toMs))}
          formatClock={(ms) => clock.format(ms)}
          stageLabel={(stage) => t(`clients.metricDetail.sleep.${stage}`)}
          ariaLabel={heading}
        />
      ) : (
        <p className="text-foreground-muted">{t('clients.metricDetail.sleep.noIntervals')}</p>
      )}
    </div>
  );
}
