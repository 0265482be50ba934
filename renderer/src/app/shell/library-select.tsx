import { isManagementRole } from '@shared/sdk/staff-roles';
import { useTranslation } from 'react-i18next';
import { CustomSelect } from '@/components/ui/custom-select';
import { libraryFor, sectionForTab } from '@/lib/tabs/sections';
import { screenTab } from '@/lib/tabs/tab-requests';
import { useAuthStore } from '@/stores/auth-store';
import { openTab, useActiveTab, useLayoutStore } from '@/stores/layout-store';

/** Leads from one part of the library to the others. */
export function LibrarySelect({ className }: { className: string }) {
  const { t } = useTranslation();
  const section = useLayoutStore((layout) => layout.activeSection);
  const offered = libraryFor(useAuthStore(({ role }) => isManagementRole(role)));
  return (
    <CustomSelect
      aria-label={t('desktopNav.contentType')}
      placeholder={t('desktopNav.contentType')}
      value={section}
      options={offered.map((entry) => ({ value: entry.section, label: t(entry.titleKey) }))}
      onChange={(chosen) => {
        const entry = offered.find((each) => each.section === chosen);
        if (entry) openTab(screenTab(entry.type, entry.titleKey));
      }}
      className={className}
    />
  );
}

/** The same above a library's page, while the list that holds it is hidden. */
export function PageLibrarySelect() {
  const tab = useActiveTab();
  const isListShown = useLayoutStore((layout) => layout.sidebarVisible);
  const isLibrary = libraryFor(true).some(({ type }) => type === tab?.type);
  // A client's programmes have the library's type, but are a page of the client.
  if (isListShown || !isLibrary || sectionForTab(tab) === 'clients') return null;
  return (
    <div className="bg-surface-1 px-6 pt-3">
      <LibrarySelect className="w-60" />
    </div>
  );
}
