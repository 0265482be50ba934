/*
 * Lays out the part of the dashboard that owners and managers share: a main column of figures and
 * an aside with alerts, tasks and opportunities. One portfolio object feeds most of the cards, and
 * while it is absent they receive undefined, so the layout stands before the figures arrive. Cards
 * without a portfolio prop, such as the open tasks and the contract section, do not depend on it.
 */
import type { PortfolioMetrics } from '@shared/analytics/portfolio-metrics';
import type { ReactNode } from 'react';
import { CardRow, WithAside } from '@/components/report/report-layout';
import { clientsOf } from '../lib/portfolio';
import { AlertRollup, OpportunitiesCard, PortfolioAlertsCard } from './alert-cards';
import { ContractAnalyticsSection } from './contract-analytics-section';
import { CommunicationCard, GoalsCard, WorkoutPerformanceCard } from './figure-cards';
import { FirstSteps } from './first-steps';
import { GoalsRollupSection } from './goals/goals-rollup-section';
import { KeyFigures } from './key-figures';
import { MyOpenTasksCard } from './my-open-tasks-card';
import { SegmentBreakdown } from './segments';
import { TrendsRow } from './trends';

/**
 * `as const` keeps the names as literals for `KeyFigures`. Both variants show the same six.
 */
const FIGURES = ['active', 'new30d', 'engagement', 'adherence', 'retention', 'churn30d'] as const;

interface CompanyOverviewProps {
  /** Absent while it is being computed. */
  portfolio?: PortfolioMetrics;
  /**
   * Passed on to the goals section and used nowhere else here.
   */
  variant: 'owner' | 'manager';
  /** Further rows of the main column. */
  children?: ReactNode;
}

/** What the dashboards of owners and managers have in common. */
export function CompanyOverview({ portfolio, variant, children }: CompanyOverviewProps) {
  // Without a portfolio the clients are an empty list but the alerts stay undefined, so the alerts
  // card can tell waiting from having none.
  const aside = (
    <>
      <PortfolioAlertsCard
        alerts={portfolio?.alerts}
        clients={portfolio ? clientsOf(portfolio) : []}
      />
      <MyOpenTasksCard />
      <AlertRollup alerts={portfolio?.alerts} />
      <OpportunitiesCard opportunities={portfolio?.opportunities} brief />
    </>
  );
  // The comparison with 0 is false for undefined, so the first steps do not flash up while the
  // portfolio is being computed.
  return (
    <WithAside aside={aside}>
      {portfolio?.overview.totalClients === 0 && <FirstSteps />}
      <KeyFigures portfolio={portfolio} names={FIGURES} />
      <TrendsRow trends={portfolio?.trends} />
      <CardRow columns="wideFirst">
        <SegmentBreakdown segments={portfolio?.clientSegments} />
        <GoalsCard goals={portfolio?.goals} tolerated={{ atRisk: 2, withoutGoals: 3 }} />
      </CardRow>
      <CardRow columns="wideFirst">
        <CommunicationCard communication={portfolio?.communication} />
        <WorkoutPerformanceCard performance={portfolio?.performance} />
      </CardRow>
      <CardRow columns="wideFirst">
        <GoalsRollupSection variant={variant} />
        <ContractAnalyticsSection />
      </CardRow>
      {children}
    </WithAside>
  );
}
