/*
 * Draws one panel of the workspace as an accordion row, with its content looked up by id in the
 * registry. The parent decides whether the row is in the section and whether it is open; the row
 * only reports a toggle back. Outside its section it is hidden but stays mounted, which keeps
 * drafts alive across sections. The content sits in an error boundary of its own.
 */
import { memo } from 'react';
import { Trans, useTranslation } from 'react-i18next';
import { ErrorBoundary } from '@/components/error-boundary';
import { FirstVisitPanel } from '@/components/layout/first-visit-panel';
import { AccordionItem, UIcon } from '@/components/ui';
import { PANEL_COMPONENTS } from '@/features/registry';
import type { ClientPanelConfig } from '@/lib/client-panels';
import { getWindowMode } from '@/lib/tabs/window-mode';
import { useLayoutStore } from '@/stores/layout-store';
import { expandClientWorkspace } from '../../lib/expand-client-workspace';

interface WorkspacePanelProps {
  clientId: string;
  panel: ClientPanelConfig;
  /**
   * False also while the parent holds the panels back below the cockpit, not only when the section
   * doesn't list this one.
   */
  inSection: boolean;
  open: boolean;
  isFeatureOff: boolean;
  onToggle: (panelId: string, open: boolean) => void;
}

/** One row of the accordion. It is the same instance in every section that lists it. */
export const WorkspacePanel = memo(function WorkspacePanel({
  clientId,
  panel: { id, labelKey, icon },
  inSection,
  open,
  isFeatureOff,
  onToggle,
}: WorkspacePanelProps) {
  const { t } = useTranslation();
  // The hook stands first in the condition so that it runs in every render; after the && it could
  // be skipped, which React forbids. Expanding makes sense only where a sidebar is shown, so
  // elsewhere the panel gets no handler.
  const canExpand =
    useLayoutStore((layout) => layout.sidebarVisible) && !getWindowMode().isDetached;
  // May be missing for an id without a registered component; the row then keeps its title and has
  // no content.
  const Panel = PANEL_COMPONENTS[id];
  // The scroll margins keep targets clear of the sticky header. With --sticky-top at 98px, the row
  // itself stops at 110px and anything inside it at 154px, which leaves room for the row's own
  // title.
  return (
    <div
      data-client-panel={id}
      data-coach-tour={`client-${id}`}
      hidden={!inSection}
      className="scroll-mt-[calc(var(--sticky-top)+12px)] border-hairline border-b px-2 **:scroll-mt-[calc(var(--sticky-top)+56px)]"
    >
      <FirstVisitPanel active={inSection}>
        {() => (
          <AccordionItem
            id={id}
            title={t(id === 'phases' ? 'clients.workspace.phasesAndPrograms' : labelKey)}
            icon={<UIcon name={icon} size={18} />}
            open={open}
            onToggle={onToggle}
          >
            {isFeatureOff && <DisabledFeatureBanner />}
            {Panel && (
              // A panel that crashes must not take the drafts of the others with it.
              <ErrorBoundary>
                <Panel
                  clientId={clientId}
                  onExpandWorkspace={canExpand ? expandClientWorkspace : undefined}
                />
              </ErrorBoundary>
            )}
          </AccordionItem>
        )}
      </FirstVisitPanel>
    </div>
  );
});

/**
 * Says that the feature is off, above a panel that remains usable. The translation brings its own
 * strong and em tags, which are mapped to the elements given here.
 */
function DisabledFeatureBanner() {
  return (
    <p className="mb-3 flex items-center gap-2 rounded-control bg-warning-surface px-3 py-2">
      <UIcon name="triangle-warning" className="shrink-0 text-warning-ink" />
      <span>
        <Trans
          i18nKey="clients.detail.disabledFeatureBanner"
          components={{ strong: <strong className="font-semibold" />, em: <em /> }}
        />
      </span>
    </p>
  );
}
