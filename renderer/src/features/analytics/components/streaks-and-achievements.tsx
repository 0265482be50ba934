/*
 * Shows a client's streaks as tiles and the first few achievements as a list, each with its own
 * text for when there is nothing to show. Both take a `compact` flag that trades icons or line
 * breaks for less space. Achievements arrive as a key with parameters and become text only here,
 * once the metric labels, the unit system and the exercise names are at hand.
 */
import type { Achievement, Streak } from '@shared/analytics/client-analytics';
import { useTranslation } from 'react-i18next';
import { type IconName, UIcon } from '@/components/ui/uicon';
import { useExerciseCatalogNames } from '@/features/exercises/hooks/use-exercise-catalog';
import { useMetricLabel } from '@/hooks/use-metric-label';
import { useUnitSystem } from '@/hooks/use-unit-system';
import { cn } from '@/lib/cn';
import { shortDays } from '@/lib/figures';
import { streakDays } from '../lib/figures';
import { formatAchievement } from '../lib/insight-text';
import { Muted, Tiles } from './parts';

/**
 * Taken from the front of the list without sorting, so the caller has to put the most recent ones
 * first.
 */
const MAX_ACHIEVEMENTS = 5;

/**
 * Typed as a Record over the streak types, so adding a type without an icon fails type checking.
 * The compact form doesn't draw these icons.
 */
const STREAK_ICONS: Record<Streak['type'], IconName> = {
  workout: 'dumbbell',
  'progress-tracking': 'chart-line',
  'plan-adherence': 'check-circle',
};

const ACHIEVEMENT_ICONS: Record<Achievement['type'], IconName> = {
  pr: 'trophy',
  'goal-completed': 'goal',
  streak: 'fire',
  improvement: 'trending-up',
  milestone: 'flag',
};

/**
 * Current and longest both go through `streakDays`, so the two numbers in a badge are in the same
 * measure.
 */
function StreakBadge({ streak, compact }: { streak: Streak; compact: boolean }) {
  const { t } = useTranslation();
  const { type, current, longest, isActive } = streak;
  // An ended streak is still shown, just in muted ink and, in the compact form, without the accent
  // surface.
  const ink = isActive ? 'text-accent-ink' : 'text-foreground-muted';
  return (
    <div className="flex flex-col items-center text-center">
      <p className="figures flex items-center gap-1.5 font-semibold text-base">
        {compact ? (
          <span className={cn('rounded-control px-2', ink, isActive && 'bg-accent-surface')}>
            {streakDays(current)}
          </span>
        ) : (
          <>
            <UIcon name={STREAK_ICONS[type]} className={ink} />
            {shortDays(streakDays(current))}
          </>
        )}
      </p>
      <p className="text-2xs text-foreground-muted">
        {t(`analytics.clientPage.streakType.${type}`)}
      </p>
      <p className="text-2xs text-foreground-subtle">
        {t('analytics.clientPage.streakBest', { days: shortDays(streakDays(longest)) })}
      </p>
    </div>
  );
}

export function Streaks({
  streaks,
  compact = false,
}: {
  streaks: readonly Streak[];
  compact?: boolean;
}) {
  const { t } = useTranslation();
  // Only an empty list brings up this text. Streaks that are present but inactive still get their
  // tiles.
  if (streaks.length === 0) return <Muted>{t('analytics.clientPage.noActiveStreaks')}</Muted>;
  return (
    <Tiles>
      {streaks.map((streak) => (
        <StreakBadge key={streak.type} streak={streak} compact={compact} />
      ))}
    </Tiles>
  );
}

interface AchievementsProps {
  achievements: readonly Achievement[];
  compact?: boolean;
}

/**
 * The hooks come first and the check for an empty list after them, since React needs the same
 * hooks to run on each render.
 */
export function Achievements({ achievements, compact = false }: AchievementsProps) {
  const { t } = useTranslation();
  const metricLabel = useMetricLabel();
  const unitSystem = useUnitSystem();
  // Cut before the names are looked up, so an achievement that isn't drawn causes no lookup.
  const latest = achievements.slice(0, MAX_ACHIEVEMENTS);
  // Only personal records refer to an exercise. The others pass null, which keeps one entry per
  // achievement in the list given to the hook.
  const exerciseNames = useExerciseCatalogNames(
    latest.map(({ key, params }) => (key === 'personalRecord' ? params.exerciseId : null)),
  );
  if (achievements.length === 0) return <Muted>{t('analytics.clientPage.noAchievements')}</Muted>;
  return (
    <ul className="flex flex-col gap-2">
      {latest.map((achievement) => {
        const { type } = achievement;
        // Title and description are worked out on each render, so they follow a change of language
        // or units and pick up exercise names once those have loaded.
        const { title, description } = formatAchievement(achievement, t, {
          metricLabel,
          unitSystem,
          exerciseNames,
        });
        // The compact form swaps the icon for completed goals alone; the other types keep theirs.
        const icon =
          compact && type === 'goal-completed' ? 'check-circle' : ACHIEVEMENT_ICONS[type];
        // The whole achievement as text is the key, so two entries have to differ in at least one
        // field.
        return (
          <li key={JSON.stringify(achievement)} className="flex gap-2">
            <UIcon name={icon} size={14} className="mt-0.75 shrink-0 text-accent-ink" />
            <div className={cn('min-w-0', compact && 'flex gap-2')}>
              <p className="shrink-0 font-medium">{title}</p>
              <p title={description} className="truncate text-foreground-muted">
                {description}
              </p>
            </div>
          </li>
        );
      })}
    </ul>
  );
}
