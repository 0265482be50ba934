import { useState } from 'react';
import { useTranslation } from 'react-i18next';
import { ReadView } from '@/components/read-view';
import { Segments } from '@/components/ui/segments';
import type { PanelProps } from '@/features/contribution';
import { ConfigurationTab } from '../components/progress/configuration-tab';
import { HistoryTab } from '../components/progress/history-tab';
import { useProgressMetadata } from '../hooks/use-progress-metadata';

const TABS = ['configuration', 'history'] as const;

/** The company's metrics for one client: what is tracked, and what was measured. */
export function ClientProgressPanel({ clientId }: PanelProps) {
  const { t } = useTranslation();
  const [tab, setTab] = useState<(typeof TABS)[number]>('configuration');
  const metadata = useProgressMetadata(clientId);
  const Tab = tab === 'history' ? HistoryTab : ConfigurationTab;
  return (
    <div className="@container flex flex-col gap-3">
      <div>
        <Segments
          aria-label={t('clients.progress.tabs.label')}
          options={TABS.map((value) => ({ value, label: t(`clients.progress.tabs.${value}`) }))}
          value={tab}
          onChange={setTab}
        />
      </div>
      <ReadView read={metadata}>
        {(metrics) => <Tab clientId={clientId} metrics={metrics} />}
      </ReadView>
    </div>
  );
}
