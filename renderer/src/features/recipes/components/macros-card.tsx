/*
 * Shows the nutrients of one serving, each either worked out from the ingredients or typed by
 * hand. A derived value takes precedence and makes its field read-only, while the others are
 * edited in data.macros through onChange. The line under the heading says how much of the recipe
 * the ingredients cover.
 */
import { SNAPSHOT_KEYS } from '@shared/nutrition/food-snapshot';
import { useTranslation } from 'react-i18next';
import { NumberInput } from '@/components/number-input';
import { NUTRIENTS } from '@/features/nutrition/lib/nutrients';
import { stepFor } from '@/lib/format/units';
import { type CompanyRecipeData, carriesNutrition, derivedMacros } from '../lib/recipe-data';

/**
 * Translation keys under nutrition.recipes, one for each snapshot key, not texts to show.
 */
const LABELS = {
  calories: 'kcal',
  protein_g: 'protein',
  carbs_g: 'carbs',
  fat_g: 'fat',
  fiber_g: 'fiber',
} as const;

interface MacrosCardProps {
  data: CompanyRecipeData;
  onChange: (fields: Partial<CompanyRecipeData>) => void;
}

export function MacrosCard({ data, onChange }: MacrosCardProps) {
  const { t } = useTranslation();
  const derived = derivedMacros(data);
  // Also supplies the numbers for the translated line. With 3 ingredients of which 2 carry
  // nutrition, backed is 2, lines is 3 and uncounted is 1.
  const basis = {
    backed: data.ingredients.filter(carriesNutrition).length,
    lines: data.ingredients.length,
    servings: data.servings,
  };
  const uncounted = basis.lines - basis.backed;
  const isAllDerived = SNAPSHOT_KEYS.every((key) => derived[key] !== undefined);
  // Used when at least one nutrient isn't derived, and tells a recipe without ingredients from one
  // whose ingredients don't suffice.
  const partly = basis.lines > 0 ? 'incompleteNutrition' : 'noNutritionYet';
  return (
    <section aria-label={t('nutrition.recipes.perServing')} className="grid grid-cols-2 gap-4">
      <header className="col-span-full">
        <h2 className="font-semibold">{t('nutrition.recipes.perServing')}</h2>
        <p className="text-2xs text-foreground-muted">
          {t(`nutrition.recipes.${isAllDerived ? 'derivedFrom' : partly}`, basis)}
          {basis.backed > 0 && uncounted > 0 && (
            <> {t('nutrition.recipes.uncounted', { count: uncounted })}</>
          )}
        </p>
      </header>
      {SNAPSHOT_KEYS.map((key) => {
        // Compared with undefined, so a derived 0 still counts as derived. The fallback to the
        // typed macros below likewise keeps a 0. Clearing a field stores undefined, and the error
        // appears for a value under 0.
        const isDerived = derived[key] !== undefined;
        const value = derived[key] ?? data.macros[key];
        return (
          <NumberInput
            key={key}
            min={0}
            step={stepFor(NUTRIENTS[key].unit)}
            label={t(`nutrition.recipes.${LABELS[key]}`)}
            unit={NUTRIENTS[key].unit}
            hint={t(
              isDerived ? 'nutrition.recipes.fromIngredients' : 'nutrition.recipes.enterManually',
            )}
            error={(value ?? 0) < 0 ? t('nutrition.recipes.notNegative') : undefined}
            readOnly={isDerived}
            value={value}
            onChange={(typed) =>
              onChange({ macros: { ...data.macros, [key]: typed ?? undefined } })
            }
            className="figures"
          />
        );
      })}
    </section>
  );
}
