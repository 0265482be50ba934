/*
 * Shows an owner the company overview, with section queries split by manager. The portfolio is
 * asked for with clients set to "none", and the overview is drawn without data while it's pending.
 */
import { useTranslation } from 'react-i18next';
import { CompanyOverview } from '../components/company-overview';
import { PortfolioPage } from '../components/portfolio-page';
import { SectionQueries } from '../components/section-queries';

export function OwnerDashboardPage() {
  const { t } = useTranslation();
  return (
    <>
      <SectionQueries dimension="manager" />
      <PortfolioPage
        title={t('analytics.ownerDashboard.title')}
        clients="none"
        pending={<CompanyOverview variant="owner" />}
      >
        {(portfolio) => <CompanyOverview portfolio={portfolio} variant="owner" />}
      </PortfolioPage>
    </>
  );
}
