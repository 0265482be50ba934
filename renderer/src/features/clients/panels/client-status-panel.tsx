/*
 * Loads a client's highlights and lays them out as four groups of labelled figures with the risk
 * badges below. `ReadView` hands the loaded highlights to `StatusFigures`, which adds the contract
 * state and the reliability score from reads of its own. It collects everything in one nested
 * object, whose keys give both the order on screen and the labels. Ages in days follow two
 * calendars: the client's for workouts and entries, the trainer's for notes and messages.
 */
import { CLIENT_ANALYTICS_DAYS, type ClientHighlights } from '@shared/analytics/client-analytics';
import { sessionCompletion } from '@shared/analytics/session-completion';
import { daysBetween } from '@shared/days/civil-day';
import { dayKeyInZone } from '@shared/days/client-day';
import type { ReactNode } from 'react';
import { useTranslation } from 'react-i18next';
import { ReadView } from '@/components/read-view';
import { DeltaFromComparison } from '@/components/ui';
import { useClientHighlights } from '@/features/analytics/hooks/use-client-analytics';
import { goalCompletion } from '@/features/analytics/lib/figures';
import type { PanelProps } from '@/features/contribution';
import { useContractStates, useWorkspaceContract } from '@/hooks/use-client-contracts';
import { useClientDay, useLocalToday } from '@/hooks/use-client-day';
import { useEntityDetail } from '@/hooks/use-entity';
import { useUnitSystem } from '@/hooks/use-unit-system';
import { useAreAnalyticsCurrent } from '@/hooks/use-unknown-days';
import { enumLabel } from '@/lib/enum-label';
import {
  formatCalendarDate,
  formatFixed,
  formatMetricValue,
  formatPercent,
  formatUpTo,
  machineDayKey,
  NO_VALUE,
} from '@/lib/format';
import { RiskBadge, worstFirst } from '../components/workspace/client-header-badges';

/** Where the client stands. Its figures are written like those of the cockpit above it. */
export function ClientStatusPanel({ clientId }: PanelProps) {
  return (
    <ReadView read={useClientHighlights(clientId)}>
      {(highlights) => <StatusFigures clientId={clientId} highlights={highlights} />}
    </ReadView>
  );
}

interface StatusFiguresProps {
  clientId: string;
  highlights: ClientHighlights;
}

/**
 * Takes highlights that have already loaded, while the contract and the profile may still be
 * missing and so have fallbacks below.
 */
function StatusFigures({ clientId, highlights }: StatusFiguresProps) {
  const { t, i18n } = useTranslation();
  const units = useUnitSystem();
  const { contract } = useWorkspaceContract(clientId);
  const contractStates = useContractStates(clientId);
  const profile = useEntityDetail('profiles', clientId).data;
  const { goals, workout, progress, communication, risks } = highlights;
  const { notes, messages } = communication;
  const { avgVolumePerSession: volume } = workout.volume;
  const { timezone } = useClientDay(clientId);
  const isUpToDate = useAreAnalyticsCurrent();
  /** Only the date still holds after weeks in which nobody could look for anything later. */
  const last = (
    count: number | undefined,
    instant: string | undefined,
    none = t('clients.status.notLately', { days: CLIENT_ANALYTICS_DAYS }),
  ) => {
    // While the analytics aren't current, a count such as “3 days ago” could be wrong, so the day
    // itself is shown. The zone matters: 08:00 UTC on 20 January is still 19 January in Honolulu.
    // Without an instant, `undefined` goes to the formatter.
    if (!isUpToDate) return formatCalendarDate(instant && dayKeyInZone(instant, timezone));
    // Must come before the comparison with 0: a missing count means that nothing was found, not
    // that it happened today.
    if (count === undefined) return none;
    // `count` also picks the plural form: 0 gives “Today”, 1 “Yesterday” and 5 “5 days ago”.
    return t(count === 0 ? 'common.today' : 'clients.status.daysAgo', { count });
  };
  const today = useLocalToday();
  /** On the trainer's days, by which the notes and the chat are dated, too. */
  const lastWritten = (instant: string | undefined, none?: string) => {
    // The day on this machine's calendar, which can differ from the client's day for the same
    // instant.
    const day = instant && machineDayKey(instant);
    // The count is worked out here, not taken from the highlights, whose `daysSinceLastNote` and
    // `daysSinceLastMessage` go unused. A day later than `today` would give a negative count, so
    // it is raised to 0 and reads “Today”. If `none` is left out, `undefined` is passed on and the
    // default of `last` applies.
    return last(day ? Math.max(0, daysBetween(day, today)) : undefined, day, none);
  };

  // Group and row keys are looked up together under `enums.clientStatus`, so a new row needs a
  // text there and a key that no group or other row uses for something else. Volume shows its
  // change only if the current average is above 0; otherwise there is just the placeholder. If the
  // client withholds the measurements, a single row says so in place of three, so that missing
  // figures don't look like missing entries.
  const groups = {
    coaching: {
      contract: contract
        ? enumLabel(t, 'contractStatus', contractStates.get(contract.id))
        : t('clients.status.noContract'),
      reliability: formatFixed(profile?.reliability_score, 0),
      lastMessage: lastWritten(messages.lastMessageDate),
      lastNote: lastWritten(notes.lastNoteDate, NO_VALUE),
    },
    training: {
      sessions: workout.summary.totalSessions30d,
      adherence: formatPercent(sessionCompletion(workout).rate),
      volume:
        volume.current > 0 ? (
          <>
            <DeltaFromComparison value={volume} />
            {formatMetricValue(volume.current, 'kg', 0, NO_VALUE, units, i18n.language)}
          </>
        ) : (
          NO_VALUE
        ),
      lastWorkout: last(workout.summary.daysSinceLastWorkout, workout.summary.lastWorkoutDate),
    },
    goals: {
      completion: goalCompletion(goals.summary),
      activeGoals: goals.summary.inProgress,
      goalsAtRisk: goals.progress.goalsAtRisk,
    },
    tracking: progress.summary.isWithheld
      ? { metrics: t('health.consent.noneShared') }
      : {
          metrics: progress.summary.metricsTracked,
          entriesPerWeek: formatUpTo(progress.summary.avgEntriesPerWeek, 1, i18n.language),
          lastEntry: last(progress.summary.daysSinceLastEntry, progress.summary.lastEntryDate),
        },
  };
  // As many columns of at least 210px as fit: with gaps of 32px, a width of 1000px holds four and
  // 900px three. The badge strip spans them all and is hidden when there are no risks, so that it
  // leaves no empty row. Badges are keyed by `risk.type`, so a type may occur only once.
  return (
    <div className="grid grid-cols-[repeat(auto-fit,minmax(210px,1fr))] gap-x-8 gap-y-4">
      {Object.entries(groups).map(([group, rows]) => (
        <section key={group}>
          <h3 className="mb-1 font-semibold">{enumLabel(t, 'clientStatus', group)}</h3>
          {Object.entries<ReactNode>(rows).map(([row, value]) => (
            <dl key={row} className="flex min-h-7 items-center justify-between gap-2">
              <dt className="text-foreground-muted">{enumLabel(t, 'clientStatus', row)}</dt>
              <dd className="figures flex shrink-0 items-center gap-2 font-medium">{value}</dd>
            </dl>
          ))}
        </section>
      ))}
      <div className="col-span-full flex flex-wrap gap-2 empty:hidden">
        {worstFirst(risks).map((risk) => (
          <RiskBadge key={risk.type} risk={risk} />
        ))}
      </div>
    </div>
  );
}
