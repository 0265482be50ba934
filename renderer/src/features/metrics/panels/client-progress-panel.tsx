/*
 * Shows one client's metrics under two tabs, with an entry form that can stay open above the
 * history. The metadata is read here, and `ReadView` hands the result to the form and to the tab
 * on show, so they work from the same list.
 */
import { useState } from 'react';
import { useTranslation } from 'react-i18next';
import { ReadView } from '@/components/read-view';
import { Segments } from '@/components/ui/segments';
import type { PanelProps } from '@/features/contribution';
import { ConfigurationTab } from '../components/progress/configuration-tab';
import { HistoryTab } from '../components/progress/history-tab';
import { LogEntryForm } from '../components/progress/log-entry-form';
import type { LogRequest } from '../hooks/use-log-entry-form';
import { useProgressMetadata } from '../hooks/use-progress-metadata';

/**
 * `as const` gives `tab` its literal type. A new tab needs a text under `clients.progress.tabs`
 * and a branch below, where everything but `history` shows the configuration.
 */
const TABS = ['history', 'configuration'] as const;

/** The company's metrics for one client: what was measured, and what is tracked. */
export function ClientProgressPanel({ clientId }: PanelProps) {
  const { t } = useTranslation();
  const [tab, setTab] = useState<(typeof TABS)[number]>('history');
  const metadata = useProgressMetadata(clientId);
  // Undefined means that no form is open. The request is held here because `HistoryTab` is
  // unmounted under the other tab and would take it along.
  const [logging, setLogging] = useState<LogRequest>();
  return (
    <div className="@container relative flex flex-col gap-3">
      <div>
        <Segments
          aria-label={t('common.view')}
          options={TABS.map((value) => ({ value, label: t(`clients.progress.tabs.${value}`) }))}
          value={tab}
          onChange={setTab}
        />
      </div>
      <ReadView read={metadata}>
        {(metrics) => (
          <>
            {logging && (
              // Only hidden under the other tab, so that what was typed stays.
              <div hidden={tab !== 'history'}>
                <LogEntryForm
                  clientId={clientId}
                  metrics={metrics}
                  request={logging}
                  onClose={() => setLogging(undefined)}
                />
              </div>
            )}
            {tab === 'history' ? (
              <HistoryTab
                clientId={clientId}
                metrics={metrics}
                isLogging={Boolean(logging)}
                onLog={({ definition }) => setLogging({ metricId: definition.id })}
              />
            ) : (
              <ConfigurationTab clientId={clientId} metrics={metrics} />
            )}
          </>
        )}
      </ReadView>
    </div>
  );
}
