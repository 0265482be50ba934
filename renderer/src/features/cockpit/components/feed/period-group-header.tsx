/*
 * Renders the sticky heading of one feed group, with its title, the day range for a week group and
 * a summary line that can carry a check icon. The rail's figures aren't used here; titles and
 * summaries come ready from the helpers in feed-groups.
 */
import type { FeedPeriodGroup } from '@shared/activity/period-groups';
import { useTranslation } from 'react-i18next';
import { UIcon } from '@/components/ui';
import { formatDayRange } from '@/lib/period-captions';
import { groupSummary, groupTitle, isWeekGroup } from '../../lib/feed-groups';

export function PeriodGroupHeader({ group }: { group: FeedPeriodGroup }) {
  const { t, i18n } = useTranslation();
  const { language } = i18n;
  const inBand = t('clients.cockpit.group.inBand');
  // The summary comes in two parts so that the check icon can stand between them. Nothing else is
  // put there, so any space or separator must be in the strings themselves.
  const [upToEnergy, rest] = groupSummary(group, t, language);
  return (
    <header className="sticky top-(--sticky-top) z-sticky -mx-2 flex items-baseline gap-3 bg-surface-1 px-2 py-2">
      <h3 className="shrink-0 font-semibold">{groupTitle(group, t, language)}</h3>
      {isWeekGroup(group) && (
        <span className="shrink-0 text-2xs text-foreground-subtle">
          {formatDayRange(group.start, group.end, language)}
        </span>
      )}
      <p
        title={
          group.source === 'weekly_rollup' ? t('clients.cockpit.group.rollupSource') : undefined
        }
        className="text-2xs text-foreground-muted"
      >
        {upToEnergy}
        {group.kcalWithinBand && (
          <UIcon
            name="check-circle"
            size={14}
            label={inBand}
            title={inBand}
            className="ml-1 align-[-2px] text-success-ink"
          />
        )}
        {rest}
      </p>
    </header>
  );
}
