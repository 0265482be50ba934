/*
 * Runs two steps in one section: the search for a food, then the amount of the chosen one.
 * `chosen` decides which step is on screen: a click on a row sets it, going back clears it. The
 * search state is held here, above both views, so it outlives the trip to the amount step and
 * back. Confirming builds one entry from food, quantity and unit and hands it to `onPick`; closing
 * afterwards is left to the host.
 */
import type { FoodProduct } from '@shared/nutrition/food-product';
import { useRef, useState } from 'react';
import { useTranslation } from 'react-i18next';
import { GlyphButton } from '@/components/ui/glyph-button';
import { useFocusReturn } from '@/components/ui/use-focus-return';
import { useLayerEscape } from '@/components/ui/use-layer-escape';
import { formatFixed } from '@/lib/format';
import { type FoodSearchScope, useFoodSearch } from '../../hooks/use-food-search';
import { foodAttributionLine } from '../../lib/food-credit';
import { entryFromPick, type PickedFood } from '../../lib/food-entries';
import { FoodName } from './food-name';
import { FoodQuantityDialog } from './food-quantity-dialog';
import { FoodSearchView } from './food-search-view';

const PICKER_ROWS = 30;

interface FoodPickerDialogProps {
  scope?: FoodSearchScope;
  isBusy?: boolean;
  onPick: (food: PickedFood) => void;
  onClose: () => void;
}

/** Finds a food, then asks for its amount. It unfolds in its host and ends with it. */
export function FoodPickerDialog({
  scope,
  isBusy = false,
  onPick,
  onClose,
}: FoodPickerDialogProps) {
  const { t } = useTranslation();
  const search = useFoodSearch('picker', PICKER_ROWS, scope);
  const [chosen, choose] = useState<FoodProduct | null>(null);
  const sectionRef = useRef<HTMLElement>(null);
  useFocusReturn(sectionRef);
  // Escape goes back one step at a time: from the amount to the search, and from the search out
  // through `onClose`. It is switched off while `isBusy`, so a running save keeps its form.
  useLayerEscape(!isBusy, () => (chosen ? choose(null) : onClose()));

  return (
    <section ref={sectionRef} aria-label={t('nutrition.foodDb.addFood')}>
      {chosen ? (
        <FoodQuantityDialog
          food={chosen}
          isBusy={isBusy}
          onBack={() => choose(null)}
          onConfirm={(quantity, unit) => onPick(entryFromPick(chosen, quantity, unit))}
        />
      ) : (
        <FoodSearchView
          search={search}
          actions={<GlyphButton icon="close" label={t('common.close')} onClick={onClose} />}
          listClassName="-mx-2 max-h-64 overflow-y-auto"
          renderRow={(food, keys) => (
            <button
              {...keys}
              type="button"
              onClick={() => {
                // Reported on the click, before an amount is known, so a food that is given up in
                // the next step has been reported too.
                search.reportOpened(food.id);
                choose(food);
              }}
              className="grid h-8 w-full grid-cols-[1fr_1fr_auto] items-center gap-3 rounded-control px-2 text-left -outline-offset-2 hover:bg-surface-2"
            >
              <FoodName food={food} />
              <span className="truncate text-2xs text-foreground-muted">
                {[food.brand, foodAttributionLine(food)].filter(Boolean).join(' · ')}
              </span>
              <span className="figures w-20 text-right text-foreground-muted">
                {formatFixed(food.energy_kcal, 0)} kcal
              </span>
            </button>
          )}
        />
      )}
    </section>
  );
}
