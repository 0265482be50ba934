/*
 * Draws a toggle for each entry of WEEKDAY_SLUGS and reports a click by its index, leaving it to
 * the caller to add or remove the day.
 */
import { useTranslation } from 'react-i18next';
import { WEEKDAY_SLUGS } from '@/lib/rrule/rrule-utils';
import { ToggleChip } from './toggle-chip';

interface WeekdayChipsProps {
  /**
   * Indexes into WEEKDAY_SLUGS, as onPick reports them; their order doesn't matter.
   */
  selected: readonly number[];
  onPick: (weekday: number) => void;
}

export function WeekdayChips({ selected, onPick }: WeekdayChipsProps) {
  const { t } = useTranslation();
  return (
    <div className="grid grid-cols-7 gap-1">
      {WEEKDAY_SLUGS.map((slug, weekday) => (
        <ToggleChip
          key={slug}
          className="px-0"
          selected={selected.includes(weekday)}
          aria-label={t(`rrule.weekdayLong.${slug}`)}
          onClick={() => onPick(weekday)}
        >
          {t(`habits.weekdayShort.${slug}`)}
        </ToggleChip>
      ))}
    </div>
  );
}
