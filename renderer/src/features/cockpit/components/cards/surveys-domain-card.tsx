/*
 * Shows how many scheduled surveys a client completed, as a gauge with notes and as a table with a
 * row per survey. Totals and rows come from one scoped read, whose state is combined with that of
 * the frame. The count of unanswered surveys comes from the parent instead and is independent of
 * the window, so it appears as a separate note and takes no part in the rate.
 */
import { useTranslation } from 'react-i18next';
import { Badge, PercentGauge } from '@/components/ui';
import { useClientDay } from '@/hooks/use-client-day';
import { formatDate, NO_VALUE } from '@/lib/format';
import { combineReads } from '@/lib/query/read-state';
import { type DomainScope, useDomainSurveys } from '../../hooks/use-domain-data';
import { dataSufficiency } from '../../lib/domain-summary';
import { Note, Rate } from '../figures';
import { DomainCard, type DomainFrameProps, DomainTable, GaugeBand } from './domain-card';

/**
 * Compared with the total scheduled over the window, not with the count of a single survey.
 */
const MIN_SCHEDULED = 3;

interface SurveysDomainCardProps extends DomainFrameProps {
  scope: DomainScope;
  /** Open right now, whatever the window. */
  unansweredCount: number;
}

/**
 * `scope` and `unansweredCount` are taken out here, so that the rest can be spread onto the card
 * as its frame.
 */
export function SurveysDomainCard({ scope, unansweredCount, ...frame }: SurveysDomainCardProps) {
  const { t } = useTranslation();
  const data = useDomainSurveys(scope);
  // Completion times are shown as days in the time zone of the client. Near midnight, another zone
  // could put the same moment on a neighbouring day.
  const { timezone } = useClientDay(scope.clientId);
  const { totalCompleted: done, totalScheduled: total, undatedCount } = data;
  const state = dataSufficiency(total, MIN_SCHEDULED);
  // A survey without a name is shown by `#` and the first 8 characters of its id, with the whole
  // id in the `title`. The notes on unanswered and undated surveys appear for counts above 0. In
  // the table, a pending or skipped count of 0 becomes `null`, so that the cells with something to
  // act on stand out, while "0 / 3" stays written out in the completed column.
  return (
    <DomainCard
      {...frame}
      read={combineReads(frame.read, data)}
      icon="list-multiple-choice"
      title={t('clients.domains.surveys.title')}
      links={['surveys']}
      sufficiency={{
        state,
        label: t('clients.domains.surveys.needsScheduled', { count: state.missing }),
      }}
      visual={
        <GaugeBand
          gauge={
            <PercentGauge
              pct={data.overallPct}
              size={52}
              label={t('clients.domains.surveys.rateLabel')}
              detail={t('clients.domains.surveys.completedOf', { done, total })}
              emptyDetail={t('clients.cockpit.nothingScheduled')}
            />
          }
        >
          <Note>{t('clients.domains.surveys.denominatorNote')}</Note>
          {unansweredCount > 0 && (
            <Note className="text-warning-ink">
              {t('clients.cockpit.unansweredSurveys', { count: unansweredCount })}
            </Note>
          )}
          {undatedCount > 0 && (
            <Note>{t('clients.domains.surveys.undatedNote', { count: undatedCount })}</Note>
          )}
        </GaugeBand>
      }
    >
      <DomainTable
        rows={data.rows}
        rowKey={({ surveyId }) => surveyId}
        empty={t('clients.domains.surveys.noneScheduled')}
        columns={({ text, figure }) => [
          {
            ...text(
              'survey',
              t('clients.domains.surveys.surveyCol'),
              ({ name, surveyId, isActive }) => (
                <span title={name || surveyId} className="flex items-center gap-2">
                  <span className="truncate">{name || `#${surveyId.slice(0, 8)}`}</span>
                  {!isActive && <Badge variant="secondary">{t('clients.domains.inactive')}</Badge>}
                </span>
              ),
            ),
            className: 'w-full max-w-0',
          },
          {
            ...figure(
              'completed',
              t('clients.domains.surveys.completedCol'),
              (row) => `${row.completed} / ${row.scheduled}`,
            ),
            title: t('clients.domains.surveys.completedColTitle'),
          },
          figure('pending', t('clients.domains.surveys.pendingCol'), (row) => row.pending || null),
          figure('skipped', t('clients.domains.surveys.skippedCol'), (row) => row.skipped || null),
          figure('rate', t('clients.domains.surveys.rateCol'), (row) => <Rate pct={row.ratePct} />),
          figure(
            'last',
            t('clients.domains.surveys.lastCol'),
            (row) => row.lastCompletedAt && formatDate(row.lastCompletedAt, NO_VALUE, timezone),
          ),
        ]}
      />
    </DomainCard>
  );
}
