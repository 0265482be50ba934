/*
 * Fills the sidebar with the folders of the task template library and, while a search is typed,
 * with the templates found for it. A click on a found template first takes the library to its root
 * and then opens the templates tab with that template's id. Moving through the library opens the
 * same tab with an empty id instead. The id in the active tab's params comes back here to mark the
 * current row.
 */
import { LibraryRow } from '@/components/library/library-row';
import { TemplateLibrarySidebar } from '@/components/library/template-library-sidebar';
import { LoadingState } from '@/components/ui/loading-state';
import { useTablePermission } from '@/hooks/use-table-permission';
import { friendlyError } from '@/lib/friendly-error';
import { ROOT } from '@/lib/library/folder-tree';
import { screenTab } from '@/lib/tabs/tab-requests';
import { openTab, useActiveTab } from '@/stores/layout-store';
import { navigateTemplateLibrary } from '@/stores/library-store';
import { useTaskTemplates } from '../hooks/use-task-templates';
import { TASK_LIBRARY } from '../lib/template-library';

/**
 * Each call makes its own `selectionRequest`, so two clicks on the same template give different
 * params.
 */
const openTemplates = (templateId: string) =>
  openTab(
    screenTab('task-templates', 'tasks.sidebar.templatesTabTitle', {
      templateId,
      selectionRequest: crypto.randomUUID(),
    }),
  );

function select(templateId: string) {
  navigateTemplateLibrary('task', ROOT, true);
  openTemplates(templateId);
}

/** The library's folders, or the templates that match `search`. */
export function TaskTemplateTree({ search }: { search: string }) {
  const openId = useActiveTab()?.params.templateId;
  const { canCreate } = useTablePermission('task_templates');
  // Blanks alone are no search: with two spaces the query is not enabled, and neither the loading
  // state nor an error shows.
  const searchActive = search.trim() !== '';
  const found = useTaskTemplates({ search, followNavigation: false, enabled: searchActive });
  return (
    <div className="flex flex-1 flex-col px-2 pb-2">
      <TemplateLibrarySidebar
        kind="task"
        source={TASK_LIBRARY}
        items={found.templates}
        paging={found.paging}
        searchActive={searchActive}
        canCopy={canCreate}
        onNavigate={() => openTemplates('')}
        renderItem={({ id, name }) => (
          <LibraryRow
            icon="file-copy"
            name={name}
            current={id === openId}
            onClick={() => select(id)}
          />
        )}
      />
      {searchActive && found.isLoading && <LoadingState className="py-2" />}
      {searchActive && found.error && (
        <p role="alert" className="p-2 text-2xs text-danger-ink">
          {friendlyError(found.error)}
        </p>
      )}
    </div>
  );
}
