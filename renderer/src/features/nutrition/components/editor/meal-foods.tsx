/*
 * Draws the foods of an open meal, a last line with their sum, and the picker that adds another.
 * Nothing here keeps a copy of the foods: a pick, a new quantity, a removal or an adopted sum goes
 * out through `onEdit` as a function of the meal, and the result comes back as new props. The
 * lines lay their cells on the columns of `MEAL_GRID`, so the figures of foods, sum and targets
 * stand under each other.
 */
import { type MacroSnapshot, SNAPSHOT_KEYS } from '@shared/nutrition/food-snapshot';
import { numbersOf } from '@shared/nutrition/macro-targets';
import { joinFacts } from '@shared/text/join-facts';
import { memo, useState } from 'react';
import { useTranslation } from 'react-i18next';
import { RemoveButton } from '@/components/ui/remove-button';
import { cn } from '@/lib/cn';
import { formatFixed } from '@/lib/format';
import type { Id } from '@/lib/query/keys/key';
import { withQuantity } from '../../lib/food-entries';
import { type FoodEntry, type MealSlot, sumFoodMacros } from '../../lib/meal-slots';
import { QuantityField } from '../amount-field';
import { FoodPickerDialog } from '../foods/food-picker-dialog';
import { RowAction } from '../row-action';
import { FIGURE_CELL, MEAL_GRID } from './meal-grid';

/**
 * The function gets the meal as it is when the edit is applied and returns just the fields to
 * replace. `MealRow` spreads them over the meal, so a field that is left out keeps its value,
 * while one returned as undefined is cleared.
 */
export type MealEdit = (change: (meal: MealSlot) => Partial<MealSlot>) => void;

interface MealFoodsProps {
  foods: readonly FoodEntry[] | undefined;
  contractId: Id;
  onEdit: MealEdit;
}

/**
 * While a meal's name or time is typed, `foods` and `onEdit` stay the same objects, so memo spares
 * this part a new drawing. That holds as long as the `onChange` given to `MealRow` is stable too.
 */
export const MealFoods = memo(({ foods = [], contractId, onEdit }: MealFoodsProps) => {
  const { t } = useTranslation();
  const [isPicking, setPicking] = useState(false);
  // Shown to one decimal, but rounded when adopted as target: a sum of 31.6 g becomes 32. A
  // nutrient missing from the sum is handed to `numbersOf` as NaN and not as 0, so that unknown
  // isn't passed off as none. The result replaces the meal's macros as a whole.
  const total = sumFoodMacros(foods);
  // A meal's targets are stored as whole numbers.
  const adoptSum = () =>
    onEdit(() => ({
      macros: numbersOf(SNAPSHOT_KEYS, (key) => Math.round(total[key] ?? Number.NaN)),
    }));

  return (
    <>
      {foods.length > 0 && (
        <ul className="border-hairline border-t py-1">
          {foods.map((food) => (
            <FoodRow key={food.id} food={food} onEdit={onEdit} />
          ))}
        </ul>
      )}
      <div className={cn(MEAL_GRID, 'h-9 border-hairline border-t')}>
        <span className="col-span-2 col-start-2 flex whitespace-nowrap">
          <RowAction icon="plus" aria-expanded={isPicking} onClick={() => setPicking(!isPicking)}>
            {t('nutrition.templateEditor.addFood')}
          </RowAction>
          {foods.length > 0 && (
            <RowAction icon="arrow-up" onClick={adoptSum}>
              {t('nutrition.templateEditor.useAsTarget')}
            </RowAction>
          )}
        </span>
        {foods.length > 0 && (
          <>
            <span
              className={cn(FIGURE_CELL, 'text-2xs text-foreground-muted @max-[680px]:invisible')}
            >
              {t('nutrition.templateEditor.sum')}
            </span>
            <Figures macros={total} className="font-semibold" />
          </>
        )}
      </div>
      {isPicking && (
        <div className="pr-3 pb-3 pl-13">
          <FoodPickerDialog
            scope={{ contractId }}
            onClose={() => setPicking(false)}
            onPick={(food) => {
              // Appends to the foods the meal has when the edit is applied; a meal without a list
              // yet starts one. The picker then closes, so adding a second food means opening it
              // again.
              onEdit((meal) => ({ foods: [...(meal.foods ?? []), food] }));
              setPicking(false);
            }}
          />
        </div>
      )}
    </>
  );
});

/**
 * An edit to one food leaves the other entries the same objects, so memo draws just the changed
 * line again.
 */
const FoodRow = memo(({ food, onEdit }: { food: FoodEntry; onEdit: MealEdit }) => {
  const { t } = useTranslation();
  const { id, name, brand, unit } = food;
  // "Pieces" or "spoons", in which other apps count too, would leave no room for the number.
  const counted = unit === 'serving' ? t('nutrition.templateEditor.servings') : (unit ?? '');
  // Up to two characters fit into the field: "ml" stays there as its unit. "Servings" has eight,
  // so it moves behind the food's name and the field shows × instead. Without a unit the text is
  // empty, which counts as short.
  const isWord = counted.length > 2;
  // Swaps this entry for what is passed, at the same position, since `flatMap` unpacks the array.
  // Given b in [a, b, c], `replace(x)` yields [a, x, c], and `replace()` with no argument yields
  // [a, c], which is how the remove button works.
  const replace = (...next: FoodEntry[]) =>
    onEdit(({ foods }) => ({ foods: foods?.flatMap((each) => (each.id === id ? next : each)) }));
  return (
    <li className={cn(MEAL_GRID, 'h-8')}>
      <span
        title={joinFacts(name, brand, isWord && counted)}
        className="col-span-2 col-start-2 flex items-baseline gap-1 pl-[9px]"
      >
        <span className="truncate">
          {name} <span className="text-2xs text-foreground-subtle">{brand}</span>
        </span>
        {isWord && <span className="shrink-0 text-2xs text-foreground-subtle">· {counted}</span>}
      </span>
      <QuantityField
        aria-label={t('nutrition.templateEditor.quantityOf', { name })}
        item={food}
        value={food.quantity}
        unit={isWord ? '×' : counted}
        onChange={(before, quantity) => replace(withQuantity(before, quantity))}
        className="h-6"
      />
      <Figures macros={food.macros} className="text-foreground-muted" />
      <RemoveButton
        icon="close"
        label={t('common.removeNamed', { name })}
        onClick={() => replace()}
      />
    </li>
  );
});

/**
 * Returns bare cells without a wrapper, because each must be a direct child of the grid to land in
 * its own column. Calories are drawn without decimals, the other nutrients with one.
 */
const Figures = ({ macros, className }: { macros: MacroSnapshot; className: string }) =>
  SNAPSHOT_KEYS.map((key) => (
    <span key={key} className={cn(FIGURE_CELL, className)}>
      {formatFixed(macros[key], key === 'calories' ? 0 : 1)}
    </span>
  ));
