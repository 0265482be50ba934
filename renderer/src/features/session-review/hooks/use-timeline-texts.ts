/*
 * Writes the title of whatever is inspected on the timeline, in the reader's language. `kind`
 * decides which target is present and so which text and numbers are used.
 */
import { useTranslation } from 'react-i18next';
import { formatRest } from '../lib/session-detail-format';
import type {
  TimelineRestSpan,
  TimelineSetMark,
  TimelineTransitionSpan,
} from '../lib/timeline-model';

/** What is under the pointer or has the focus. */
export type Inspected =
  | { readonly kind: 'set'; readonly target: TimelineSetMark }
  | { readonly kind: 'rest'; readonly target: TimelineRestSpan }
  | { readonly kind: 'transition'; readonly target: TimelineTransitionSpan };

export function useTimelineTexts() {
  const { t } = useTranslation();
  // An empty label gets the fallback too, which `??` would let through.
  const named = (label: string) => label || t('clients.sessionDetail.unnamedExercise');
  function titleOf({ kind, target }: Inspected): string {
    if (kind === 'set') {
      return t('clients.sessionDetail.timeline.setInspect', { number: target.set.set_number });
    }
    // Sets have returned by now, so the target has a length: 45 seconds read "45s", 150 read
    // "2:30".
    const duration = formatRest(target.seconds);
    return kind === 'rest'
      ? t('clients.sessionDetail.timeline.restInspect', { number: target.set.set_number, duration })
      : t('clients.sessionDetail.timeline.transitionInspect', {
          from: named(target.fromLabel),
          to: named(target.toLabel),
          duration,
        });
  }
  return { named, titleOf };
}
