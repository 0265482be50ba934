/*
 * Renders one goal of a contract with its badges, readings, deadline and progress bar. The
 * readings are converted to the user's unit system before they are put into the texts. A goal
 * locked for lack of consent shows neither range nor bar, only its target in a warning colour. The
 * same goes without the warning for a goal whose readings are all zero or missing.
 */
import { goalReadings, isGoalConsentLocked, proximityOf } from '@shared/goals/progress';
import type { TableRow } from '@shared/sdk/table-row';
import { useTranslation } from 'react-i18next';
import { DeleteButton } from '@/components/delete-button';
import { Badge } from '@/components/ui';
import { ProgressBar } from '@/components/ui/progress-bar';
import { useUnitSystem } from '@/hooks/use-unit-system';
import { formatCalendarDate, formatUpTo, NO_VALUE, unitScale } from '@/lib/format';
import { goalCategoryLabel } from '@/lib/goal-category';

export function GoalRow({
  goal,
  onDetach,
}: {
  goal: TableRow<'client_goals'>;
  /**
   * Undefined hides the remove button.
   */
  onDetach: (() => Promise<unknown>) | undefined;
}) {
  const { t, i18n } = useTranslation();
  const { title, category, deadline } = goal;
  const { start, current, target } = goalReadings(goal);
  const isLocked = isGoalConsentLocked(goal);
  const isCompleted = goal.status === 'completed';
  // A race has none, and a goal that nobody measures keeps the zeros it was created with.
  const hasFigures = !isLocked && Boolean(start || current || target);
  const unit = unitScale(goal.unit, useUnitSystem());
  // Only null becomes the placeholder; a reading of 0 is a real value and is formatted like any
  // other.
  const shown = (value: number | null) =>
    value === null ? NO_VALUE : formatUpTo(unit.toShown(value), unit.decimals);
  // The locked text uses these values too, which is why they are prepared even when `hasFigures`
  // is false.
  const values = {
    start: shown(start),
    value: shown(current),
    target: shown(target),
    unit: unit.label,
  };
  // Conditions that don't hold leave false or an empty value behind, and the filter drops these so
  // that no stray separators appear. A goal with only a deadline yields just that one fact.
  const facts = [
    hasFigures && t('contracts.detail.goalRange', values),
    hasFigures && current !== null && t('contracts.detail.currently', values),
    deadline && t('contracts.detail.goalDeadline', { date: formatCalendarDate(deadline) }),
  ].filter(Boolean);
  // The bar expects a percentage while the proximity is a fraction, so 0.4 is passed as 40.
  return (
    <li className="flex flex-col gap-1 border-hairline border-b py-3">
      <div className="flex items-center gap-2">
        <h3 className="truncate font-medium">{title}</h3>
        {category && <Badge>{goalCategoryLabel(category, i18n.language)}</Badge>}
        {isCompleted && <Badge variant="success">{t('contracts.detail.completed')}</Badge>}
        {isLocked && <Badge variant="warning">{t('clients.goals.consent.badge')}</Badge>}
        {onDetach && (
          <span className="ml-auto flex">
            <DeleteButton
              name={title ?? ''}
              label={t('contracts.detail.detachGoal')}
              message={t('contracts.detail.detachMessage')}
              confirmLabel={t('common.remove')}
              onDelete={onDetach}
            />
          </span>
        )}
      </div>
      <p className="figures text-foreground-muted">
        {isLocked && (
          <span className="mr-3 text-warning-ink">
            {t('contracts.detail.lockedTarget', values)}
          </span>
        )}
        {facts.join(' · ')}
      </p>
      {hasFigures && (
        <ProgressBar
          aria-label={title ?? ''}
          tone={isCompleted ? 'success' : 'accent'}
          percent={proximityOf(goal).fraction * 100}
        />
      )}
    </li>
  );
}
