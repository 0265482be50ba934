/*
 * Lets the user narrow goal figures by a date range and one category. Both choices live in the
 * goal filters store and not in this component, so other readers of that store see the same
 * selection. The chips come from the loaded category rows, each with its number of goals.
 */
import type { ReactNode } from 'react';
import { useTranslation } from 'react-i18next';
import { DateRangePicker } from '@/components/ui/date-range-picker';
import { FilterChip, FilterChips } from '@/components/ui/filter-chips';
import { useGoalCategories } from '@/features/analytics/hooks/use-goal-rollups';
import { cn } from '@/lib/cn';
import { goalCategoryLabel, prettyGoalCategory } from '@/lib/goal-category';
import { useGoalFiltersStore } from '../../hooks/use-goal-filters';

/** With `children` beside the range, the categories move to a line of their own. */
export function GoalRollupFilters({ children }: { children?: ReactNode }) {
  const { t, i18n } = useTranslation();
  // `chosen` holds a row's own `category`, not its canonical form, because the chips compare and
  // set that value. Pressing the chosen chip again sets undefined, which is also what the first
  // chip does.
  const { range, category: chosen, setRange, setCategory } = useGoalFiltersStore();
  // Until the categories are loaded the list is empty, and only the chip for all categories is
  // shown.
  const rows = useGoalCategories().data?.rows ?? [];
  return (
    <div className="flex flex-wrap items-center gap-x-6 gap-y-2">
      <DateRangePicker value={range} onChange={setRange} />
      {children}
      <FilterChips className={cn('gap-0 text-2xs', Boolean(children) && 'basis-full')}>
        <FilterChip pressed={!chosen} onClick={() => setCategory()}>
          {t('analytics.goalsRollup.filters.all')}
        </FilterChip>
        {rows.map(({ category, category_canonical, total_goals }) => (
          <FilterChip
            key={category}
            pressed={category === chosen}
            onClick={() => setCategory(category === chosen ? undefined : category)}
          >
            {`${goalCategoryLabel(category_canonical || category, i18n.language)} · ${total_goals}`}
            {/* Older words share the label of their category, but are filtered by themselves. */}
            {category_canonical && category !== category_canonical && (
              <span className="text-foreground-subtle"> ({prettyGoalCategory(category)})</span>
            )}
          </FilterChip>
        ))}
      </FilterChips>
    </div>
  );
}
