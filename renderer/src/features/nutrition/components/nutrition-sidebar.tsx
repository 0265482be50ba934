import { useTranslation } from 'react-i18next';
import { SidebarNavItem } from '@/components/layout/sidebar-nav';
import { openLibraryList } from '@/components/library/plain-library';
import { PlainLibrarySidebar } from '@/components/library/plain-library-sidebar';
import { enumLabel } from '@/lib/enum-label';
import { screenTab } from '@/lib/tabs/tab-requests';
import { useCreateRequestStore } from '@/stores/create-request-store';
import { openTab, useActiveTab } from '@/stores/layout-store';
import { NUTRITION_LIBRARY } from '../lib/nutrition-library';

const QUICK_LINKS = [
  { type: 'food-database', icon: 'search', titleKey: 'nutrition.foodDb.title' },
  { type: 'recipes', icon: 'book', titleKey: 'nutrition.recipes.title' },
] as const;

function createTemplate(): void {
  openLibraryList(NUTRITION_LIBRARY);
  useCreateRequestStore.getState().requestCreate('nutrition-template');
}

export function NutritionSidebar() {
  const { t } = useTranslation();
  const activeType = useActiveTab()?.type;
  return (
    <PlainLibrarySidebar
      library={NUTRITION_LIBRARY}
      describe={({ category }) => enumLabel(t, 'nutritionCategory', category)}
    >
      <SidebarNavItem icon="plus" onClick={createTemplate}>
        {t('nutrition.list.new')}
      </SidebarNavItem>
      {QUICK_LINKS.map(({ type, icon, titleKey }) => (
        <SidebarNavItem
          key={type}
          icon={icon}
          current={activeType === type}
          onClick={() => openTab(screenTab(type, titleKey))}
        >
          {t(titleKey)}
        </SidebarNavItem>
      ))}
    </PlainLibrarySidebar>
  );
}
