/*
 * A button that toggles the sidebar beside the workspace, with a label that says what the next
 * click will do.
 */
import { useTranslation } from 'react-i18next';
import { Button, UIcon } from '@/components/ui';
import { getWindowMode } from '@/lib/tabs/window-mode';
import { useLayoutStore } from '@/stores/layout-store';

export function ClientWorkspaceSizeButton() {
  const { t } = useTranslation();
  const sidebarVisible = useLayoutStore((layout) => layout.sidebarVisible);
  // A detached window gets no such button. The return comes after the hooks, so that their order
  // stays the same in every render.
  if (getWindowMode().isDetached) return null;
  const label = t(
    sidebarVisible ? 'clients.workspace.expandWorkspace' : 'clients.workspace.showClientList',
  );
  return (
    <Button
      variant="ghost"
      size="sm"
      title={label}
      onClick={() => useLayoutStore.getState().toggleSidebar()}
    >
      <UIcon name="layout" size={14} />
      {/* The client's name needs the room more. */}
      <span className="@max-5xl:sr-only">{label}</span>
    </Button>
  );
}
