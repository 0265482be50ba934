import { useState } from 'react';
import { useTranslation } from 'react-i18next';
import { TabStrip } from '@/components/ui/tabs';
import { useAuthStore } from '@/stores/auth-store';
import { CompareTab } from '../components/compare-tab';
import { PortfolioPage } from '../components/portfolio-page';
import {
  AlertsTab,
  OpportunitiesTab,
  OverviewTab,
  SegmentationTab,
} from '../components/portfolio-tabs';

const TABS = [
  { id: 'overview', icon: 'dashboard', Body: OverviewTab },
  { id: 'segmentation', icon: 'chart-pie', Body: SegmentationTab },
  { id: 'alerts', icon: 'alert-triangle', Body: AlertsTab },
  { id: 'opportunities', icon: 'lightbulb', Body: OpportunitiesTab },
  { id: 'compare', icon: 'swap', Body: CompareTab },
] as const;

const WHOSE: Readonly<Record<string, 'company' | 'team'>> = {
  owner: 'company',
  admin: 'company',
  manager: 'team',
};

type PortfolioTab = (typeof TABS)[number]['id'];

export function PortfolioDashboardPage() {
  const { t } = useTranslation();
  const role = useAuthStore((state) => state.role);
  const [tab, setTab] = useState<PortfolioTab>('overview');
  const { Body } = TABS.find(({ id }) => id === tab) ?? TABS[0];
  return (
    <PortfolioPage
      title={t('analytics.portfolio.title')}
      subtitle={t(`analytics.portfolio.whose.${WHOSE[role ?? ''] ?? 'own'}`)}
    >
      {(portfolio) => (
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
          <Body portfolio={portfolio} />
        </>
      )}
    </PortfolioPage>
  );
}
