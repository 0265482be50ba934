/*
 * Shows a coach's view of one client's cycle: the current phase, the period history and a page of
 * daily logs. The exported wrapper puts the panel inside the workspace contract check, and the
 * inner component gets its data from a single hook. Failure, loading and the lack of data are
 * settled in that order before the sections are drawn, and a section without rows is left out.
 */
import { useState } from 'react';
import { useTranslation } from 'react-i18next';
import { Button, EmptyState, ErrorState, Spinner } from '@/components/ui';
import { EmptyNote } from '@/components/ui/empty-note';
import { PageNavigation } from '@/components/ui/page-navigation';
import { WithWorkspaceContract } from '@/components/with-workspace-contract';
import type { PanelProps } from '@/features/contribution';
import { LogRow, PeriodRow } from '../components/cycle-rows';
import { PhaseInfoCard } from '../components/phase-info-card';
import { useCycleTracking } from '../hooks/use-cycle-tracking';

/**
 * Seven periods show six rows and the button, while six show all rows and no button.
 */
const RECENT_PERIODS = 6;

/**
 * The panel is passed as a function, so its element, and with it the data hook, comes into being
 * when the contract component calls that function.
 */
export function ClientCycleTrackingPanelWrapper({ clientId }: PanelProps) {
  return (
    <WithWorkspaceContract clientId={clientId}>
      {() => <ClientCycleTrackingPanel clientId={clientId} />}
    </WithWorkspaceContract>
  );
}

function ClientCycleTrackingPanel({ clientId }: { clientId: string }) {
  const { t } = useTranslation();
  const { current, periods, logs, logPaging, isLoading, error, refetch } =
    useCycleTracking(clientId);
  // Nothing sets this back to false, so the full list stays open until the panel is mounted anew.
  const [showsAll, setShowsAll] = useState(false);
  if (error) return <ErrorState variant="compact" error={error} onRetry={refetch} />;
  if (isLoading) return <Spinner size="sm" />;
  // Logs without a period do not count as empty: they pass this check, and the note about the
  // missing period then stands above them if there is no `current`.
  if (periods.length + logs.length === 0) {
    return (
      <EmptyState
        icon="sync"
        title={t('cycleTracking.empty.title')}
        description={t('cycleTracking.empty.description')}
      />
    );
  }
  // Takes the leading entries, so the order in which the hook delivers the periods decides which
  // ones count as recent.
  const shown = showsAll ? periods : periods.slice(0, RECENT_PERIODS);
  return (
    <div className="flex flex-col gap-6">
      {current ? (
        <PhaseInfoCard info={current} />
      ) : (
        <EmptyNote>{t('cycleTracking.empty.noPeriod')}</EmptyNote>
      )}
      {periods.length > 0 && (
        <section>
          <h4 className="mb-2 font-semibold">{t('cycleTracking.periodHistory')}</h4>
          <ul>
            {shown.map((period) => (
              <PeriodRow
                key={period.id}
                period={period}
                isOngoing={current?.periodId === period.id && current.phase === 'menstrual'}
              />
            ))}
          </ul>
          {shown.length < periods.length && (
            <Button variant="ghost" size="sm" className="-ml-2" onClick={() => setShowsAll(true)}>
              {t('cycleTracking.showAll')}
            </Button>
          )}
        </section>
      )}
      {logs.length > 0 && (
        <section>
          <h4 className="mb-2 font-semibold">{t('cycleTracking.recentLogs')}</h4>
          <ul>
            {logs.map((log) => (
              <LogRow key={log.id} log={log} />
            ))}
          </ul>
          <PageNavigation paging={logPaging} />
        </section>
      )}
    </div>
  );
}
