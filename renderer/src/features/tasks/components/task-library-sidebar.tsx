/*
 * Keeps the search text in local state and passes it to the template tree exactly as typed, so the
 * search starts empty each time the sidebar is mounted.
 */
import { useState } from 'react';
import { useTranslation } from 'react-i18next';
import { SearchInput } from '@/components/ui';
import { TaskTemplateTree } from './task-template-tree';

/** The sidebar of the library section: the templates alone. */
export function TaskLibrarySidebar() {
  const { t } = useTranslation();
  const [search, setSearch] = useState('');
  return (
    <>
      <div className="px-4 py-3">
        <SearchInput value={search} onChange={setSearch} placeholder={t('common.search')} />
      </div>
      <TaskTemplateTree search={search} />
    </>
  );
}
