import { useTranslation } from 'react-i18next';
import { Button, UIcon } from '@/components/ui';
import type { ClientPanelId } from '@/features/clients/lib/panel-ids';
import type { OpenPanel } from '../lib/open-panel';

interface PanelLinksProps {
  panels: readonly ClientPanelId[];
  onOpenPanel: OpenPanel;
}

export function PanelLinks({ panels, onOpenPanel }: PanelLinksProps) {
  const { t } = useTranslation();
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
