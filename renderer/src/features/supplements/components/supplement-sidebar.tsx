/*
 * Shows the library of supplement templates in the sidebar, with an entry above or beside it that
 * opens the list ready to create a new template.
 */
import { useTranslation } from 'react-i18next';
import { SidebarNavItem } from '@/components/layout/sidebar-nav';
import { openLibraryList } from '@/components/library/plain-library';
import { PlainLibrarySidebar } from '@/components/library/plain-library-sidebar';
import { SUPPLEMENT_LIBRARY } from '../lib/supplement-library';

const createTemplate = () => openLibraryList(SUPPLEMENT_LIBRARY, { create: 'supplement-template' });

/**
 * A template whose item count is undefined gets an empty description, while a count of 0 is still
 * written out.
 */
export function SupplementSidebar() {
  const { t } = useTranslation();
  return (
    <PlainLibrarySidebar
      library={SUPPLEMENT_LIBRARY}
      describe={({ itemCount: count }) =>
        count === undefined ? '' : t('supplements.supplementCount', { count })
      }
    >
      <SidebarNavItem icon="plus" onClick={createTemplate}>
        {t('supplements.list.new')}
      </SidebarNavItem>
    </PlainLibrarySidebar>
  );
}
