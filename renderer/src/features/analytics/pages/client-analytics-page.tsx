/*
 * Shows one client's analytics as a header with score, risk and actions above a strip of tabs. The
 * page reads the analytics for its header, while the tab bodies receive theirs through
 * `ClientAnalyticsView`, which calls the function chosen from `BODIES`. The explorer stands apart,
 * because it works from the client id and needs no analytics object. The chosen tab is local state
 * and starts at the overview.
 */
import type { ClientAnalytics } from '@shared/analytics/client-analytics';
import { type ReactNode, useId, useState } from 'react';
import { useTranslation } from 'react-i18next';
import { FirstVisitPanel } from '@/components/layout/first-visit-panel';
import { Badge, Button, Dialog, PageHeader, UIcon } from '@/components/ui';
import { TabStrip } from '@/components/ui/tabs';
import type { PageProps } from '@/features/contribution';
import { useEditorTabTitle } from '@/hooks/use-editor-tab-title';
import { usePersonNameResolver } from '@/hooks/use-person-name-resolver';
import { ClientAlerts } from '../components/client-alerts';
import { ClientAnalyticsView, RefreshAnalytics } from '../components/client-analytics-view';
import { ClientReportExportPanel } from '../components/client-report-export-panel';
import { AnalyticsExplorerWidget } from '../components/explorer/analytics-explorer-widget';
import { CommunicationTab } from '../components/page/communication-tab';
import { GoalsTab } from '../components/page/goals-tab';
import { NutritionTab } from '../components/page/nutrition-tab';
import { OverviewTab } from '../components/page/overview-tab';
import { ProgressTab } from '../components/page/progress-tab';
import { RisksTab } from '../components/page/risks-tab';
import { RiskBadge } from '../components/risk-list';
import { useClientAnalytics } from '../hooks/use-client-analytics';
import { clientAnalyticsTab } from '../lib/client-analytics-tab';
import { engagementScore } from '../lib/figures';

/**
 * The order here is the order in the strip. Each id also completes a translation key,
 * `analytics.clientPage.tabs.` plus the id, so a new tab needs its label there as well.
 */
const TABS = [
  'overview',
  'progress',
  'goals',
  'nutrition',
  'communication',
  'risks',
  'explorer',
] as const;
type Tab = (typeof TABS)[number];

/**
 * The record type demands a body for each tab but the explorer, so a new id in `TABS` fails to
 * compile until it has one here. Each function passes on just the parts of the analytics that its
 * tab takes.
 */
const BODIES: Record<Exclude<Tab, 'explorer'>, (analytics: ClientAnalytics) => ReactNode> = {
  overview: (analytics) => <OverviewTab analytics={analytics} />,
  progress: ({ progress, streaks }) => <ProgressTab progress={progress} streaks={streaks} />,
  goals: ({ goals }) => <GoalsTab goals={goals} />,
  nutrition: ({ nutrition, supplements }) => (
    <NutritionTab nutrition={nutrition} supplements={supplements} />
  ),
  communication: ({ communication }) => <CommunicationTab communication={communication} />,
  risks: (analytics) => <RisksTab analytics={analytics} />,
};

/**
 * Rendered only once analytics exist, so the refresh button and the export panel can rely on
 * having them. One title serves both the button and the dialog it opens.
 */
function HeaderActions({ analytics }: { analytics: ClientAnalytics }) {
  const { t } = useTranslation();
  const [isExporting, setExporting] = useState(false);
  const title = t('analytics.clientPanel.sections.export');
  return (
    <>
      <RefreshAnalytics analytics={analytics} />
      <Button variant="secondary" size="sm" onClick={() => setExporting(true)}>
        <UIcon name="file-pdf" size={14} />
        {title}
      </Button>
      <Dialog open={isExporting} title={title} onClose={() => setExporting(false)}>
        <ClientReportExportPanel analytics={analytics} />
      </Dialog>
    </>
  );
}

/**
 * A missing `clientId` becomes an empty string, so the hooks below still run with a string and in
 * the same order. Switching to the explorer unmounts the analytics view, whereas the explorer's
 * own container is merely hidden when another tab is chosen.
 */
export function ClientAnalyticsPage({ params: { clientId = '' } }: PageProps) {
  const { t } = useTranslation();
  const panelId = useId();
  const name = usePersonNameResolver()(clientId);
  useEditorTabTitle(clientAnalyticsTab(clientId, name).title);
  // Undefined until there is data, and the badges and header actions are left out for that time,
  // while the name and the tabs already show. Of the risk levels, only `low` has its badge wrapped
  // in `ClientAlerts`.
  const analytics = useClientAnalytics(clientId).data;
  const [tab, setTab] = useState<Tab>('overview');
  return (
    <div className="flex flex-col gap-6 px-6 pt-2.5 pb-6">
      <div>
        <PageHeader
          variant="compact"
          className="min-h-8 border-b-0 pt-0"
          title={
            <span className="flex flex-wrap items-center gap-3">
              {name}
              {analytics && (
                <>
                  <Badge>
                    {engagementScore(analytics)} {t('analytics.clientPage.engagementScore')}
                  </Badge>
                  {analytics.riskLevel === 'low' ? (
                    <ClientAlerts analytics={analytics}>
                      <RiskBadge level="low" />
                    </ClientAlerts>
                  ) : (
                    <RiskBadge level={analytics.riskLevel} />
                  )}
                </>
              )}
            </span>
          }
          actions={analytics && <HeaderActions analytics={analytics} />}
        />
        <TabStrip
          aria-label={t('desktopNav.analytics')}
          panelId={panelId}
          value={tab}
          onChange={setTab}
          tabs={TABS.map((id) => ({ id, label: t(`analytics.clientPage.tabs.${id}`) }))}
        />
      </div>
      <div id={panelId} className="flex flex-col gap-7">
        {tab !== 'explorer' && (
          <ClientAnalyticsView clientId={clientId}>{BODIES[tab]}</ClientAnalyticsView>
        )}
        <FirstVisitPanel active={tab === 'explorer'}>
          {() => (
            <div hidden={tab !== 'explorer'}>
              <AnalyticsExplorerWidget clientId={clientId} />
            </div>
          )}
        </FirstVisitPanel>
      </div>
    </div>
  );
}
