/*
 * Fills the sidebar with a short explanation and a button in place of a list. Pressing the button
 * opens the program studio as a tab.
 */
import { useTranslation } from 'react-i18next';
import { Button } from '@/components/ui/button';
import { NoticeState } from '@/components/ui/notice-state';
import { screenTab } from '@/lib/tabs/tab-requests';
import { openTab } from '@/stores/layout-store';

/** Programs have no list of their own here: the studio's page is their library. */
export function ProgramLibrarySidebar() {
  const { t } = useTranslation();
  // The title is passed as a translation key, not as finished text, as in the other calls of
  // screenTab.
  const openLibrary = () => openTab(screenTab('program-studio', 'programStudio.title'));
  return (
    <NoticeState
      title={t('programStudio.title')}
      description={t('programStudio.sidebarHelp')}
      action={
        <Button variant="ghost" size="sm" onClick={openLibrary}>
          {t('programStudio.openLibrary')}
        </Button>
      }
    />
  );
}
