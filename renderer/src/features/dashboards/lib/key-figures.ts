/*
 * Defines how each tile gets its figure out of a portfolio: its icon, its text, whether there is a
 * basis for it, and the pair of values for a change. The tiles differ only in these entries, so a
 * new one needs no more than another entry.
 */
import type { PortfolioMetrics } from '@shared/analytics/portfolio-metrics';
import type { IconName } from '@/components/ui/uicon';
import { formatNumber, formatPercent } from '@/lib/format';

interface KeyFigure {
  readonly icon: IconName;
  readonly value: (portfolio: PortfolioMetrics) => string | number;
  /** A rate is a dash while there is nothing that it could be a rate of. */
  readonly hasBasis?: (portfolio: PortfolioMetrics) => boolean;
  /**
   * Raw numbers, not formatted ones, so that they can be compared. The earlier one may be missing.
   */
  readonly change?: (
    portfolio: PortfolioMetrics,
  ) => readonly [now: number, before: number | undefined];
}

/**
 * Shared by retention and churn, which both mean nothing if the period had no clients.
 */
const hadClients = ({ overview }: PortfolioMetrics) => overview.clientsIn30d > 0;

/** Every figure of a portfolio that some page shows as a tile. */
const FIGURES = {
  totalClients: { icon: 'user-group-2', value: ({ overview }) => overview.totalClients },
  active: { icon: 'user', value: ({ overview }) => overview.activeClients },
  engagement: {
    icon: 'chart-line',
    hasBasis: ({ overview }) => overview.scoredClients > 0,
    value: ({ overview }) => formatPercent(overview.avgEngagementScore),
    change: ({ overview }) => [overview.avgEngagementScore, overview.prevAvgEngagementScore],
  },
  retention: {
    icon: 'shield',
    hasBasis: hadClients,
    value: ({ overview }) => formatPercent(overview.retentionRate),
  },
  churn30d: {
    icon: 'user-minus',
    hasBasis: hadClients,
    // The number is already in percent: 4.25 is written with one decimal and the sign added, not
    // multiplied.
    value: ({ overview }) => `${formatNumber(overview.churnRate, 1)}%`,
  },
  new30d: { icon: 'user-plus', value: ({ overview }) => `+${overview.newClients30d}` },
  adherence: {
    icon: 'check-circle',
    value: ({ performance }) => formatPercent(performance.workouts.avgAdherenceRate),
  },
  prs30d: { icon: 'trophy', value: ({ performance }) => performance.workouts.totalPRsLast30d },
  goalRate: {
    icon: 'goal',
    hasBasis: ({ goals }) => goals.totalGoals > 0,
    value: ({ goals }) => formatPercent(goals.completionRate),
  },
} satisfies Record<string, KeyFigure>;

/**
 * `satisfies` checks the entries but keeps their names, so this is a union of them and not just
 * string.
 */
export type KeyFigureName = keyof typeof FIGURES;

/**
 * Widened to KeyFigure, so that the optional members can be read on any entry.
 */
export const KEY_FIGURES: Readonly<Record<KeyFigureName, KeyFigure>> = FIGURES;
