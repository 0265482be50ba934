import { useTranslation } from 'react-i18next';
import { DateRangePicker } from '@/components/ui/date-range-picker';
import { FilterChip, FilterChips } from '@/components/ui/filter-chips';
import { useGoalCategories } from '@/features/analytics/hooks/use-goal-rollups';
import { goalCategoryLabel } from '@/lib/goal-category';
import { useGoalFiltersStore } from '../../hooks/use-goal-filters';

export function GoalRollupFilters() {
  const { t, i18n } = useTranslation();
  const { range, category: chosen, setRange, setCategory } = useGoalFiltersStore();
  const rows = useGoalCategories().data?.rows ?? [];
  return (
    <div className="flex flex-wrap items-center gap-x-6 gap-y-2">
      <DateRangePicker value={range} onChange={setRange} />
      <FilterChips className="gap-0">
        <FilterChip pressed={!chosen} onClick={() => setCategory()}>
          {t('analytics.goalsRollup.filters.all')}
        </FilterChip>
        {rows.map(({ category, category_canonical, total_goals }) => (
          <FilterChip
            key={category}
            pressed={category === chosen}
            title={category}
            onClick={() => setCategory(category === chosen ? undefined : category)}
          >
            {`${goalCategoryLabel(category_canonical || category, i18n.language)} · ${total_goals}`}
          </FilterChip>
        ))}
      </FilterChips>
    </div>
  );
}
