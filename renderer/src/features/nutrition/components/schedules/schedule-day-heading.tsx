/*
 * The heading of one day in the meal schedule: its date, number of meals, and any override with
 * its note. A button opens and closes the override editor, whose open state the parent holds.
 */
import { addDays } from '@shared/days/civil-day';
import { useTranslation } from 'react-i18next';
import { Badge, UIcon } from '@/components/ui';
import { GlyphButton } from '@/components/ui/glyph-button';
import { useOverrideState } from '@/features/day-overrides/hooks/use-override-state';
import type { DayOverrideView } from '@/features/day-overrides/lib/day-override-view';
import { cn } from '@/lib/cn';
import { formatLongWeekdayDate } from '@/lib/format';

interface ScheduleDayHeadingProps {
  day: string;
  today: string;
  count: number;
  /**
   * Null when the day has no override.
   */
  override: DayOverrideView | null;
  isEdited: boolean;
  onToggle: () => void;
}

export function ScheduleDayHeading({
  day,
  today,
  count,
  override,
  isEdited,
  onToggle,
}: ScheduleDayHeadingProps) {
  const { t } = useTranslation();
  // Day keys serve as property names, so the lookup finds a name for just these two days. With
  // today at 2026-12-31, the second key is 2027-01-01. Any other day gives undefined and falls
  // back to the full date.
  const near = {
    [today]: t('nutrition.mealSchedule.today'),
    [addDays(today, 1)]: t('nutrition.mealSchedule.tomorrow'),
  };
  // Used only while the editor is closed; an open editor labels the button as closing it, whether
  // or not an override exists.
  const opening = override ? 'editOverride' : 'skipReplaceDay';
  // The skip badge reads the mode directly, but the replace badge follows the state that
  // useOverrideState works out. That hook must stay to the left of its &&, because hooks have to
  // run at every render in the same order.
  return (
    <header className="flex h-8 items-center gap-2 border-hairline border-b">
      <h3 className={cn('font-semibold', override?.mode === 'skip' && 'line-through')}>
        {near[day] ?? formatLongWeekdayDate(day)}
      </h3>
      <span className="text-2xs text-foreground-muted">
        {t('nutrition.mealSchedule.mealCount', { count })}
      </span>
      {override?.mode === 'skip' && (
        <Badge variant="warning">{t('nutrition.mealSchedule.skippedOverride')}</Badge>
      )}
      {useOverrideState(override) === 'replace' && (
        <Badge variant="info">{t('nutrition.mealSchedule.replacedOverride')}</Badge>
      )}
      {override?.note && (
        <UIcon
          name="note"
          size={14}
          title={override.note}
          label={override.note}
          className="text-foreground-muted"
        />
      )}
      <span className="ml-auto flex">
        <GlyphButton
          icon="calendar"
          aria-expanded={isEdited}
          label={t(`nutrition.mealSchedule.${isEdited ? 'closeOverrideEditor' : opening}`)}
          onClick={onToggle}
        />
      </span>
    </header>
  );
}
