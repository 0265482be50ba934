/*
 * Gives a trainer a day's view of their clients: key figures, trends, goals and communication in
 * the main column, with alerts, tasks and clients needing attention beside it. The portfolio
 * wrapper supplies the data, and the count of clients then decides between the full overview and
 * first steps. Tasks and trainer activity don't come from the portfolio, so they are also handed
 * to the wrapper as content that can stand without it. The activity widgets take their ids from
 * the auth store instead.
 */
import type { ClientSummary, PortfolioMetrics } from '@shared/analytics/portfolio-metrics';
import { useTranslation } from 'react-i18next';
import { CardNote, CardRow, RowButton, WithAside } from '@/components/report/report-layout';
import { Card } from '@/components/ui/card';
import { useAuthStore } from '@/stores/auth-store';
import { OpportunitiesCard, PortfolioAlertsCard } from '../components/alert-cards';
import { CommunicationCard, GoalsCard } from '../components/figure-cards';
import { FirstSteps } from '../components/first-steps';
import { KeyFigures } from '../components/key-figures';
import { MyOpenTasksCard } from '../components/my-open-tasks-card';
import { PortfolioPage } from '../components/portfolio-page';
import { EngagementWidget } from '../components/segments';
import {
  ActionsPerClientWidget,
  TimeAllocationWidget,
} from '../components/trainer-activity-widgets';
import { TrendsRow } from '../components/trends';
import { useLastActive } from '../hooks/use-last-active';
import { openClient } from '../lib/open-client';
import { clientLabel, clientsOf, needingAttention, scoreText } from '../lib/portfolio';

/**
 * Each name has a label under analytics.trainerDashboard.stat, so a figure added here needs a text
 * there. The const assertion keeps the literal names, which would otherwise widen to string.
 */
const FIGURES = [
  'totalClients',
  'active',
  'engagement',
  'retention',
  'churn30d',
  'new30d',
  'adherence',
  'prs30d',
] as const;
/**
 * A subset of the names above; an accent for a figure that isn't listed there would have nothing
 * to apply to.
 */
const ACCENTS = ['totalClients', 'engagement', 'prs30d'] as const;

export function TrainerDashboardPage() {
  const { t } = useTranslation();
  // Takes nothing from the portfolio, so it can be drawn whether or not that has loaded. The
  // overview and the first steps contain the task card themselves.
  const independent = (
    <WithAside aside={<MyOpenTasksCard />}>
      <ActivityRow />
    </WithAside>
  );
  // The total decides, not the active clients. A trainer with 5 clients of whom none is active
  // still gets the overview, and only a total of 0 leads to the first steps.
  return (
    <PortfolioPage title={t('analytics.trainerDashboard.title')} independent={independent}>
      {(portfolio) =>
        portfolio.overview.totalClients > 0 ? <Overview portfolio={portfolio} /> : <Beginning />
      }
    </PortfolioPage>
  );
}

const Beginning = () => (
  <WithAside aside={<MyOpenTasksCard />}>
    <FirstSteps />
  </WithAside>
);

function Overview({ portfolio }: { portfolio: PortfolioMetrics }) {
  const { t } = useTranslation();
  const clients = clientsOf(portfolio);
  // Derived here because the overview carries just the total and the active count. A total of 12
  // with 9 active gives 3, shown beneath the active figure.
  const inactive = portfolio.overview.totalClients - portfolio.overview.activeClients;
  // The alerts card gets the clients as well as the alerts, while the list of clients needing
  // attention is picked from the whole portfolio by the helper.
  const aside = (
    <>
      <PortfolioAlertsCard alerts={portfolio.alerts} clients={clients} />
      <MyOpenTasksCard />
      <AtRiskClientsWidget clients={needingAttention(portfolio)} />
      <OpportunitiesCard opportunities={portfolio.opportunities} />
    </>
  );
  return (
    <WithAside aside={aside}>
      <KeyFigures
        portfolio={portfolio}
        names={FIGURES}
        accents={ACCENTS}
        subs={{ active: t('analytics.trainerDashboard.inactiveSub', { count: inactive }) }}
      />
      <TrendsRow trends={portfolio.trends} />
      <CardRow columns="wideFirst">
        <EngagementWidget segments={portfolio.clientSegments} />
        <GoalsCard goals={portfolio.goals} tolerated={{ atRisk: 0, withoutGoals: 0 }} />
      </CardRow>
      <CardRow>
        <CommunicationCard communication={portfolio.communication} />
      </CardRow>
      <ActivityRow />
    </WithAside>
  );
}

function ActivityRow() {
  const { userId, companyId } = useAuthStore();
  // Both widgets need real ids, so the row is left out until the store has them. The check has to
  // stay below the hook, which must run on each render.
  if (!userId || !companyId) return null;
  return (
    <CardRow columns="halves">
      <ActionsPerClientWidget trainerId={userId} companyId={companyId} />
      <TimeAllocationWidget trainerId={userId} companyId={companyId} />
    </CardRow>
  );
}

/**
 * Shows at most 8 clients in the order given, while the header counts them all: 11 clients give a
 * count of 11 and 8 rows. An empty list shows the note and no rows. The name may break anywhere
 * and the row may wrap, so a long name pushes the figures to the next line.
 */
function AtRiskClientsWidget({ clients }: { clients: readonly ClientSummary[] }) {
  const { t } = useTranslation();
  const lastActive = useLastActive();
  return (
    <Card
      icon="alert-circle"
      title={t('analytics.trainerDashboard.needsAttentionTitle')}
      count={clients.length}
    >
      {clients.length === 0 && <CardNote>{t('analytics.trainerDashboard.noAtRisk')}</CardNote>}
      {clients.slice(0, 8).map((client) => (
        <RowButton
          key={client.id}
          onClick={() => openClient(client.id, clientLabel(client))}
          className="flex-wrap gap-y-0"
        >
          <span className="wrap-anywhere flex-auto">{clientLabel(client)}</span>
          <span className="figures text-2xs text-foreground-subtle">
            {scoreText(client)} · {lastActive(client)}
          </span>
        </RowButton>
      ))}
    </Card>
  );
}
