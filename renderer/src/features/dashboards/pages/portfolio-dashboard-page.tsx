/*
 * Shows a portfolio in tabs, with the overview first and the reports on single clients behind it.
 * Two reads feed it: the page wrapper supplies a portfolio requested without clients, which the
 * overview tab draws at once, and the tabs start a second read for the others. That second read
 * waits until the browser is idle or the user leaves the overview, so it doesn't compete with the
 * first content. The chosen tab and the compared clients live above the tab bodies and outlast a
 * switch.
 */
import type { PortfolioMetrics } from '@shared/analytics/portfolio-metrics';
import { useEffect, useState } from 'react';
import { useTranslation } from 'react-i18next';
import { ReadView } from '@/components/read-view';
import { TabStrip } from '@/components/ui/tabs';
import { usePortfolioMetrics } from '@/features/analytics/hooks/use-portfolio-metrics';
import { useAuthStore } from '@/stores/auth-store';
import { CompareTab } from '../components/compare-tab';
import { PortfolioPage } from '../components/portfolio-page';
import {
  AlertsTab,
  OpportunitiesTab,
  OverviewTab,
  SegmentationTab,
} from '../components/portfolio-tabs';

/**
 * The ids also form the tab type and the ends of the label keys, so a new tab needs a text under
 * analytics.portfolio.tabs. The first entry is the fallback. Its Body has to accept the portfolio,
 * the compared ids and their setter, since the chosen Body gets all three.
 */
const TABS = [
  { id: 'overview', icon: 'dashboard', Body: OverviewTab },
  { id: 'segmentation', icon: 'chart-pie', Body: SegmentationTab },
  { id: 'alerts', icon: 'alert-triangle', Body: AlertsTab },
  { id: 'opportunities', icon: 'lightbulb', Body: OpportunitiesTab },
  { id: 'compare', icon: 'swap', Body: CompareTab },
] as const;

/**
 * Roles that aren't listed, and a missing role, fall through to 'own' in the subtitle: 'manager'
 * gives 'team', while null becomes an empty key that finds nothing.
 */
const WHOSE: Readonly<Record<string, 'company' | 'team'>> = {
  owner: 'company',
  manager: 'team',
};

type PortfolioTab = (typeof TABS)[number]['id'];

export function PortfolioDashboardPage() {
  const { t } = useTranslation();
  const role = useAuthStore((state) => state.role);
  return (
    <PortfolioPage
      clients="none"
      title={t('analytics.portfolio.title')}
      subtitle={t(`analytics.portfolio.whose.${WHOSE[role ?? ''] ?? 'own'}`)}
    >
      {(portfolio) => <Tabs overview={portfolio} />}
    </PortfolioPage>
  );
}

/** False until the page has drawn its first content and has nothing else to do. */
function useIsIdle(): boolean {
  const [isIdle, setIdle] = useState(false);
  useEffect(() => {
    // The timeout makes the callback due after 500 ms even if the browser never becomes idle. The
    // cleanup cancels it, so an unmounted component isn't set to idle.
    const idle = requestIdleCallback(() => setIdle(true), { timeout: 500 });
    return () => cancelIdleCallback(idle);
  }, []);
  return isIdle;
}

/** The single clients, who may be thousands, arrive while the overview is read. */
function Tabs({ overview }: { overview: PortfolioMetrics }) {
  const { t } = useTranslation();
  const { userId, companyId } = useAuthStore();
  const [tab, setTab] = useState<PortfolioTab>('overview');
  // Kept here and not in the compare tab, whose body is unmounted on a switch and would lose the
  // selection.
  const [comparedIds, setComparedIds] = useState<readonly string[]>([]);
  const isIdle = useIsIdle();
  // A click on another tab after 100 ms enables the read at once, without waiting for the idle
  // callback. Once idle is true it stays true, so going back to the overview doesn't disable the
  // read again.
  const enabled = isIdle || tab !== 'overview';
  const portfolio = usePortfolioMetrics(userId, companyId, {}, { enabled });
  const { Body } = TABS.find(({ id }) => id === tab) ?? TABS[0];
  return (
    <>
      <TabStrip
        tabs={TABS.map(({ id, icon }) => ({
          id,
          icon,
          label: t(`analytics.portfolio.tabs.${id}`),
        }))}
        value={tab}
        onChange={setTab}
        className="pt-3"
      />
      {tab === 'overview' ? (
        <OverviewTab portfolio={overview} />
      ) : (
        <ReadView read={portfolio}>
          {(everybody) => (
            <Body portfolio={everybody} comparedIds={comparedIds} onCompare={setComparedIds} />
          )}
        </ReadView>
      )}
    </>
  );
}
