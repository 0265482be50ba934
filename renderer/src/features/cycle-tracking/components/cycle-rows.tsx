/*
 * Renders the rows of the cycle history: one kind for a period with its dates and lengths, one for
 * a day's log. Both take items that `cycle-records` has already converted, whose dates are
 * midnights in UTC, and turn them back into calendar days with `ymdUtc` before formatting.
 * Whatever was not recorded is left out of the row.
 */
import { cycleFlowLabel, cycleMoodLabel, cycleSymptomLabel } from '@shared/cycle/tokens';
import { ymdUtc } from '@shared/days/civil-day';
import { useTranslation } from 'react-i18next';
import { Badge, UIcon } from '@/components/ui';
import type { IconName } from '@/components/ui/uicon';
import { cn } from '@/lib/cn';
import { formatDate, formatDayMonth, formatMetricValue, formatWeekdayDayMonth } from '@/lib/format';
import { MOOD_ICONS, SYMPTOM_ICONS } from '../lib/cycle-looks';
import type { CycleLogItem, CyclePeriodItem } from '../lib/cycle-records';

const ROW = 'flex min-h-8 gap-2 border-hairline border-t py-1.5';

/**
 * The icon maps don't cover every symptom. For one they lack, the lookup gives undefined, nothing
 * is drawn and the label stands alone.
 */
const Mark = ({ icon }: { icon: IconName | undefined }) => icon && <UIcon name={icon} size={14} />;

interface PeriodRowProps {
  period: CyclePeriodItem;
  /** The client menstruates today. */
  isOngoing: boolean;
}

/**
 * An end date decides over `isOngoing`. Without one, the row says that the period is ongoing or,
 * for an older one, that no end was entered.
 */
export function PeriodRow({ period, isOngoing }: PeriodRowProps) {
  const { t } = useTranslation();
  const { startDate, endDate, isPredicted, periodLength, cycleLength } = period;
  // A length that is null or 0 stays falsy here and is filtered out before joining, so a period
  // with only one length shows no stray separator.
  const lengths = [
    periodLength && t('cycleTracking.periodLength', { count: periodLength }),
    cycleLength && t('cycleTracking.cycleLength', { count: cycleLength }),
  ];
  // The start is written without its year, which the end date supplies when there is one.
  return (
    <li className={cn(ROW, 'figures items-center')}>
      <span
        className={cn(
          'size-2 shrink-0 rounded-full',
          isPredicted ? 'bg-foreground-subtle' : 'bg-danger',
        )}
      />
      <span>
        {formatDayMonth(ymdUtc(startDate))} —{' '}
        {endDate
          ? formatDate(ymdUtc(endDate))
          : t(isOngoing ? 'cycleTracking.ongoing' : 'cycleTracking.noEnd')}
      </span>
      {isPredicted && <Badge>{t('cycleTracking.predicted')}</Badge>}
      <span className="ml-auto text-foreground-muted">{lengths.filter(Boolean).join(' · ')}</span>
    </li>
  );
}

export function LogRow({ log }: { log: CycleLogItem }) {
  // The label functions for flow, moods and symptoms take the language itself instead of using
  // `t`. Reading it through the hook renders the row again when the language changes.
  const { language } = useTranslation().i18n;
  // A flow of `none` is an entry of its own and gets a neutral badge, while null gets no badge.
  // Moods and symptoms are their own keys, so a value should not occur twice in one log. `Boolean`
  // around the temperature matters: a bare 0 before `&&` would be printed as text.
  return (
    <li className={ROW}>
      <span className="figures w-24 shrink-0">{formatWeekdayDayMonth(ymdUtc(log.logDate))}</span>
      <div className="flex min-w-0 flex-1 flex-wrap items-center gap-x-3 gap-y-1 text-foreground-muted">
        {log.flowIntensity && (
          <Badge variant={log.flowIntensity === 'none' ? 'default' : 'danger'}>
            {cycleFlowLabel(log.flowIntensity, language)}
          </Badge>
        )}
        {log.moods.map((mood) => (
          <span key={mood} className="flex items-center gap-1">
            <Mark icon={MOOD_ICONS.get(mood)} />
            {cycleMoodLabel(mood, language)}
          </span>
        ))}
        {log.symptoms.map((symptom) => (
          <Badge key={symptom}>
            <Mark icon={SYMPTOM_ICONS.get(symptom)} />
            {cycleSymptomLabel(symptom, language)}
          </Badge>
        ))}
        {log.notes && <p className="italic">{log.notes}</p>}
      </div>
      {Boolean(log.basalTemperature) && (
        <span className="figures flex h-5 items-center gap-1 text-foreground-muted">
          <Mark icon="thermometer" />
          {formatMetricValue(log.basalTemperature, '°C', 2)}
        </span>
      )}
    </li>
  );
}
