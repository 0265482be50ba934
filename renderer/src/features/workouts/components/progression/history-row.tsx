/*
 * Shows one entry of the progression history: its day, what changed and why. A suggestion that can
 * still be decided on gets buttons to accept or dismiss it, any other entry a badge that says how
 * it ended. Which of the two applies is worked out from the entry and from the sets as they are
 * now, so changing the sets can take the buttons away. The row stores nothing and leaves the
 * decision to onReview.
 */
import {
  isOutdatedSuggestion,
  isPendingSuggestion,
  type ProgressionHistoryView,
} from '@shared/training/progression-suggestion';
import type { SetPrescription } from '@shared/training/set-prescription';
import { useTranslation } from 'react-i18next';
import { Badge, Button } from '@/components/ui';
import { pressedOnce } from '@/components/ui/remove-button';
import { useUnitSystem } from '@/hooks/use-unit-system';
import { cn } from '@/lib/cn';
import { formatPastDay } from '@/lib/format';
import {
  describeHoldReason,
  describeProgression,
  hasStructuredHoldReason,
  type ReviewAction,
} from '../../lib/progression-history';

interface HistoryRowProps {
  view: ProgressionHistoryView;
  /** As they are prescribed now. */
  sets: readonly SetPrescription[];
  loadUnit: string | null | undefined;
  /**
   * Disables both buttons, so that no second decision is sent while one is under way.
   */
  isReviewing: boolean;
  onReview: (action: ReviewAction) => void;
}

export function HistoryRow({ view, sets, loadUnit, isReviewing, onReview }: HistoryRowProps) {
  const { t } = useTranslation();
  const system = useUnitSystem();
  const isSuggestion = isPendingSuggestion(view);
  // Asked only for suggestions that are still open, so an entry that has been decided on is never
  // called outdated because the sets have changed since.
  const isOutdated = isSuggestion && isOutdatedSuggestion(view, sets);
  const isPending = isSuggestion && !isOutdated;
  // An open suggestion would get 'dismissed' here, too, but its outcome isn't shown: the badge is
  // only in the branch for entries that aren't pending.
  const unapplied = isOutdated ? 'outdated' : 'dismissed';
  // Having been accepted counts before anything else.
  const outcome = view.wasAccepted ? 'applied' : unapplied;
  // The free text of the reasoning is shown only if the entry has no structured reason, or the
  // same reason could stand there twice.
  const hold = describeHoldReason(view, t);
  return (
    <li
      className={cn(
        'flex min-h-8 items-center gap-2 rounded-control px-2 py-1',
        isPending && 'bg-surface-2',
      )}
    >
      <span className="figures w-14 shrink-0 self-start text-2xs text-foreground-subtle leading-5">
        {view.date && formatPastDay(view.date)}
      </span>
      <div className="min-w-0 flex-1">
        <p className={cn(!view.wasAccepted && 'text-foreground-muted')}>
          {describeProgression(view, t, system, loadUnit)}
        </p>
        {hold && <p className="text-2xs text-foreground-muted">{hold}</p>}
        {view.reasoning && !hasStructuredHoldReason(view) && (
          <p className="text-2xs text-foreground-subtle italic">{view.reasoning}</p>
        )}
      </div>
      {isPending ? (
        <>
          <Badge variant="warning">{t('workouts.progressionRules.suggestion')}</Badge>
          <Button
            ref={pressedOnce}
            size="sm"
            title={t('workouts.progressionRules.applyThisSuggestion')}
            disabled={isReviewing}
            onClick={() => onReview('accept')}
          >
            {isReviewing ? '…' : t('workouts.progressionRules.accept')}
          </Button>
          <Button
            ref={pressedOnce}
            variant="ghost"
            size="sm"
            title={t('workouts.progressionRules.dismissSuggestion')}
            disabled={isReviewing}
            onClick={() => onReview('dismiss')}
          >
            {t('workouts.progressionRules.dismiss')}
          </Button>
        </>
      ) : (
        <>
          {view.wasAutomatic && <Badge variant="info">{t('workouts.progressionRules.auto')}</Badge>}
          <Badge variant={view.wasAccepted ? 'success' : 'default'}>
            {t(`workouts.progressionRules.${outcome}`)}
          </Badge>
        </>
      )}
    </li>
  );
}
