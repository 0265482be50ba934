/*
 * Shows one food in a side panel: name, brand and barcode, picture, nutrients per 100 of its unit,
 * and the credit line for its source. The panel keeps no state of its own and leaves closing to
 * the parent. `basisOf` turns the product into figures under the keys of `SNAPSHOT_KEYS`, which
 * also set the order of the rows.
 */
import type { FoodProduct } from '@shared/nutrition/food-product';
import { basisOf, SNAPSHOT_KEYS } from '@shared/nutrition/food-snapshot';
import { useTranslation } from 'react-i18next';
import { GlyphButton } from '@/components/ui/glyph-button';
import { useCachedImage } from '@/hooks/use-cached-image';
import { cn } from '@/lib/cn';
import { formatUpTo } from '@/lib/format';
import { foodAttributionLine } from '../../lib/food-credit';
import { productPortionUnit } from '../../lib/food-portions';
import { NUTRIENTS } from '../../lib/nutrients';
import { FoodName } from './food-name';

export function FoodDetail({ food, onClose }: { food: FoodProduct; onClose: () => void }) {
  const { t } = useTranslation();
  // `||` also passes over an empty address, where `??` would keep it and never reach the small
  // picture.
  const picture = food.image_url || food.image_small_url;
  // Gives three cases below. With `src` the picture is drawn; with an address but no `src` a grey
  // square holds its place, pulsing just while loading, so a failed picture leaves it still;
  // without an address there is neither.
  const { src, isLoading, onError } = useCachedImage(picture, 'default');
  const basis = basisOf(food);
  return (
    <aside
      aria-label={food.name}
      className="flex shrink-0 flex-col gap-4 overflow-y-auto border-hairline p-6 @max-[900px]:max-h-1/2 @max-[900px]:border-t @min-[900px]:w-85 @min-[900px]:border-l"
    >
      <header>
        <h2 className="flex items-center justify-between gap-2 text-sm">
          <FoodName food={food} />
          <GlyphButton icon="close" label={t('common.close')} onClick={onClose} />
        </h2>
        <p className="figures text-foreground-muted">
          {[food.brand, food.barcode].filter(Boolean).join(' · ')}
        </p>
      </header>
      {src && (
        <img
          src={src}
          alt=""
          onError={onError}
          className="max-h-50 max-w-50 self-start rounded-card"
        />
      )}
      {picture && !src && (
        <div className={cn('size-50 rounded-card bg-surface-2', isLoading && 'animate-pulse')} />
      )}
      <section>
        <h3 className="font-semibold">
          {t('nutrition.foodDb.per100', { unit: productPortionUnit(food) })}
        </h3>
        <dl>
          {SNAPSHOT_KEYS.map((key) => (
            <NutrientRow
              key={key}
              label={t(NUTRIENTS[key].label)}
              value={basis[key]}
              unit={NUTRIENTS[key].unit}
            />
          ))}
        </dl>
      </section>
      <p className="text-2xs text-foreground-subtle">{foodAttributionLine(food)}</p>
    </aside>
  );
}

/**
 * Draws nothing for null or undefined, as React skips the `false` that the check yields. A value
 * of 0 is a number and gets its row, so a food without fat differs from one whose fat is unknown.
 */
const NutrientRow = ({
  label,
  value,
  unit,
}: {
  label: string;
  value: number | null | undefined;
  unit: string;
}) =>
  typeof value === 'number' && (
    <div className="flex h-8 items-center justify-between border-hairline border-b last:border-0">
      <dt className="text-foreground-muted">{label}</dt>
      <dd className="figures">
        {formatUpTo(value, 1)} {unit}
      </dd>
    </div>
  );
