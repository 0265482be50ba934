import { useTranslation } from 'react-i18next';
import { Button } from '@/components/ui';
import { FOCUS_RANKS, type FocusRank } from '../../lib/metric-focus';

export interface FocusControlProps {
  rank: FocusRank | null;
  isTracked: boolean;
  /** Why no rank can be changed right now. */
  lockedReason: string | null;
  onChange: (rank: FocusRank | null) => void;
}

/** A held rank can always be cleared, also on a metric that is no longer tracked. */
export function FocusControl({ rank, isTracked, lockedReason, onChange }: FocusControlProps) {
  const { t } = useTranslation();
  return (
    <fieldset aria-label={t('clients.progress.focus.label')} className="flex justify-center gap-1">
      {FOCUS_RANKS.map((each) => {
        const isActive = each === rank;
        const action = isTracked ? 'set' : 'needsTracking';
        const hint = t(`clients.progress.focus.${isActive ? 'clear' : action}`, { rank: each });
        return (
          // A disabled button shows no tooltip of its own.
          <span key={each} title={lockedReason ?? hint}>
            <Button
              size="sm"
              variant={isActive ? 'primary' : 'ghost'}
              className="figures w-7"
              aria-pressed={isActive}
              disabled={lockedReason !== null || !(isTracked || isActive)}
              onClick={() => onChange(isActive ? null : each)}
            >
              {each}
            </Button>
          </span>
        );
      })}
    </fieldset>
  );
}
