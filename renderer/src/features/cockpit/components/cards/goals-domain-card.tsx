/*
 * Shows a client's goals twice within one domain card: as progress bars with a line of counts, and
 * as a table of values, deadline and status. Both come from one `useDomainGoals` result, which
 * also serves as the card's read state, so they load and fail together. The bars depend on whether
 * a goal has a measurable range, while the table lists a goal either way.
 */
import { type GoalStatus, wholePercent } from '@shared/goals/progress';
import { useTranslation } from 'react-i18next';
import { Badge, UIcon } from '@/components/ui';
import type { BadgeVariant } from '@/components/ui/badge';
import { ProgressBar } from '@/components/ui/progress-bar';
import { useUnitSystem } from '@/hooks/use-unit-system';
import { enumLabel } from '@/lib/enum-label';
import { formatDate, formatMetricValue } from '@/lib/format';
import { type DomainScope, useDomainGoals } from '../../hooks/use-domain-data';
import type { GoalRow } from '../../lib/domain-rows';
import { Note } from '../figures';
import { DomainCard, type DomainFrameProps, DomainTable } from './domain-card';

/**
 * A status that isn't listed gets no variant, so its badge falls back to the default look.
 * `satisfies` rejects keys that aren't a `GoalStatus`, while the wider annotation allows a lookup
 * with any string.
 */
const STATUS_VARIANT: Readonly<Record<string, BadgeVariant>> = {
  completed: 'success',
  paused: 'warning',
  abandoned: 'danger',
} satisfies Partial<Record<GoalStatus, BadgeVariant>>;

/**
 * Each entry is a field of the row, a column id and the last part of a translation key at once.
 * `as const` keeps the literal types that the field access needs, and the order is that of the
 * columns.
 */
const VALUES = ['startValue', 'currentValue', 'targetValue'] as const;

/**
 * `read` is left out of the props because the card supplies its own; the remaining frame props go
 * straight on to `DomainCard`.
 */
export function GoalsDomainCard({
  scope,
  ...frame
}: Omit<DomainFrameProps, 'read'> & { scope: DomainScope }) {
  const { t, i18n } = useTranslation();
  // Called with the same scope as in `DomainCardQueries`, which has usually started this query
  // before the card is drawn.
  const data = useDomainGoals(scope);
  const system = useUnitSystem();
  // Without goals `visual` is `false` and draws nothing, so the table's `noGoals` text stands
  // alone instead of above a line of zeros. In the goal column, `w-full` with `max-w-0` takes the
  // width that the others leave and cuts long titles off rather than widening the table; the
  // `title` attribute keeps the full text within reach. A missing deadline or status leaves its
  // cell empty.
  return (
    <DomainCard
      {...frame}
      read={data}
      icon="flag"
      title={t('clients.domains.goals.title')}
      links={['goals']}
      visual={
        data.rows.length > 0 && (
          <div>
            <div className="max-h-48 overflow-y-auto">
              {data.rows.map((row) => (
                <GoalProximityBar key={row.id} {...row} />
              ))}
            </div>
            <Note className="mt-1">
              {t('clients.domains.goals.counts', {
                active: data.activeCount,
                completed: data.completedCount,
                due: data.dueInWindowCount,
                overdue: data.overdueCount,
              })}
            </Note>
          </div>
        )
      }
    >
      <DomainTable
        rows={data.rows}
        rowKey={({ id }) => id}
        empty={t('clients.domains.goals.noGoals')}
        columns={({ text, figure }) => [
          {
            ...text('goal', t('clients.domains.goals.col.goal'), ({ title }) => (
              <span title={title}>{title}</span>
            )),
            className: 'w-full min-w-20 max-w-0 truncate',
          },
          // Each value carries its unit: a column of its own would say kg beside pounds.
          ...VALUES.map((id) =>
            figure(id, t(`clients.domains.goals.col.${id}`), (row) =>
              formatMetricValue(row[id], row.unit, 1, '', system, i18n.language),
            ),
          ),
          figure(
            'deadline',
            t('clients.domains.goals.col.deadline'),
            ({ deadline }) => deadline && formatDate(deadline),
          ),
          figure(
            'status',
            t('common.status'),
            ({ status }) =>
              status && (
                <Badge variant={STATUS_VARIANT[status]}>{enumLabel(t, 'goalStatus', status)}</Badge>
              ),
          ),
        ]}
      />
    </DomainCard>
  );
}

/**
 * One line per goal: its title, then either a bar with a figure or the reason why there is no bar.
 */
function GoalProximityBar({ title, proximity, consentLocked }: GoalRow) {
  const { t } = useTranslation();
  // Computed before the range is checked, but used only where `hasRange` is true.
  const percent = wholePercent(proximity);
  // A goal at 60 percent that isn't reached gets an accent bar and “60%”. A reached goal turns the
  // bar to the success tone, and with `overshoot` the badge replaces the number. `consentLocked`
  // counts only when there is no range; it then explains that the data isn't shared, where the
  // text would otherwise say that the goal has no measurable span.
  return (
    <div className="flex h-7 items-center gap-3">
      <span title={title} className="w-2/5 shrink-0 truncate text-foreground-muted">
        {title}
      </span>
      {proximity.hasRange ? (
        <>
          <ProgressBar
            percent={percent}
            tone={proximity.reached ? 'success' : 'accent'}
            aria-label={title}
          />
          <span className="figures min-w-10 shrink-0 text-right">
            {proximity.overshoot ? (
              <Badge variant="success">{t('clients.domains.goals.overshoot')}</Badge>
            ) : (
              `${percent}%`
            )}
          </span>
        </>
      ) : (
        <Note className="flex items-center gap-1.5">
          {consentLocked && <UIcon name="lock" size={12} />}
          {t(consentLocked ? 'clients.domains.goals.locked' : 'clients.domains.goals.noRange')}
        </Note>
      )}
    </div>
  );
}
