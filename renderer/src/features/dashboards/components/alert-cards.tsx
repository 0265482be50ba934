/*
 * Draws the dashboard cards for portfolio alerts and opportunities, one of them detailed, one a
 * plain tally and one with a full and a brief form. They share a way of treating their list:
 * undefined means it is still being computed, an empty array brings a note that there is nothing
 * to report, and a filled one is handed by `CardContent` to the function that draws the rows. The
 * count in the header is taken from the whole list, even where fewer rows are drawn. Titles and
 * descriptions come from the formatters in `lib/portfolio`, which turn an alert or opportunity
 * into translated text.
 */
import type {
  ClientSummary,
  Opportunity,
  PortfolioAlert,
} from '@shared/analytics/portfolio-metrics';
import { useTranslation } from 'react-i18next';
import { CardContent, CardNote, CutText } from '@/components/report/report-layout';
import { Badge } from '@/components/ui/badge';
import { Card } from '@/components/ui/card';
import { cn } from '@/lib/cn';
import { enumLabel } from '@/lib/enum-label';
import {
  clientNamesOf,
  formatOpportunity,
  formatPortfolioAlert,
  severityLabel,
} from '../lib/portfolio';
import { AlertClientLinks } from './alert-client-links';
import { ShortList } from './short-list';
import { WorkCard } from './work-card';

/**
 * High and medium share the `warning` variant, so colour alone does not separate them; the alert
 * row adds a ring for `high`. `as const` keeps the values as literals, which lets them serve as
 * the badge's variant.
 */
const SEVERITY_BADGES = {
  critical: 'danger',
  high: 'warning',
  medium: 'warning',
  low: 'info',
} as const;

interface AlertsProps {
  /** Absent while they are being computed. */
  alerts: readonly PortfolioAlert[] | undefined;
  /**
   * Source of the names for the links below an alert. It may be empty while the alerts are still
   * undefined.
   */
  clients: readonly ClientSummary[];
}

/**
 * The list is cut to five by `ShortList`, which passes the rows to show to the inner function and
 * has a toggle for the rest. Every row is a subgrid of the two-column list, so the badges share
 * one column width and the texts line up whatever the length of the severity label.
 */
export function PortfolioAlertsCard({ alerts, clients }: AlertsProps) {
  const { t } = useTranslation();
  // Built once per render and shared by all rows, instead of searching the clients again for each
  // alert.
  const names = clientNamesOf(clients);
  return (
    <WorkCard
      icon="alert-triangle"
      title={t('analytics.trainerDashboard.alertsTitle')}
      count={alerts?.length}
    >
      {alerts?.length === 0 && <CardNote>{t('analytics.trainerDashboard.noAlerts')}</CardNote>}
      <CardContent data={alerts}>
        {(known) => (
          <ShortList items={known} limit={5}>
            {(shown) => (
              <ul className="grid grid-cols-[auto_minmax(0,1fr)] gap-3">
                {shown.map((alert) => {
                  const { title, description } = formatPortfolioAlert(alert, t);
                  return (
                    <li key={alert.key} className="col-span-2 grid grid-cols-subgrid">
                      <Badge
                        variant={SEVERITY_BADGES[alert.severity]}
                        className={cn(
                          'justify-self-start',
                          alert.severity === 'high' && 'ring-1 ring-warning',
                        )}
                      >
                        {severityLabel(alert.severity, t)}
                      </Badge>
                      <div>
                        <p className="font-medium">{title}</p>
                        <p className="text-2xs text-foreground-muted">{description}</p>
                        <AlertClientLinks alert={alert} clientNames={names} />
                      </div>
                    </li>
                  );
                })}
              </ul>
            )}
          </ShortList>
        )}
      </CardContent>
    </WorkCard>
  );
}

/**
 * Reduces an alert to its type and count, with no severity, texts or links. The type also serves
 * as the React key, so the list must not hold two alerts of one type.
 */
export function AlertRollup({ alerts }: Pick<AlertsProps, 'alerts'>) {
  const { t } = useTranslation();
  return (
    <Card
      icon="alert-triangle"
      title={t('analytics.ownerDashboard.alertSummaryTitle')}
      count={alerts?.length}
    >
      {alerts?.length === 0 && <CardNote>{t('analytics.ownerDashboard.noActiveAlerts')}</CardNote>}
      <CardContent data={alerts}>
        {(known) =>
          known.map(({ type, count }) => (
            <div key={type} className="flex h-6 items-center gap-3">
              <CutText text={enumLabel(t, 'alertType', type)} className="text-foreground-muted" />
              <span className="figures font-medium">{count}</span>
            </div>
          ))
        }
      </CardContent>
    </Card>
  );
}

interface OpportunitiesCardProps {
  /** Absent while they are being computed. */
  opportunities: readonly Opportunity[] | undefined;
  /** Fewer of them, without their descriptions. */
  brief?: boolean;
}

/**
 * The brief form lists four opportunities instead of five and leaves out the descriptions. With
 * seven opportunities the header says 7 in both forms, and there is no toggle for the remainder.
 */
export function OpportunitiesCard({ opportunities, brief = false }: OpportunitiesCardProps) {
  const { t } = useTranslation();
  const title = brief
    ? t('analytics.ownerDashboard.topOpportunitiesTitle')
    : t('analytics.trainerDashboard.opportunitiesTitle');
  // `undefined?.length` is not 0, so the note about having no opportunities stays away while they
  // are being computed.
  return (
    <Card icon="lightbulb" title={title} count={opportunities?.length}>
      {opportunities?.length === 0 && (
        <CardNote>{t('analytics.trainerDashboard.noOpportunities')}</CardNote>
      )}
      <CardContent data={opportunities}>
        {(known) => (
          <ul className="space-y-3">
            {known.slice(0, brief ? 4 : 5).map((opportunity) => {
              const texts = formatOpportunity(opportunity, t);
              return (
                <li key={opportunity.key} className="border-accent border-l-2 pl-2.5">
                  <p className="font-medium">{texts.title}</p>
                  {!brief && <p className="text-2xs text-foreground-muted">{texts.description}</p>}
                  <p
                    className={cn('text-2xs', brief ? 'text-foreground-muted' : 'text-accent-ink')}
                  >
                    {texts.action}
                  </p>
                </li>
              );
            })}
          </ul>
        )}
      </CardContent>
    </Card>
  );
}
