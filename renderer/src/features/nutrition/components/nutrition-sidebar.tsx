/*
 * Fills the shared library sidebar for nutrition: a button for a new template, links to two other
 * screens, and the translated category as the description of an entry.
 */
import { useTranslation } from 'react-i18next';
import { SidebarNavItem } from '@/components/layout/sidebar-nav';
import { SidebarScreenLink } from '@/components/layout/sidebar-screen-link';
import { openLibraryList } from '@/components/library/plain-library';
import { PlainLibrarySidebar } from '@/components/library/plain-library-sidebar';
import { enumLabel } from '@/lib/enum-label';
import { NUTRITION_LIBRARY } from '../lib/nutrition-library';

/**
 * `type` is also the React key, so it must differ between links. The whole object is spread on the
 * link as its props.
 */
const QUICK_LINKS = [
  { type: 'food-database', icon: 'search', titleKey: 'nutrition.foodDb.title' },
  { type: 'recipes', icon: 'book', titleKey: 'nutrition.recipes.title' },
] as const;

/**
 * Opens the library list with the request to create a template, rather than creating one here.
 */
const createTemplate = () => openLibraryList(NUTRITION_LIBRARY, { create: 'nutrition-template' });

export function NutritionSidebar() {
  const { t } = useTranslation();
  return (
    <PlainLibrarySidebar
      library={NUTRITION_LIBRARY}
      describe={({ category }) => enumLabel(t, 'nutritionCategory', category)}
    >
      <SidebarNavItem icon="plus" onClick={createTemplate}>
        {t('nutrition.list.new')}
      </SidebarNavItem>
      {QUICK_LINKS.map((link) => (
        <SidebarScreenLink key={link.type} {...link} />
      ))}
    </PlainLibrarySidebar>
  );
}
