import { createContext, type ReactNode, use } from 'react';
import { useTranslation } from 'react-i18next';
import { Button, UIcon } from '@/components/ui';
import { useClientPanels } from '@/hooks/use-client-panels';
import type { ClientPanelId } from '@/lib/client-panels';
import type { OpenPanel } from '../lib/open-panel';

/** The panels that this viewer has for this client: a link to another would do nothing. */
const OfferedPanels = createContext<readonly { readonly id: string }[]>([]);

/** Apart from the cockpit, which the queries behind the list would otherwise render with it. */
export function WithOfferedPanels({
  clientId,
  children,
}: {
  clientId: string;
  children: ReactNode;
}) {
  return <OfferedPanels value={useClientPanels(clientId).panels}>{children}</OfferedPanels>;
}

export function useIsOffered() {
  const offered = use(OfferedPanels);
  return (panel: ClientPanelId) => offered.some(({ id }) => id === panel);
}

interface PanelLinksProps {
  panels: readonly ClientPanelId[];
  onOpenPanel: OpenPanel;
}

export function PanelLinks({ panels: wanted, onOpenPanel }: PanelLinksProps) {
  const { t } = useTranslation();
  const panels = wanted.filter(useIsOffered());
  if (panels.length === 0) return null;
  return (
    <footer className="flex flex-wrap items-center gap-1">
      <span className="text-2xs text-foreground-subtle">{t('clients.domains.open')}</span>
      {panels.map((id) => (
        <Button key={id} type="button" variant="ghost" size="sm" onClick={() => onOpenPanel(id)}>
          {t(`clients.panels.${id}`)}
          <UIcon name="chevron-right" size={12} />
        </Button>
      ))}
    </footer>
  );
}
