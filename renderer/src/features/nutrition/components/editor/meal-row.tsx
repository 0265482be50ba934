import { SNAPSHOT_KEYS } from '@shared/nutrition/food-snapshot';
import { memo, useCallback, useState } from 'react';
import { useTranslation } from 'react-i18next';
import { Input, UIcon } from '@/components/ui';
import { GlyphButton } from '@/components/ui/glyph-button';
import { useSortableRow } from '@/components/ui/sortable-list';
import { cn } from '@/lib/cn';
import { formatFixed } from '@/lib/format';
import type { Id } from '@/lib/query/keys/key';
import { useCoupledMacros } from '../../hooks/use-coupled-macros';
import type { MealSlot } from '../../lib/meal-slots';
import { NUTRIENTS } from '../../lib/nutrients';
import { AmountField } from '../amount-field';
import { ConsistencyNotice } from './consistency-notice';
import { type MealEdit, MealFoods } from './meal-foods';
import { FIGURE_CELL, MEAL_GRID } from './meal-grid';
import type { MealsChange } from './meal-slot-editor';

const HANDLE =
  'grid h-6 w-4.5 place-items-center rounded-inner text-foreground-subtle hover:text-foreground';

interface MealRowProps {
  meal: MealSlot;
  startsOpen: boolean;
  contractId: Id;
  onChange: (change: MealsChange) => void;
}

export const MealRow = memo(({ meal, startsOpen, contractId, onChange }: MealRowProps) => {
  const { t } = useTranslation();
  const { id, name, time, macros, foods } = meal;
  const [isOpen, setOpen] = useState(startsOpen);
  const { rowProps, handleProps, isDragging } = useSortableRow({ id });
  const edit = useCallback<MealEdit>(
    (change) =>
      onChange((meals) =>
        meals.map((each) => (each.id === id ? { ...each, ...change(each) } : each)),
      ),
    [onChange, id],
  );
  const coupled = useCoupledMacros(macros, (next) => edit(() => ({ macros: next })));
  const foldLabel = t('nutrition.templateEditor.mealDetails');

  return (
    <article
      {...rowProps}
      aria-label={name}
      className={cn(
        'relative rounded-card border border-hairline bg-surface-1',
        isDragging && 'z-10 shadow-floating',
      )}
    >
      <div className={cn(MEAL_GRID, 'h-10')}>
        <span className="flex">
          <button
            type="button"
            {...handleProps}
            aria-label={t('nutrition.templateEditor.reorderMeal')}
            title={t('nutrition.templateEditor.reorderMeal')}
            className={cn(HANDLE, 'cursor-grab')}
          >
            <UIcon name="grip" size={14} />
          </button>
          <button
            type="button"
            aria-expanded={isOpen}
            aria-label={foldLabel}
            title={foldLabel}
            onClick={() => setOpen(!isOpen)}
            className={HANDLE}
          >
            <UIcon name={isOpen ? 'chevron-down' : 'chevron-right'} size={14} />
          </button>
        </span>
        {isOpen ? (
          <>
            <Input
              aria-label={t('nutrition.templateEditor.mealName')}
              value={name}
              onChange={({ target }) => edit(() => ({ name: target.value }))}
              className="h-6 font-medium"
            />
            <Input
              type="time"
              aria-label={t('nutrition.templateEditor.mealTime')}
              value={time ?? ''}
              onChange={({ target }) => edit(() => ({ time: target.value }))}
              className="figures h-6 [&::-webkit-calendar-picker-indicator]:hidden"
            />
          </>
        ) : (
          <>
            <button
              type="button"
              tabIndex={-1}
              title={name}
              onClick={() => setOpen(true)}
              className="flex items-baseline gap-2 pl-[9px] text-left"
            >
              <span className="max-w-full shrink-0 truncate font-medium">{name}</span>
              {foods && foods.length > 0 && (
                <span className="truncate text-2xs text-foreground-muted">
                  {t('nutrition.templateEditor.foodCount', { count: foods.length })}
                </span>
              )}
            </button>
            <span className="figures pl-[9px] text-foreground-muted">{time}</span>
          </>
        )}
        <span className={cn(FIGURE_CELL, 'text-2xs text-foreground-muted')}>
          {t('nutrition.templateEditor.target')}
        </span>
        {SNAPSHOT_KEYS.map((key) =>
          isOpen ? (
            <AmountField
              key={key}
              aria-label={t(NUTRIENTS[key].label)}
              value={macros[key]}
              onChange={(value) => coupled.set(key, value)}
              className="h-6"
            />
          ) : (
            <span key={key} className={FIGURE_CELL}>
              {formatFixed(macros[key], 0)}
            </span>
          ),
        )}
        <GlyphButton
          icon="trash"
          label={t('nutrition.templateEditor.removeMeal')}
          onClick={() => onChange((meals) => meals.filter((each) => each.id !== id))}
        />
      </div>
      {isOpen && (
        <>
          <ConsistencyNotice
            macros={macros}
            onAdopt={coupled.adopt}
            onScale={coupled.scale}
            className="mx-2 mb-2 py-1"
          />
          <MealFoods foods={foods} contractId={contractId} onEdit={edit} />
        </>
      )}
    </article>
  );
});
