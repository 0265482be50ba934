/*
 * Shows the running rest between sets with its remaining time, a shrinking bar and a button to end
 * it. The parent starts it by calling startRest on the ref.
 */
import { type Ref, useImperativeHandle } from 'react';
import { useTranslation } from 'react-i18next';
import { GlyphButton } from '@/components/ui/glyph-button';
import { useRestTimer } from '../hooks/use-rest-timer';
import { formatDuration } from '../lib/session-format';

export interface RestControl {
  startRest(seconds: number): void;
}

/** Started through its ref, so that its ticks redraw nothing else of the page. */
export function RestCountdown({ ref }: { ref: Ref<RestControl> }) {
  const { t } = useTranslation();
  const { isResting, restRemaining, restProgress, startRest, cancelRest } = useRestTimer();
  // This must come before the early return: the ref has to work while no rest is running and
  // nothing is drawn.
  useImperativeHandle(ref, () => ({ startRest }));
  if (!isResting) return null;
  // The bar shows what is left: a progress of 0.25 gives a width of 75%.
  const label = t('workouts.session.rest');
  return (
    <div className="flex items-center gap-1">
      <div role="timer" aria-label={label}>
        <p className="text-2xs text-foreground-muted">{label}</p>
        <p className="figures font-semibold text-base">{formatDuration(restRemaining)}</p>
        <div className="-mb-0.5 h-0.5 bg-info" style={{ width: `${100 * (1 - restProgress)}%` }} />
      </div>
      <GlyphButton icon="close" label={t('workouts.session.endRest')} onClick={cancelRest} />
    </div>
  );
}
