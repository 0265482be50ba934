/*
 * Shows the contract templates in a sidebar and opens them in the templates tab. Choosing one
 * first moves the template library to its root and then opens the tab with the template's id;
 * moving through the folders opens the tab without one. The highlighted row is read back from the
 * active tab, so it follows tab changes made elsewhere as well.
 */
import { LibraryRow } from '@/components/library/library-row';
import { TemplateLibrarySidebar } from '@/components/library/template-library-sidebar';
import { Spinner } from '@/components/ui/spinner';
import { useContractTemplates } from '@/hooks/use-contract-templates';
import { friendlyError } from '@/lib/friendly-error';
import { ROOT } from '@/lib/library/folder-tree';
import type { TabParams } from '@/lib/tabs/tab';
import { activeTabOf } from '@/lib/tabs/tab-layout';
import { screenTab } from '@/lib/tabs/tab-requests';
import { openTab, useLayoutStore } from '@/stores/layout-store';
import { navigateTemplateLibrary } from '@/stores/library-store';

/**
 * Without params the tab is opened with no template chosen, which is what moving through the
 * folders uses.
 */
const openList = (params?: TabParams) =>
  openTab(screenTab('contract-templates', 'contracts.templates.title', params));

function selectTemplate(templateId: string): void {
  navigateTemplateLibrary('contract', ROOT, true);
  // A new request each time, so that pressing the same template again selects it again.
  openList({ templateId, selectionRequest: crypto.randomUUID() });
}

export function ContractTemplateTree() {
  // The sidebar is drawn in each case, with an empty list while loading or after a failure; the
  // spinner and the error stand above it.
  const { data: templates, isLoading, error } = useContractTemplates();
  // Undefined when no tab is active or the active one carries no template id, and then no row is
  // highlighted.
  const activeTemplateId = useLayoutStore((layout) => activeTabOf(layout)?.params.templateId);
  return (
    <div className="px-2 py-3">
      {isLoading && <Spinner size="sm" className="m-2" />}
      {error && (
        <p role="alert" className="px-2 py-1 text-2xs text-danger-ink">
          {friendlyError(error)}
        </p>
      )}
      <TemplateLibrarySidebar
        kind="contract"
        items={templates ?? []}
        onNavigate={() => openList()}
        renderItem={({ id, name }) => (
          <LibraryRow
            icon="file-signature"
            name={name}
            current={id === activeTemplateId}
            onClick={() => selectTemplate(id)}
          />
        )}
      />
    </div>
  );
}
