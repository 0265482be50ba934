/*
 * Holds the tabs of a computed portfolio: overview, score bands, alerts and opportunities. Each
 * tab takes the finished metrics and keeps no state of its own, so they must be loaded before a
 * tab is rendered. Alerts and opportunities are turned into texts by their formatters and share
 * one layout, while the overview and the score bands share the segment bar.
 */
import type { ClientSummary, PortfolioMetrics } from '@shared/analytics/portfolio-metrics';
import type { ReactNode } from 'react';
import { useTranslation } from 'react-i18next';
import { CardNote, CardRow, CutText, RowButton } from '@/components/report/report-layout';
import { Badge } from '@/components/ui/badge';
import { Card } from '@/components/ui/card';
import { EmptyState } from '@/components/ui/empty-state';
import { UIcon } from '@/components/ui/uicon';
import { cn } from '@/lib/cn';
import { bandLabel } from '@/lib/labels/engagement-bands';
import { useLastActive } from '../hooks/use-last-active';
import { openClient } from '../lib/open-client';
import {
  bySeverity,
  clientLabel,
  clientNamesOf,
  clientsOf,
  formatOpportunity,
  formatPortfolioAlert,
  scoreText,
  severityLabel,
} from '../lib/portfolio';
import { AlertClientLinks } from './alert-client-links';
import { KeyFigures } from './key-figures';
import { SegmentBar } from './segments';
import { ShortList } from './short-list';
import { TrendStrips } from './trends';

interface TabProps {
  portfolio: PortfolioMetrics;
}

/**
 * With exactly eight names `KeyFigures` uses its grid for eight tiles; adding or removing one
 * falls back to the default layout. `as const` keeps the names as literals, which the `names` prop
 * requires.
 */
const FIGURES = [
  'totalClients',
  'active',
  'engagement',
  'retention',
  'churn30d',
  'new30d',
  'adherence',
  'goalRate',
] as const;
/**
 * High and medium share a colour, so the dot alone can't tell them apart; the indicator also
 * carries the severity as title and label. The keys are plain strings, and a severity not listed
 * here gets a muted dot.
 */
const SEVERITY_DOTS: Readonly<Record<string, string>> = {
  critical: 'bg-danger',
  high: 'bg-warning',
  medium: 'bg-warning',
  low: 'bg-info',
};
/**
 * The limit handed to `ShortList` for each band, not for the tab as a whole.
 */
const CLIENTS_OF_A_BAND = 60;

export function OverviewTab({ portfolio }: TabProps) {
  return (
    <>
      <KeyFigures portfolio={portfolio} names={FIGURES} />
      <CardRow columns="halves">
        <SegmentBar segments={portfolio.clientSegments} />
        <TrendStrips trends={portfolio.trends} />
      </CardRow>
    </>
  );
}

/**
 * Gives every band a card, even one without clients, which then shows a note. The number in the
 * title is the full count of the band, not of the clients currently shown. `band.from` is the key,
 * so no two bands may start at the same score.
 */
export function SegmentationTab({ portfolio: { clientSegments } }: TabProps) {
  const { t } = useTranslation();
  return (
    <>
      <CardRow>
        <SegmentBar segments={clientSegments} />
      </CardRow>
      {clientSegments.bands.map(({ band, clients }) => (
        <CardRow key={band.from}>
          <Card
            title={`${t('analytics.portfolio.scoreBand', { range: bandLabel(band) })} (${clients.length})`}
          >
            {clients.length === 0 && (
              <CardNote>{t('analytics.portfolio.noClientsInSegment')}</CardNote>
            )}
            <ShortList items={clients} limit={CLIENTS_OF_A_BAND}>
              {(shown) => (
                <div className="grid grid-cols-[repeat(auto-fill,minmax(260px,1fr))] gap-x-7">
                  {shown.map((client) => (
                    <BandClient key={client.id} client={client} />
                  ))}
                </div>
              )}
            </ShortList>
          </Card>
        </CardRow>
      ))}
    </>
  );
}

function BandClient({ client }: { client: ClientSummary }) {
  const { t } = useTranslation();
  const lastActive = useLastActive();
  // The counts are passed as `count`, which lets i18next choose the plural form.
  const facts = [
    t('analytics.portfolio.workoutsCount', { count: client.quickStats.workouts30d }),
    t('analytics.portfolio.prsCount', { count: client.quickStats.prs30d }),
    lastActive(client),
  ];
  return (
    <RowButton
      onClick={() => openClient(client.id, clientLabel(client))}
      className="items-start py-1.5"
    >
      <span className="min-w-0 flex-1">
        <CutText text={clientLabel(client)} className="font-medium" />
        <span className="text-2xs text-foreground-muted">{facts.join(' · ')}</span>
      </span>
      <span className="figures">{scoreText(client)}</span>
    </RowButton>
  );
}

interface FindingProps {
  mark: ReactNode;
  /**
   * Typed by the opportunity formatter, but alert texts go in as well, so both formatters have to
   * return a matching title, description and action.
   */
  texts: ReturnType<typeof formatOpportunity>;
  badge?: ReactNode;
  count: number;
  children?: ReactNode;
}

/**
 * The shared layout of an alert and an opportunity. `badge` and `children` are optional:
 * opportunities use the first for their priority, alerts the second for links to their clients.
 */
function Finding({ mark, texts, badge, count, children }: FindingProps) {
  const { t } = useTranslation();
  return (
    <article className="flex max-w-180 gap-3 border-hairline border-b py-4 last:border-b-0">
      <span className="grid size-5 shrink-0 place-items-center text-foreground-muted">{mark}</span>
      <div className="min-w-0 flex-1">
        <div className="flex items-center gap-2">
          <h3 className="font-semibold">{texts.title}</h3>
          {badge}
          <Badge className="ml-auto">{t('analytics.portfolio.clientCount', { count })}</Badge>
        </div>
        <p className="text-foreground-muted">{texts.description}</p>
        <p className="text-accent-ink">{texts.action}</p>
        {children}
      </div>
    </article>
  );
}

/**
 * The dot has no text, so `role="img"` with a label makes the severity available to screen
 * readers, and the title shows it on hover.
 */
function SeverityIndicator({ severity }: { severity: string }) {
  const { t } = useTranslation();
  return (
    <span
      role="img"
      title={severityLabel(severity, t)}
      aria-label={severityLabel(severity, t)}
      className={cn('size-2 rounded-full', SEVERITY_DOTS[severity] ?? 'bg-foreground-muted')}
    />
  );
}

export function AlertsTab({ portfolio }: TabProps) {
  const { t } = useTranslation();
  // Built once here and passed to every alert, so the links of each alert look up names in the
  // same collection.
  const names = clientNamesOf(clientsOf(portfolio));
  if (portfolio.alerts.length === 0) {
    const icon = <UIcon name="check-circle" size={40} className="text-success-ink" />;
    return (
      <EmptyState icon={icon} title={t('analytics.portfolio.noActiveAlerts')} className="py-12" />
    );
  }
  // Alerts are shown in the order `bySeverity` gives them, and their number comes from
  // `alert.count`.
  return bySeverity(portfolio.alerts).map((alert) => (
    <Finding
      key={alert.key}
      mark={<SeverityIndicator severity={alert.severity} />}
      texts={formatPortfolioAlert(alert, t)}
      count={alert.count}
    >
      <AlertClientLinks alert={alert} clientNames={names} />
    </Finding>
  ));
}

export function OpportunitiesTab({ portfolio: { opportunities } }: TabProps) {
  const { t } = useTranslation();
  // An empty list would otherwise render nothing, leaving the tab blank.
  if (opportunities.length === 0)
    return (
      <EmptyState
        icon={<UIcon name="lightbulb" size={40} />}
        title={t('analytics.portfolio.noOpportunitiesYet')}
        className="py-12"
      />
    );
  // Opportunities keep the order they arrive in, and their number is the length of the client
  // list. Only priority 1 gets the warning badge. A priority without a translation shows its
  // number, so 7 would appear as "7" and not as a raw key.
  return opportunities.map((opportunity) => (
    <Finding
      key={opportunity.key}
      mark={<UIcon name="lightbulb" />}
      texts={formatOpportunity(opportunity, t)}
      count={opportunity.clients.length}
      badge={
        <Badge variant={opportunity.priority === 1 ? 'warning' : 'secondary'}>
          {t(`analytics.portfolio.priority.${opportunity.priority}`, {
            defaultValue: String(opportunity.priority),
          })}
        </Badge>
      }
    />
  ));
}
