/*
 * Draws the meals of a day under shared column heads, and adds, orders and removes them. The list
 * belongs to the parent: each change is reported as a function from the earlier list to a new one,
 * and rows get the same `onChange` to report their own. The one piece of state here is the id of
 * the meal added last, which tells its row to start open and to treat its name as new.
 */
import { arrayMove } from '@dnd-kit/sortable';
import { SNAPSHOT_KEYS } from '@shared/nutrition/food-snapshot';
import { MEAL_TYPES } from '@shared/nutrition/meal-types';
import { memo, useMemo, useState } from 'react';
import { useTranslation } from 'react-i18next';
import { CustomSelect } from '@/components/ui/custom-select';
import { SortableList } from '@/components/ui/sortable-list';
import { cn } from '@/lib/cn';
import type { Id } from '@/lib/query/keys/key';
import type { MealSlot, MealsChange } from '../../lib/meal-slots';
import { MEAL_GRID } from './meal-grid';
import { MealRow } from './meal-row';

interface MealSlotEditorProps {
  meals: readonly MealSlot[];
  /** Whose food market is searched. */
  contractId: Id;
  /**
   * Stops sorting and also starts the meals open. In `NutritionEditor` a disabled fieldset
   * surrounds this list and disables the fold buttons, so a folded meal could not be opened to
   * read its foods.
   */
  unavailable: boolean;
  onChange: (change: MealsChange) => void;
}

export const MealSlotEditor = memo(
  ({ meals, contractId, unavailable, onChange }: MealSlotEditorProps) => {
    const { t } = useTranslation();
    // Marks one meal at a time: adding another moves the mark. It isn't stored with the meal, so
    // after a remount no meal counts as new.
    const [addedId, setAddedId] = useState<string>();
    // A new list at every keystroke would have all meals drawn again.
    const order = JSON.stringify(meals.map(({ id }) => id));
    // Strings compare by content, so the list stays the same object until a meal is added, removed
    // or moved. Typing a name leaves the text at ["a","b"] and the memo holds.
    const ids = useMemo((): string[] => JSON.parse(order), [order]);
    // The chosen label itself becomes the meal's name, in the language shown at that moment, and
    // doesn't follow a later change of language.
    const names = [
      ...MEAL_TYPES.map((type) => t(`nutrition.mealType.${type}`)),
      t('nutrition.templateEditor.customMeal'),
    ];

    // Appends a meal without targets or foods. The id is marked together with the change to the
    // list, because `MealRow` reads `isNew` for its fold state just once, at mount; a mark set
    // later would leave the row folded.
    function add(name: string): void {
      const id = crypto.randomUUID();
      setAddedId(id);
      onChange((before) => [...before, { id, name, macros: {} }]);
    }

    // Positions come from the order last drawn: with [a, b, c], dropping a on c moves index 0 to 2
    // and gives [b, c, a]. The spread makes a mutable copy, since the list is readonly.
    const move = (movedId: string, targetId: string) =>
      onChange((before) => arrayMove([...before], ids.indexOf(movedId), ids.indexOf(targetId)));

    return (
      <section
        aria-label={t('nutrition.meals')}
        className="-m-1 flex flex-col gap-2 p-1 @max-[680px]:overflow-x-auto"
      >
        <header className="flex items-center justify-between">
          <h3 className="font-semibold">{t('nutrition.meals')}</h3>
          <CustomSelect
            value=""
            aria-label={t('nutrition.templateEditor.addMeal')}
            placeholder={t('nutrition.templateEditor.addMeal')}
            options={names.map((name) => ({ value: name, label: name }))}
            onChange={add}
            className="w-44"
          />
        </header>
        {meals.length === 0 ? (
          <p className="py-6 text-center text-foreground-muted">
            {t('nutrition.templateEditor.noMeals')}
          </p>
        ) : (
          <div
            aria-hidden
            className={cn(MEAL_GRID, '-mb-1 font-medium text-2xs text-foreground-subtle uppercase')}
          >
            <span className="col-span-2 col-start-2 pl-[9px]">
              {t('nutrition.templateEditor.mealAndFoods')}
            </span>
            <span className="flex justify-end pr-[9px]">{t('nutrition.foodDb.amount')}</span>
            {SNAPSHOT_KEYS.map((key) => (
              <span key={key} className="flex justify-end pr-[9px]">
                {t(`nutrition.templateEditor.columns.${key}`)}
              </span>
            ))}
          </div>
        )}
        <SortableList ids={ids} disabled={unavailable} onMove={move}>
          {meals.map((meal, index) => (
            <MealRow
              key={meal.id}
              meal={meal}
              startsOpen={unavailable || index === 0}
              isNew={meal.id === addedId}
              contractId={contractId}
              onChange={onChange}
            />
          ))}
        </SortableList>
      </section>
    );
  },
);
