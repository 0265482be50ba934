/*
 * Shows how faithfully a client's habits were kept: an overall rate with the doses behind it,
 * above a table with a row per habit. One scoped read supplies the rows, and the totals are
 * computed from those same rows, so headline and table rest on the same data. The state of that
 * read is combined with the one handed in through the frame before both reach the card. Scheduled
 * doses may be fractional, which shapes the rounding here.
 */
import { useTranslation } from 'react-i18next';
import { Badge } from '@/components/ui';
import { habitDisplayName, habitKindLabel } from '@/features/habits/lib/habit-labels';
import { shortDays } from '@/lib/figures';
import { formatUpTo } from '@/lib/format';
import { combineReads } from '@/lib/query/read-state';
import { type DomainScope, useDomainHabits } from '../../hooks/use-domain-data';
import { habitTotals } from '../../lib/domain-rows';
import { dataSufficiency } from '../../lib/domain-summary';
import { Note, Rate } from '../figures';
import { DomainCard, type DomainFrameProps, DomainTable } from './domain-card';

/**
 * Held against the doses scheduled over the rows together, not against those of a single habit.
 */
const MIN_SCHEDULED = 5;

export function HabitsDomainCard({ scope, ...frame }: DomainFrameProps & { scope: DomainScope }) {
  const { t, i18n } = useTranslation();
  const habits = useDomainHabits(scope);
  const { rows } = habits;
  const { scheduled, completed, pct } = habitTotals(rows);
  const state = dataSufficiency(scheduled, MIN_SCHEDULED);
  // Rounded up because the missing amount can be a fraction: 1.4 missing doses are announced as 2,
  // as one more would not be enough.
  const label = t('clients.domains.habits.needsDoses', { count: Math.ceil(state.missing) });
  // A weekly target makes a fraction of a dose due.
  const doses = (count: number) => formatUpTo(count, 1, i18n.language);
  // `read` has to follow the spread, or the frame's own state would replace the combined one. In
  // the habit column, `w-full max-w-0` lets the cell take the spare width without its text
  // widening the table, so long names are cut and the `title` keeps them readable. A streak of 0
  // gives `false` instead of a length in days.
  return (
    <DomainCard
      {...frame}
      read={combineReads(frame.read, habits)}
      icon="check-circle"
      title={t('clients.domains.habits.title')}
      links={['habits']}
      sufficiency={{ state, label }}
      visual={
        <div>
          <p className="text-foreground-muted">
            <Rate pct={pct} className="mr-3 font-semibold text-lg" />
            {t('clients.domains.habits.dosesOf', { done: completed, total: doses(scheduled) })}
          </p>
          <Note>{t('clients.domains.habits.denominatorNote')}</Note>
        </div>
      }
    >
      <DomainTable
        rows={rows}
        rowKey={({ id }) => id}
        empty={t('clients.domains.habits.noHabits')}
        columns={({ text, figure }) => [
          {
            ...text('habit', t('clients.domains.habits.habitCol'), ({ habit, isOff, paused }) => (
              <span title={habitDisplayName(t, habit)} className="flex items-center gap-2">
                <span className="truncate">{habitDisplayName(t, habit)}</span>
                {isOff && <Badge variant="secondary">{t('clients.domains.inactive')}</Badge>}
                {paused && <Badge variant="secondary">{t('clients.domains.habits.paused')}</Badge>}
              </span>
            )),
            className: 'w-full max-w-0',
          },
          text('kind', t('clients.domains.habits.kindCol'), ({ habit }) =>
            habitKindLabel(t, habit.kind),
          ),
          {
            ...figure(
              'doses',
              t('clients.domains.habits.dosesCol'),
              (row) => `${row.completedDoses} / ${doses(row.scheduledDoses)}`,
            ),
            title: t('clients.domains.habits.dosesColTitle'),
          },
          figure('rate', t('clients.domains.habits.rateCol'), ({ adherence }) => (
            <Rate pct={adherence} />
          )),
          figure(
            'streak',
            t('clients.domains.habits.streakCol'),
            ({ currentStreak }) => currentStreak > 0 && shortDays(currentStreak),
          ),
        ]}
      />
    </DomainCard>
  );
}
