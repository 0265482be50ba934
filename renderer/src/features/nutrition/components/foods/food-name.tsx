/*
 * Shows a food's name on one line, cut off when space is short but whole in the tooltip. A check
 * mark with a translated label follows it when `verified` is exactly true.
 */
import type { FoodProduct } from '@shared/nutrition/food-product';
import { useTranslation } from 'react-i18next';
import { UIcon } from '@/components/ui';

export function FoodName({ food }: { food: FoodProduct }) {
  const { t } = useTranslation();
  return (
    <span className="flex min-w-0 items-center gap-1.5">
      <span title={food.name} className="truncate font-medium">
        {food.name}
      </span>
      {food.verified === true && (
        <UIcon
          name="check-circle"
          size={14}
          label={t('nutrition.foodFilter.verified')}
          className="shrink-0 text-success-ink"
        />
      )}
    </span>
  );
}
