/*
 * Asks for the quantity and unit of one food and shows the nutrients which that amount holds.
 * Amount and unit are the shared state: the number field, the unit switch and the portion chips
 * write them, while the nutrient line, the pressed look of the chips and the submit read them. The
 * form stores nothing itself; a valid submit passes both values to `onConfirm`.
 */
import type { FoodProduct } from '@shared/nutrition/food-product';
import { basisOf, SNAPSHOT_KEYS, snapshotFromBasis } from '@shared/nutrition/food-snapshot';
import { type FormEvent, useState } from 'react';
import { useTranslation } from 'react-i18next';
import { NumberInput } from '@/components/number-input';
import { Button } from '@/components/ui';
import { FilterChip, FilterChips } from '@/components/ui/filter-chips';
import { Segments } from '@/components/ui/segments';
import { useTypedTextGuard } from '@/hooks/use-unsent-guard';
import { formatUpTo } from '@/lib/format';
import { foodAttributionLine } from '../../lib/food-credit';
import {
  type FoodUnit,
  PORTION_PRESETS,
  portionLabel,
  productDefaultPortion,
  productPortionUnit,
} from '../../lib/food-portions';
import { NUTRIENTS } from '../../lib/nutrients';
import { FoodName } from './food-name';

interface FoodQuantityDialogProps {
  food: FoodProduct;
  isBusy: boolean;
  onConfirm: (quantity: number, unit: FoodUnit) => void;
  onBack: () => void;
}

/**
 * The part that a food's own portions and the general presets have in common, so `chip` can draw
 * either.
 */
interface Amount {
  readonly amount: number;
  readonly unit: FoodUnit;
}

/**
 * Rounds to one decimal for display only; a click on a chip sets the exact amount.
 */
const amountText = ({ amount, unit }: Amount) => `${formatUpTo(amount, 1)} ${unit}`;

export function FoodQuantityDialog({ food, isBusy, onConfirm, onBack }: FoodQuantityDialogProps) {
  const { t, i18n } = useTranslation();
  // The defaults are read on mount only. Another `food` in the same instance would keep the former
  // amount and unit; the picker avoids this, as it shows the search between two foods and so
  // unmounts the form.
  const [amount, setAmount] = useState<number | null>(productDefaultPortion(food));
  const [unit, setUnit] = useState(productPortionUnit(food));
  // The food's name is passed as the typed text, so the guard holds from the first render on.
  // Discarding runs `onBack`.
  useTypedTextGuard([food.name], onBack, isBusy);
  const isValid = amount !== null && amount > 0;
  // An invalid amount is reckoned as 0 to give the calculation a number. That result isn't shown:
  // the alert takes its place.
  const macros = snapshotFromBasis(basisOf(food), isValid ? amount : 0, unit);

  // Pressed follows from the state, not from the last click: typing 30 with the unit g presses a
  // 30 g chip, and two chips with the same amount are pressed together. The index in the key keeps
  // such twins apart. Amount and unit are set together, as a change of unit alone converts
  // nothing.
  const chip = (portion: Amount, index: number, label: string) => (
    <FilterChip
      key={`${index}:${amountText(portion)}`}
      pressed={portion.unit === unit && portion.amount === amount}
      onClick={() => {
        setAmount(portion.amount);
        setUnit(portion.unit);
      }}
    >
      {label}
    </FilterChip>
  );

  function submit(event: FormEvent): void {
    event.preventDefault();
    // The check also narrows `amount` from `number | null` to the number that `onConfirm` takes.
    if (isValid) onConfirm(amount, unit);
  }

  return (
    <form onSubmit={submit} className="flex flex-col gap-2">
      <div className="flex items-baseline gap-3">
        <FoodName food={food} />
        <span className="truncate text-2xs text-foreground-muted">
          {[food.brand, foodAttributionLine(food)].filter(Boolean).join(' · ')}
        </span>
      </div>
      <div className="flex flex-wrap items-center gap-2">
        <NumberInput
          autoFocus
          min={0}
          step="any"
          aria-label={t('nutrition.foodDb.amount')}
          value={amount}
          onChange={setAmount}
          className="figures w-24 text-right"
        />
        <Segments<FoodUnit>
          aria-label={t('nutrition.foodDb.unit')}
          options={[
            { value: 'g', label: 'g' },
            { value: 'ml', label: 'ml' },
          ]}
          value={unit}
          onChange={setUnit}
        />
        {isValid ? (
          <p className="figures text-2xs text-foreground-muted">
            {SNAPSHOT_KEYS.map(
              (key) =>
                `${t(NUTRIENTS[key].label)} ${formatUpTo(macros[key], 1)} ${NUTRIENTS[key].unit}`,
            ).join(' · ')}
          </p>
        ) : (
          <p role="alert" className="text-2xs text-danger-ink">
            {t('nutrition.foodDb.amountInvalid')}
          </p>
        )}
      </div>
      {food.portions && food.portions.length > 0 && (
        <FilterChips>
          {food.portions.map((portion, index) =>
            chip(
              portion,
              index,
              [portionLabel(portion, i18n.language), amountText(portion)].filter(Boolean).join(' '),
            ),
          )}
        </FilterChips>
      )}
      <FilterChips>
        {PORTION_PRESETS.map((preset, index) =>
          chip(
            preset,
            index,
            preset.label
              ? t(`nutrition.portionPreset.${preset.label}`, { amount: preset.amount })
              : amountText(preset),
          ),
        )}
      </FilterChips>
      <div className="flex justify-end gap-2">
        <Button type="button" variant="ghost" size="sm" disabled={isBusy} onClick={onBack}>
          {t('nutrition.foodDb.back')}
        </Button>
        <Button type="submit" size="sm" loading={isBusy} disabled={!isValid}>
          {t('nutrition.foodDb.add')}
        </Button>
      </div>
    </form>
  );
}
