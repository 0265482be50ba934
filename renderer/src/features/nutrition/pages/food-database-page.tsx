/*
 * Shows a searchable list of foods and, once one is picked, its details beside the list. The
 * search hook supplies the rows and is told which food was opened, while the page itself holds
 * just the selection.
 */
import type { FoodProduct } from '@shared/nutrition/food-product';
import { useState } from 'react';
import { useTranslation } from 'react-i18next';
import { PageFrame } from '@/components/layout/page-frame';
import { FoodDetail } from '../components/foods/food-detail';
import { FoodProductItem } from '../components/foods/food-product-item';
import { FoodSearchView } from '../components/foods/food-search-view';
import { useFoodSearch } from '../hooks/use-food-search';

/** The most that the server returns. */
const PAGE_ROWS = 100;

export function FoodDatabasePage() {
  const { t } = useTranslation();
  const search = useFoodSearch('library', PAGE_ROWS);
  // Holds the whole food, not its id, so the details stay open when a new search no longer returns
  // that row.
  const [selected, select] = useState<FoodProduct | null>(null);
  // The layout follows the width of the page's container, not of the window: up to 900px the
  // details move below the list.
  return (
    <div className="@container h-full">
      <div className="flex h-full @max-[900px]:flex-col">
        <div className="flex min-h-0 min-w-0 flex-1 flex-col overflow-y-auto">
          <PageFrame title={t('nutrition.foodDb.title')}>
            <FoodSearchView
              search={search}
              listClassName="-mx-2"
              renderRow={(food, keys) => (
                <FoodProductItem
                  keys={keys}
                  food={food}
                  isSelected={food.id === selected?.id}
                  onSelect={() => {
                    search.reportOpened(food.id);
                    select(food);
                  }}
                />
              )}
            />
          </PageFrame>
        </div>
        {selected && <FoodDetail food={selected} onClose={() => select(null)} />}
      </div>
    </div>
  );
}
