/*
 * Shows a manager the company figures of the portfolio and, beneath them, a table of the clients
 * with the lowest scores. The page component hands a render function to the portfolio wrapper,
 * which calls it with the portfolio; until then the same overview is drawn without data. Clients
 * are sorted before they reach the table, which relies on that order when it cuts the list.
 */
import type { ClientSummary } from '@shared/analytics/portfolio-metrics';
import type { ReactNode } from 'react';
import { useTranslation } from 'react-i18next';
import { CardRow } from '@/components/report/report-layout';
import { type ReportColumn, ReportTable } from '@/components/report/report-table';
import { Card } from '@/components/ui/card';
import { CompanyOverview } from '../components/company-overview';
import { PortfolioPage } from '../components/portfolio-page';
import { SectionQueries } from '../components/section-queries';
import { useLastActive } from '../hooks/use-last-active';
import { openClient } from '../lib/open-client';
import {
  clientLabel,
  clientsOf,
  contractText,
  lowestScoreFirst,
  scoreText,
} from '../lib/portfolio';

/**
 * Limits the rows, not the count in the card's header: of 57 clients the table lists the first 20
 * while the header says 57.
 */
const SHOWN_CLIENTS = 20;

export function ManagerDashboardPage() {
  const { t } = useTranslation();
  return (
    <>
      <SectionQueries dimension="trainer" />
      <PortfolioPage
        title={t('analytics.managerDashboard.title')}
        pending={<CompanyOverview variant="manager" />}
      >
        {(portfolio) => (
          <CompanyOverview portfolio={portfolio} variant="manager">
            <CardRow>
              <ClientTable clients={lowestScoreFirst(clientsOf(portfolio))} />
            </CardRow>
          </CompanyOverview>
        )}
      </PortfolioPage>
    </>
  );
}

/**
 * Expects the clients already sorted, because it takes the first rows as they come and its note
 * promises the lowest scores first.
 */
function ClientTable({ clients }: { clients: readonly ClientSummary[] }) {
  const { t } = useTranslation();
  const lastActive = useLastActive();
  // Builds a centred column whose header comes from the translation key of the same name. The
  // union keeps the names in step with the table texts, so a new column needs a name here and a
  // text there.
  const figure = (
    name: 'engagement' | 'workouts30d' | 'prs' | 'lastActive' | 'contract',
    cell: (client: ClientSummary) => ReactNode,
  ): ReportColumn<ClientSummary> => ({
    header: t(`analytics.managerDashboard.table.${name}`),
    cell,
    align: 'center',
  });
  // The name column is written out because it's the one that isn't centred. The lastActive hook is
  // called once above and returns a function that serves as the cell for every row.
  const columns = [
    { header: t('analytics.managerDashboard.table.name'), cell: clientLabel },
    figure('engagement', scoreText),
    figure('workouts30d', (client) => client.quickStats.workouts30d),
    figure('prs', (client) => client.quickStats.prs30d),
    figure('lastActive', lastActive),
    figure('contract', (client) => contractText(client, t)),
  ];
  return (
    <Card
      icon="user-group-2"
      title={t('analytics.managerDashboard.allClientsTitle')}
      note={t('analytics.managerDashboard.lowestFirst')}
      count={clients.length}
    >
      <ReportTable
        columns={columns}
        rows={clients.slice(0, SHOWN_CLIENTS)}
        rowKey={(client) => client.id}
        onOpen={(client) => openClient(client.id, clientLabel(client))}
      />
    </Card>
  );
}
