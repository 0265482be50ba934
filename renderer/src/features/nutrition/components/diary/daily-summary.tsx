/*
 * Renders one day of the diary as a toggle button with its date, entry count and nutrient totals.
 * The parent owns the selection and the totals; the component keeps no state and reports a click
 * through `onSelect`. `MacroBar` draws each label and figure pair.
 */
import { useTranslation } from 'react-i18next';
import { Badge } from '@/components/ui';
import { cn } from '@/lib/cn';
import { formatNumber, formatWeekdayDayMonth } from '@/lib/format';
import type { entryTotals } from '../../lib/diary-entries';

interface DailySummaryProps {
  day: string;
  /**
   * `undefined` stands for a day without totals, either because it has no entries or because they
   * haven't been read yet; `isRead` tells the two apart.
   */
  totals: ReturnType<typeof entryTotals> | undefined;
  /** Until then, missing totals don't mean an empty day. */
  isRead: boolean;
  isToday: boolean;
  isSelected: boolean;
  onSelect: () => void;
}

export function DailySummary({
  day,
  totals,
  isRead,
  isToday,
  isSelected,
  onSelect,
}: DailySummaryProps) {
  const { t } = useTranslation();
  // The second line has three outcomes: totals give the entry count, no totals after reading give
  // the "no entries" text, and no totals before that leave it blank. Its fixed height keeps the
  // layout steady between them. Fiber gets a bar only above 0, while the other four figures show
  // even at 0.
  return (
    <button
      type="button"
      aria-pressed={isSelected}
      onClick={onSelect}
      className={cn(
        'flex min-h-35 flex-col rounded-card border p-2 text-left text-2xs aria-pressed:bg-surface-2',
        isToday ? 'border-accent' : 'border-hairline hover:border-edge aria-pressed:border-edge',
      )}
    >
      <span className="font-medium text-xs">{formatWeekdayDayMonth(day)}</span>
      <span className="mb-1 flex h-5 w-full items-center justify-between gap-1 text-foreground-subtle">
        <span className="truncate">
          {totals
            ? t('nutrition.diary.entryCount', { count: totals.entryCount })
            : isRead && t('nutrition.diary.noEntries')}
        </span>
        {isToday && (
          <Badge variant="accent" className="px-1.5">
            {t('nutrition.diary.today')}
          </Badge>
        )}
      </span>
      {totals && (
        <>
          <MacroBar label={t('nutrition.diary.cal')} value={totals.calories} unit="kcal" />
          <MacroBar label={t('nutrition.protein')} value={totals.protein} />
          <MacroBar label={t('nutrition.carbs')} value={totals.carbs} />
          <MacroBar label={t('nutrition.fat')} value={totals.fat} />
          {totals.fiber > 0 && <MacroBar label={t('nutrition.fiber')} value={totals.fiber} />}
        </>
      )}
    </button>
  );
}

/**
 * Grams are the default unit, so only the calories pass their own, `kcal`.
 */
const MacroBar = ({
  label,
  value,
  unit = 'g',
}: {
  label: string;
  value: number;
  unit?: string;
}) => (
  <span className="flex w-full justify-between gap-1">
    <span className="truncate text-foreground-muted">{label}</span>
    <span className="figures whitespace-nowrap">
      {formatNumber(value)} {unit}
    </span>
  </span>
);
