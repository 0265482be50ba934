import { SidebarNavItem } from '@/components/layout/sidebar-nav';
import { TemplateLibrarySidebar } from '@/components/library/template-library-sidebar';
import { useTablePermission } from '@/hooks/use-table-permission';
import { ROOT } from '@/lib/library/folder-tree';
import { screenTab } from '@/lib/tabs/tab-requests';
import { openTab, useActiveTab } from '@/stores/layout-store';
import { navigateTemplateLibrary } from '@/stores/library-store';
import { TASK_LIBRARY } from '../lib/template-library';

const openTemplates = (params = {}) =>
  openTab(screenTab('task-templates', 'tasks.sidebar.templatesTabTitle', params));

function select(templateId: string) {
  navigateTemplateLibrary('task', ROOT, true);
  openTemplates({ templateId, selectionRequest: crypto.randomUUID() });
}

export function TaskTemplateTree() {
  const openId = useActiveTab()?.params.templateId;
  const { canCreate } = useTablePermission('task_templates');
  return (
    <div className="flex flex-1 flex-col p-2">
      <TemplateLibrarySidebar
        kind="task"
        source={TASK_LIBRARY}
        items={[]}
        canCopy={canCreate}
        onNavigate={() => openTemplates()}
        renderItem={({ id, name }) => (
          <SidebarNavItem
            icon="file-copy"
            data-template-drag-handle=""
            current={id === openId}
            onClick={() => select(id)}
          >
            {name}
          </SidebarNavItem>
        )}
      />
    </div>
  );
}
