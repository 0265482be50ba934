/*
 * Shows a client's training: adherence and totals for sessions, volume and records, then a table
 * by period, then the recent sessions. Everything comes in through props, with the comparison card
 * carrying the totals as well as the readout behind the session list. That list is drawn only if
 * the readout belongs to the client and contract on display. A session in the list leads either to
 * its own tab or, if it is a recording, to the activities panel.
 */
import type {
  AdherenceComparisonCard,
  TrainingComparisonCard,
  WorkoutWindowReadout,
} from '@shared/activity/comparison-rail';
import type { FeedPeriodGroup } from '@shared/activity/period-groups';
import { useTranslation } from 'react-i18next';
import { useUnitSystem } from '@/hooks/use-unit-system';
import {
  formatDayRange,
  formatDayShort,
  formatNumber,
  formatVolumeKg,
} from '@/lib/period-captions';
import { workoutSessionTab } from '@/lib/tabs/tab-requests';
import { openTab } from '@/stores/layout-store';
import { AdherenceGauge, Note, TotalRow } from '../figures';
import { RailButton } from '../rail/rail-card';
import { DomainCard, type DomainFrameProps, DomainTable, GaugeBand } from './domain-card';

interface WorkoutDomainCardProps extends DomainFrameProps {
  /**
   * Used with `contractId` to check whose readout is at hand; neither is passed on to the card.
   */
  clientId: string;
  contractId: string;
  /**
   * When absent, both the totals and the session list are left out, while the table still shows
   * its periods.
   */
  training: TrainingComparisonCard | undefined;
  adherence: AdherenceComparisonCard | undefined;
  groups: readonly FeedPeriodGroup[];
}

export function WorkoutDomainCard(props: WorkoutDomainCardProps) {
  const { clientId, contractId, training, adherence, groups, ...frame } = props;
  const { t, i18n } = useTranslation();
  const system = useUnitSystem();
  // Binds language and unit system once, so that the total and the table column write volume in
  // the same way.
  const volume = (kg: number) => formatVolumeKg(kg, i18n.language, system);
  const readout = training?.readout;
  // Both ids of the readout must match before its sessions are listed; otherwise sessions of
  // another client or contract could stand under this one. A missing readout fails the first
  // comparison, so the second is not reached. A period with no volume gives `false` instead of a
  // written zero.
  return (
    <DomainCard
      {...frame}
      icon="dumbbell"
      title={t('clients.domains.workout.title')}
      links={['workoutSessions', 'workoutPlan']}
      visual={
        training && (
          <GaugeBand gauge={adherence && <AdherenceGauge card={adherence} size={52} />}>
            <TotalRow
              label={t('clients.cockpit.compare.sessions')}
              comparison={training.sessions}
            />
            <TotalRow
              label={t('clients.domains.workout.volume')}
              comparison={training.volumeKg}
              format={volume}
            />
            <TotalRow
              label={t('clients.cockpit.compare.prs')}
              comparison={training.prCount}
              better="up"
            />
          </GaugeBand>
        )
      }
    >
      <DomainTable
        rows={groups}
        rowKey={({ key }) => key}
        empty={t('clients.domains.supplements.noPeriods')}
        columns={({ text, figure }) => [
          text('period', t('clients.domains.periodCol'), ({ start, end }) =>
            formatDayRange(start, end, i18n.language),
          ),
          figure(
            'completed',
            t('clients.cockpit.compare.sessions'),
            (row) => row.sessionsCompleted,
          ),
          figure('planned', t('clients.domains.workout.plannedCol'), (row) => row.sessionsPlanned),
          figure(
            'volume',
            t('clients.domains.workout.volume'),
            ({ volumeKg }) => volumeKg > 0 && volume(volumeKg),
          ),
        ]}
      />
      {readout?.clientUserId === clientId && readout.clientContractId === contractId && (
        <WorkoutExecutionDetail readout={readout} onOpenPanel={frame.onOpenPanel} />
      )}
    </DomainCard>
  );
}

/**
 * Each name is a count on the readout and, with `Sessions` appended, a translation key. The order
 * is that of the printed line.
 */
const UNFINISHED = ['skipped', 'abandoned', 'inProgress', 'notStarted'] as const;

function WorkoutExecutionDetail({
  readout,
  onOpenPanel,
}: Pick<DomainFrameProps, 'onOpenPanel'> & { readout: WorkoutWindowReadout }) {
  const { t, i18n } = useTranslation();
  const { language } = i18n;
  // Statuses with a count of 0 are dropped. With 2 skipped, 0 abandoned, 1 in progress and 0 not
  // started, two facts remain, joined by a dot; with none left, the paragraph is omitted.
  const facts = UNFINISHED.filter((status) => readout[status] > 0).map(
    (status) =>
      `${t(`clients.domains.workout.${status}Sessions`)}: ${formatNumber(readout[status], language)}`,
  );
  // Picks the end of a translation key, so an empty list still gets a line saying that nothing was
  // completed.
  const heading = readout.recentSessions.length > 0 ? 'recentCompleted' : 'noCompleted';
  return (
    <div>
      {facts.length > 0 && (
        <p className="mb-2 text-2xs text-foreground-muted">{facts.join(' · ')}</p>
      )}
      <Note>{t(`clients.domains.workout.${heading}`)}</Note>
      {readout.recentSessions.map(({ id, name, day, durationMinutes: minutes, isRecording }) => {
        // The same title serves the row, its accessible label and the tab that it opens, so an
        // unnamed session gets the general name in all three.
        const title = name || t('workouts.session.workoutSession');
        // `panel` and `onClick` must agree on `isRecording`: a recording names the activities
        // panel and opens it, any other session names none and opens a tab. The duration is tested
        // against `null`, so 0 minutes would still be written.
        return (
          <RailButton
            key={id}
            panel={isRecording ? 'activities' : undefined}
            hasChevron
            aria-label={`${t('clients.domains.workout.openSession')}: ${title}`}
            onClick={() =>
              isRecording
                ? onOpenPanel('activities')
                : openTab(workoutSessionTab(id, readout.clientUserId, title))
            }
          >
            <span className="min-w-0 flex-1">
              <span className="block truncate font-medium">{title}</span>
              <span className="block text-2xs text-foreground-subtle">
                {formatDayShort(day, language)}
                {minutes !== null &&
                  ` · ${t('clients.domains.workout.durationMinutes', { value: formatNumber(minutes, language) })}`}
              </span>
            </span>
          </RailButton>
        );
      })}
    </div>
  );
}
