/*
 * Draws one meal as a card that can be dragged, folded and removed, and turns edits to that meal
 * into changes of the whole list. The head and the foods describe an edit as a function of one
 * meal; `edit` wraps it in a function of all meals and hands that to `onChange`. Targets take a
 * detour through `useCoupledMacros`, which also serves the notice about macros and calories. Just
 * the fold state lives here; the meal itself belongs to the parent.
 */
import { memo, useCallback, useState } from 'react';
import { useTranslation } from 'react-i18next';
import { DeleteButton } from '@/components/delete-button';
import { UIcon } from '@/components/ui';
import { useSortableRow } from '@/components/ui/sortable-list';
import { cn } from '@/lib/cn';
import type { Id } from '@/lib/query/keys/key';
import { useCoupledMacros } from '../../hooks/use-coupled-macros';
import type { MealSlot, MealsChange } from '../../lib/meal-slots';
import { ConsistencyNotice } from './consistency-notice';
import { type MealEdit, MealFoods } from './meal-foods';
import { MEAL_GRID } from './meal-grid';
import { MealFields, MealSummary } from './meal-head';

/**
 * Shared by the grip and the fold button. With Tailwind's default spacing each is 24px wide, so
 * the two fill the 48px first column of `MEAL_GRID` exactly; a wider button would run into the
 * name.
 */
const HANDLE =
  'grid h-6 w-6 place-items-center rounded-inner text-foreground-subtle hover:text-foreground';

interface MealRowProps {
  meal: MealSlot;
  /**
   * Read once, when the row mounts. A later change neither opens nor folds the meal.
   */
  startsOpen: boolean;
  isNew: boolean;
  contractId: Id;
  onChange: (change: MealsChange) => void;
}

/**
 * `edit` keeps the objects of the other meals, so with a stable `onChange` memo draws just the
 * edited row again.
 */
export const MealRow = memo(({ meal, startsOpen, isNew, contractId, onChange }: MealRowProps) => {
  const { t } = useTranslation();
  // Foods and targets also decide whether removal asks first. With no foods and each target unset
  // or 0, the meal counts as empty, whatever its name or time.
  const { id, name, macros, foods } = meal;
  const [isOpen, setOpen] = useState(startsOpen || isNew);
  const { rowProps, handleProps, isDragging } = useSortableRow({ id });
  // Finds the meal by id in the list as it is when the change is applied, not as it was drawn, so
  // edits in quick succession build on each other. The merge is shallow: `{ time }` leaves name
  // and foods alone, but `{ macros }` replaces all targets.
  const edit = useCallback<MealEdit>(
    (change) =>
      onChange((meals) =>
        meals.map((each) => (each.id === id ? { ...each, ...change(each) } : each)),
      ),
    [onChange, id],
  );
  // `next` takes the place of the meal's macros as a whole. `set` serves the target fields,
  // `adopt` and `scale` the buttons of the notice.
  const coupled = useCoupledMacros(macros, (next) => edit(() => ({ macros: next })));
  const foldLabel = t('nutrition.templateEditor.mealDetails');

  return (
    <article
      {...rowProps}
      aria-label={name}
      className={cn(
        'relative min-w-150 rounded-card border border-hairline bg-surface-1',
        isDragging && 'z-10 shadow-floating',
      )}
    >
      <div className={cn(MEAL_GRID, 'h-10')}>
        <span className="flex">
          <button
            type="button"
            {...handleProps}
            aria-label={`${t('nutrition.templateEditor.reorderMeal')}: ${name}`}
            title={t('nutrition.templateEditor.reorderMeal')}
            className={cn(HANDLE, 'cursor-grab')}
          >
            <UIcon name="grip" size={14} />
          </button>
          <button
            type="button"
            aria-expanded={isOpen}
            aria-label={`${foldLabel}: ${name}`}
            title={foldLabel}
            onClick={() => setOpen(!isOpen)}
            className={HANDLE}
          >
            <UIcon name={isOpen ? 'chevron-down' : 'chevron-right'} size={14} />
          </button>
        </span>
        {isOpen ? (
          <MealFields meal={meal} isNew={isNew} onEdit={edit} onMacro={coupled.set} />
        ) : (
          <MealSummary meal={meal} onOpen={() => setOpen(true)} />
        )}
        <DeleteButton
          name={name}
          isEmpty={!foods?.length && !Object.values(macros).some(Boolean)}
          label={t('nutrition.templateEditor.removeMeal')}
          aria-label={`${t('nutrition.templateEditor.removeMeal')}: ${name}`}
          message={t('nutrition.templateEditor.removeMealMessage', { name })}
          confirmLabel={t('common.remove')}
          onDelete={() => onChange((meals) => meals.filter((each) => each.id !== id))}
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
