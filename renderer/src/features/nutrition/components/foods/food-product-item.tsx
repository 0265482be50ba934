/*
 * Draws one food as a pressable row with picture, name, source badge, a line of details, nutrient
 * figures and calories. It holds no selection itself: the parent passes `isSelected` and reacts to
 * `onSelect`. Figures pass through `finiteOrNull`, and a null one leaves its fixed-width column
 * empty but in place, so the columns line up from row to row.
 */
import { finiteOrNull } from '@shared/core/numbers';
import type { FoodProduct } from '@shared/nutrition/food-product';
import { useTranslation } from 'react-i18next';
import { Badge, UIcon } from '@/components/ui';
import { useCachedImage } from '@/hooks/use-cached-image';
import type { RowKeyProps } from '@/hooks/use-row-keys';
import { enumLabel } from '@/lib/enum-label';
import { formatNumber, formatUpTo } from '@/lib/format';
import { effectiveSourceAttribution, isExternalSource } from '../../lib/food-credit';
import { MACRO_LETTERS } from '../../lib/nutrients';
import { FoodName } from './food-name';

/**
 * Pairs of a food field and the letters shown before its figure, in display order. `as const`
 * keeps the field names literal, which lets `food[key]` type-check.
 */
const PILLS = [...MACRO_LETTERS, ['fiber_g', 'Fb']] as const;

/**
 * Grams win when both sizes are set. A size of 0 counts as missing: 0 g with 250 ml gives "250ml".
 * With neither, the null is filtered out of the joined line.
 */
function servingLabel({ serving_size_g: grams, serving_size_ml: ml }: FoodProduct) {
  if (grams) return `${formatUpTo(grams, 1)}g`;
  return ml ? `${formatUpTo(ml, 1)}ml` : null;
}

interface FoodProductItemProps {
  keys: RowKeyProps;
  food: FoodProduct;
  isSelected: boolean;
  onSelect: () => void;
}

export function FoodProductItem({ food, isSelected, keys, onSelect }: FoodProductItemProps) {
  const { t } = useTranslation();
  // `||` lets an empty small address fall through to the large picture, as a missing one does.
  // Without a `src` the icon stands in.
  const { src, onError } = useCachedImage(food.image_small_url || food.image_url, 'default');
  const calories = finiteOrNull(food.energy_kcal);
  // An external food is credited by its attribution name, or by the translated source if it has
  // none.
  const source = isExternalSource(food)
    ? (effectiveSourceAttribution(food)?.name ?? enumLabel(t, 'foodSource', food.source))
    : t('nutrition.foodDb.ownSource');
  return (
    <button
      {...keys}
      type="button"
      aria-pressed={isSelected}
      onClick={onSelect}
      className="flex h-13 w-full items-center gap-3 rounded-control px-2 text-left -outline-offset-2 hover:bg-surface-2 aria-pressed:bg-surface-2"
    >
      <span className="grid size-8 shrink-0 place-items-center overflow-hidden rounded-control text-foreground-muted">
        {src ? (
          <img src={src} alt="" onError={onError} className="size-8 object-cover" />
        ) : (
          <UIcon name="carrot" />
        )}
      </span>
      <span className="min-w-0 flex-1">
        <FoodName food={food} />
        <span className="flex items-center gap-2 text-2xs text-foreground-muted">
          {source && (
            <Badge variant="secondary" className="shrink-0">
              {source}
            </Badge>
          )}
          <span className="figures truncate">
            {[food.brand, servingLabel(food), food.barcode].filter(Boolean).join(' · ')}
          </span>
        </span>
      </span>
      <span className="figures flex text-2xs text-foreground-muted">
        {PILLS.map(([key, letter]) => {
          // Compared with null, not by truthiness, so that a true 0 g is still shown.
          const grams = finiteOrNull(food[key]);
          return (
            <span key={key} className="w-14 text-right">
              {grams !== null && `${letter} ${formatNumber(grams)}g`}
            </span>
          );
        })}
      </span>
      <span className="figures flex w-10 flex-col items-end">
        {calories !== null && (
          <>
            <span className="font-medium">{formatNumber(calories)}</span>
            <span className="text-2xs text-foreground-subtle">kcal</span>
          </>
        )}
      </span>
    </button>
  );
}
