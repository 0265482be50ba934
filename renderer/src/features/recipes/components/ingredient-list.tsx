/*
 * Edits the ingredients of a recipe as rows, with the list itself held by the parent. Each change
 * builds a new array and passes it to onChange, and the next render shows what the parent made of
 * it. Rows are added empty or from the food catalogue, and both ways go through readIngredient.
 * Whether a row carries nutrition decides which of its fields can be typed in freely.
 */
import { finiteOrNull } from '@shared/core/numbers';
import { WIRE_RAW } from '@shared/core/wire-raw';
import { useState } from 'react';
import { useTranslation } from 'react-i18next';
import { Input } from '@/components/ui';
import { QuantityField } from '@/features/nutrition/components/amount-field';
import { FoodPickerDialog } from '@/features/nutrition/components/foods/food-picker-dialog';
import { RowAction } from '@/features/nutrition/components/row-action';
import { inQuantity } from '@/features/nutrition/lib/food-entries';
import { formatInputNumber, formatNumber } from '@/lib/format';
import {
  amountIn,
  carriesNutrition,
  type RecipeIngredient,
  readIngredient,
} from '../lib/recipe-data';
import { LineActions } from './line-actions';

interface IngredientListProps {
  ingredients: readonly RecipeIngredient[];
  onChange: (ingredients: readonly RecipeIngredient[]) => void;
}

/**
 * Rows are keyed by line.key, not by position, and an edit keeps that key. A row therefore keeps
 * its inputs and focus while it is edited or moved.
 */
export function IngredientList({ ingredients, onChange }: IngredientListProps) {
  const { t } = useTranslation();
  const [isPicking, setPicking] = useState(false);
  return (
    <section aria-label={t('nutrition.recipes.ingredients')} className="flex flex-col gap-2">
      <h2 className="font-semibold">{t('nutrition.recipes.ingredients')}</h2>
      {ingredients.map((line, index) => (
        <div
          key={line.key}
          className="grid grid-cols-[3fr_72px_64px_2fr_64px_auto] items-center gap-2"
        >
          <IngredientFields
            line={line}
            onChange={(next) => onChange(ingredients.with(index, next))}
          />
          <LineActions lines={ingredients} index={index} onChange={onChange} />
        </div>
      ))}
      <div className="-ml-2 flex">
        <RowAction icon="plus" onClick={() => onChange([...ingredients, readIngredient({})])}>
          {t('nutrition.recipes.addIngredient')}
        </RowAction>
        <RowAction icon="search" aria-expanded={isPicking} onClick={() => setPicking(!isPicking)}>
          {t('nutrition.recipes.addFromCatalogue')}
        </RowAction>
      </div>
      {isPicking && (
        <FoodPickerDialog
          onClose={() => setPicking(false)}
          onPick={({ name, quantity, unit, foodId, macros, [WIRE_RAW]: { basis } }) => {
            // The catalogue's foodId is stored as foodDatabaseId, and the basis is taken from the
            // raw record that the entry carries under WIRE_RAW.
            const food = { name, quantity, unit, foodDatabaseId: foodId, macros, basis };
            onChange([...ingredients, readIngredient(food)]);
            setPicking(false);
          }}
        />
      )}
    </section>
  );
}

/**
 * Renders the cells of one row as a fragment, so that they become direct children of the parent's
 * grid and line up with its columns.
 */
function IngredientFields({
  line,
  onChange,
}: {
  line: RecipeIngredient;
  onChange: (line: RecipeIngredient) => void;
}) {
  const { t } = useTranslation();
  const { quantity, macros } = line;
  const hasNutrients = carriesNutrition(line);
  // Gives the shared props of a text field, with a missing value shown as empty. An edit copies
  // the line and replaces just the named field.
  const text = (name: 'name' | 'quantity' | 'unit' | 'notes') => ({
    'aria-label': t(`nutrition.recipes.ingredient.${name}`),
    placeholder: t(`nutrition.recipes.ingredient.${name}`),
    value: line[name] ?? '',
    onChange: ({ target }: { target: { value: string } }) =>
      onChange({ ...line, [name]: target.value }),
    className: 'h-7 min-w-0',
  });
  // The nutrients are those of this food, counted in this unit.
  const fixed = hasNutrients && {
    readOnly: true,
    title: t('nutrition.recipes.ingredient.fixed'),
  };
  // Where there are no nutrients, fixed is false, and spreading it adds nothing. The name takes
  // focus on mount if it is empty, as in a row just added. With nutrients, a quantity stored as
  // text is passed as the placeholder, and a change goes through inQuantity before it is merged
  // into the line. Without them, the typed amount is stored as text: a 5 replaced by 2 becomes
  // '2', and is then shown as it stands rather than formatted. The value after the spread
  // overrides the one from text.
  return (
    <>
      <Input autoFocus={line.name === ''} {...text('name')} {...fixed} />
      {hasNutrients ? (
        <QuantityField
          aria-label={t('nutrition.recipes.ingredient.quantity')}
          placeholder={typeof quantity === 'string' ? quantity : '-'}
          value={finiteOrNull(quantity)}
          item={line}
          onChange={(before, next) =>
            onChange({ ...line, ...inQuantity(before, amountIn(before.quantity), next) })
          }
        />
      ) : (
        <Input
          {...text('quantity')}
          inputMode="decimal"
          value={typeof quantity === 'number' ? formatInputNumber(quantity) : (quantity ?? '')}
          className="figures h-7 min-w-0 text-right"
        />
      )}
      <Input {...text('unit')} {...fixed} />
      <Input {...text('notes')} />
      <span className="figures text-right text-2xs text-foreground-muted">
        {macros.calories !== undefined && `${formatNumber(macros.calories)} kcal`}
      </span>
    </>
  );
}
