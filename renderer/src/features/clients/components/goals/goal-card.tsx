/*
 * Shows one goal as a card with its status, progress, remaining time and milestones. The shared
 * goal functions turn the goal and the client's current day into figures, which the card words and
 * draws. The milestones are read here once and serve both the marks on the progress meter and the
 * list at the bottom. A race shows its sport, distance and target time in place of the progress
 * meter and the three values.
 */
import { isOneOf } from '@shared/core/guards';
import { finiteOrNull } from '@shared/core/numbers';
import {
  CLOSED_GOAL_STATUSES,
  goalReadings,
  goalStartDay,
  goalTimeProgress,
  isGoalConsentLocked,
  isRaceGoal,
  milestonePosition,
  proximityOf,
  wholePercent,
} from '@shared/goals/progress';
import { formatRaceTime, raceCountdown } from '@shared/goals/race-time';
import { activityTypeLabel, catalogLanguage } from '@shared/training/activity-catalogue';
import { useState } from 'react';
import { useTranslation } from 'react-i18next';
import { DeleteButton } from '@/components/delete-button';
import { Badge, ErrorState } from '@/components/ui';
import { GlyphButton } from '@/components/ui/glyph-button';
import { useClientDay } from '@/hooks/use-client-day';
import { useCompletePlanRows } from '@/hooks/use-complete-plan-rows';
import { useUnitSystem } from '@/hooks/use-unit-system';
import { enumLabel } from '@/lib/enum-label';
import {
  formatCalendarDate,
  formatMetricValue,
  formatPercent,
  formatUpTo,
  NO_VALUE,
} from '@/lib/format';
import { goalCategoryLabel } from '@/lib/goal-category';
import { whereEquals } from '@/lib/query/filters';
import type { Goal } from '../../lib/goal-form';
import { GoalMeter } from './goal-meter';
import { GoalMilestones } from './goal-milestones';

interface GoalCardProps {
  goal: Goal;
  /** Absent while another goal is being edited. */
  onEdit: (() => void) | undefined;
  onDelete: () => Promise<unknown>;
}

export function GoalCard({ goal, onEdit, onDelete }: GoalCardProps) {
  const { t, i18n } = useTranslation();
  const units = useUnitSystem();
  // The time meter and the countdown both take this day, so they can't disagree about when a
  // deadline has passed.
  const { today } = useClientDay(goal.user_id);
  // Kept here instead of in GoalMilestones because the edit button of the card depends on it too.
  const [isAddingMilestone, setAddingMilestone] = useState(false);
  const milestonesRead = useCompletePlanRows('goalMilestones', {
    filters: [whereEquals('goal_id', goal.id)],
    orderBy: 'target_date',
    orderDir: 'ASC',
  });
  // Empty while the rows load and when nothing could be read. An error has its own notice with a
  // retry further down, and the rest of the card stays usable meanwhile.
  const milestones = milestonesRead.data?.items ?? [];
  const trio = goalReadings(goal);
  // Without a range there is no percentage, and the meter's text is formatted from null. With one
  // the text is capped, so a wholePercent of 130 reads as 100.
  const proximity = proximityOf(goal);
  const time = goalTimeProgress({
    start: goalStartDay(goal),
    deadline: goal.deadline,
    now: today,
  });
  // Used for the deadline of standard goals as well as for races.
  const days = raceCountdown(goal.deadline, today);
  const isRace = isRaceGoal(goal);
  const isClosed = isOneOf(CLOSED_GOAL_STATUSES, goal.status);
  // False for a closed goal and for one without a countdown; the filter in the time meter then
  // drops it and leaves the date alone. The check against null is explicit because 0 is a real
  // count: on the day of the deadline the text still says 0 days left, and from -1 on it says
  // overdue.
  const remaining =
    !isClosed &&
    days !== null &&
    (days < 0 ? t('clients.goals.overdue') : t('clients.goals.daysLeft', { count: days }));

  // The time meter is drawn for both kinds of goal, since a deadline is all it needs. The progress
  // meter and the grid of start, current and target are left out for a race.
  return (
    <article className="flex flex-col gap-3 rounded-card border border-hairline px-4 py-3">
      <div className="flex h-6 items-center gap-2">
        <h3 title={goal.title ?? undefined} className="truncate font-medium">
          {goal.title}
        </h3>
        <Badge variant={goal.status === 'completed' ? 'success' : 'default'}>
          {enumLabel(t, 'goalStatus', goal.status)}
        </Badge>
        {goal.is_primary_race && <Badge variant="info">{t('clients.goals.primaryRace')}</Badge>}
        <span className="mr-auto text-2xs text-foreground-subtle">
          {goalCategoryLabel(goal.category, i18n.language)}
        </span>
        <GlyphButton
          icon="edit"
          label={t('clients.goals.edit')}
          // The goal's form takes the card's place, and with it a half typed milestone.
          disabled={!onEdit || isAddingMilestone}
          onClick={onEdit}
        />
        <DeleteButton
          label={t('clients.goals.delete')}
          title={t('clients.goals.deleteQuestion')}
          message={goal.title ?? ''}
          onDelete={onDelete}
        />
      </div>
      {isGoalConsentLocked(goal) && (
        <p className="text-foreground-muted">{t('clients.goals.consentMissing')}</p>
      )}
      {isRace ? (
        <RaceFacts goal={goal} />
      ) : (
        <GoalMeter
          label={t('clients.goals.proximity')}
          text={formatPercent(proximity.hasRange ? Math.min(100, wholePercent(proximity)) : null)}
          fraction={proximity.fraction}
        >
          {milestones.map(({ id, description, target_value }) => {
            // Null means that the milestone has no place on the meter, so it gets no mark. It is
            // compared with null because 0 is a valid position at the left end, which a plain
            // truth test would lose.
            const position = milestonePosition(proximity, goal.target_value, target_value);
            return (
              position !== null && (
                <span
                  key={id}
                  title={description ?? undefined}
                  style={{ left: `${position}%` }}
                  className="absolute -top-0.5 h-2 w-0.5 bg-foreground"
                />
              )
            );
          })}
        </GoalMeter>
      )}
      <GoalMeter
        label={t('clients.goals.time')}
        text={[remaining, formatCalendarDate(goal.deadline)].filter(Boolean).join(' · ')}
        fraction={time.fraction}
      />
      {!isRace && (
        <div className="grid grid-cols-3">
          {(['start', 'current', 'target'] as const).map((cell) => (
            <dl key={cell}>
              <dt className="text-2xs text-foreground-muted">{t(`clients.goals.trio.${cell}`)}</dt>
              <dd className={cell === 'current' ? 'figures font-semibold' : 'figures'}>
                {formatMetricValue(trio[cell], goal.unit, 1, NO_VALUE, units)}
              </dd>
            </dl>
          ))}
        </div>
      )}
      {milestonesRead.error && (
        <ErrorState
          variant="compact"
          error={milestonesRead.error}
          onRetry={() => void milestonesRead.refetch()}
        />
      )}
      <GoalMilestones
        goal={goal}
        milestones={milestones}
        isAdding={isAddingMilestone}
        setAdding={setAddingMilestone}
      />
    </article>
  );
}

/**
 * Words a race from its stored metres and seconds. Each fact is optional, and the paragraph
 * contains just those that are known, joined by dots.
 */
function RaceFacts({ goal }: { goal: Goal }) {
  const { i18n } = useTranslation();
  // A missing number becomes null. Null and 0 are both falsy, so the distance or time is left out
  // by the filter instead of reading "0 km".
  const metres = finiteOrNull(goal.race_distance_m);
  const seconds = finiteOrNull(goal.race_target_seconds);
  // 10,000 m are divided to 10 and shown as "10 km"; the limit of two decimals cuts longer
  // fractions and adds no zeros.
  const facts = [
    activityTypeLabel(goal.race_sport, catalogLanguage(i18n.language)),
    metres && `${formatUpTo(metres / 1000, 2)} km`,
    seconds && `${formatRaceTime(seconds)} h`,
  ];
  return <p className="figures text-foreground-muted">{facts.filter(Boolean).join(' · ')}</p>;
}
