import { useTranslation } from 'react-i18next';
import { CompanyOverview } from '../components/company-overview';
import { PortfolioPage } from '../components/portfolio-page';
import { useSectionQueries } from '../hooks/use-section-queries';

export function OwnerDashboardPage() {
  const { t } = useTranslation();
  useSectionQueries('manager');
  return (
    <PortfolioPage title={t('analytics.ownerDashboard.title')} withoutClients>
      {(portfolio) => <CompanyOverview portfolio={portfolio} variant="owner" />}
    </PortfolioPage>
  );
}
