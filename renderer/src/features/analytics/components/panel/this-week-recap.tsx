/*
 * Draws the days of a client's week as a row of small columns, each with its weekday, a dot for
 * training, the average mood and the weight. useWeekRecap delivers the days already grouped, and
 * this component just formats them in the order they come. An error replaces the row with a
 * compact message that can retry.
 */
import { formatAs } from '@shared/text/format-date';
import { useTranslation } from 'react-i18next';
import { ErrorState, UIcon } from '@/components/ui';
import { useUnitSystem } from '@/hooks/use-unit-system';
import { cn } from '@/lib/cn';
import { formatMetricValue, formatNumber, NO_VALUE } from '@/lib/format';
import { useWeekRecap } from '../../hooks/use-week-recap';
import { Tiles } from '../parts';

export function ThisWeekRecap({ clientId }: { clientId: string }) {
  const { t, i18n } = useTranslation(undefined, { keyPrefix: 'analytics.clientPanel.overview' });
  const unitSystem = useUnitSystem();
  // Mood arrives as a sum and a count, and the average is taken during rendering: 11 over 3
  // readings gives 3.7. The division happens only for a count above 0, since 0 / 0 would be NaN;
  // such a day shows NO_VALUE and no smile.
  const { cells, today, error, refetch } = useWeekRecap(clientId);
  if (error) return <ErrorState variant="compact" error={error} onRetry={refetch} />;
  // Created once per render and reused for each column, in the language currently shown.
  const weekday = formatAs('weekday', i18n.language);
  return (
    <Tiles>
      {[...cells].map(([day, { session, moodSum, moodCount, weight, metricCount }]) => (
        <div
          key={day}
          title={t('readings', { count: metricCount })}
          className="figures flex flex-col items-center gap-1 text-2xs text-foreground-muted"
        >
          <span className={cn(day === today && 'font-semibold text-foreground')}>
            {weekday(day)}
          </span>
          <span
            role="img"
            aria-label={t(session ? 'trained' : 'notTrained')}
            title={session ? session.name || t('trained') : undefined}
            className={cn('size-2 rounded-full', session ? 'bg-success' : 'ring-1 ring-hairline')}
          />
          <span className="flex items-center gap-1">
            {moodCount > 0 && <UIcon name="smile" size={12} label={t('mood')} />}
            {moodCount > 0 ? formatNumber(moodSum / moodCount, 1) : NO_VALUE}
          </span>
          <span className="whitespace-nowrap">
            {formatMetricValue(weight, 'kg', 1, NO_VALUE, unitSystem)}
          </span>
        </div>
      ))}
    </Tiles>
  );
}
