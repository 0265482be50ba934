/**
 * Decides from scroll positions whether a list is at its bottom and whether to load older
 * messages. Nothing is remembered here, so the caller must pass reachedBottom from one decision
 * into the next.
 */
export interface ScrollMetrics {
  readonly scrollTop: number;
  readonly scrollHeight: number;
  readonly clientHeight: number;
}

export interface ScrollEventDecision {
  readonly reachedBottom: boolean;
  /** Null leaves it unchanged. */
  readonly setIsNearBottom: boolean | null;
  readonly loadOlder: boolean;
}

/**
 * With a scrollHeight of 1000, a clientHeight of 600 and a scrollTop of 300, the distance is 100
 * and still counts as the bottom.
 */
const AT_BOTTOM_THRESHOLD = 120;
const LOAD_OLDER_THRESHOLD = 80;

export const distanceFromBottom = ({ scrollHeight, scrollTop, clientHeight }: ScrollMetrics) =>
  scrollHeight - scrollTop - clientHeight;

export const isAtBottom = (metrics: ScrollMetrics) =>
  distanceFromBottom(metrics) < AT_BOTTOM_THRESHOLD;

/** Until the bottom has been reached once, scroll events come from layout, not from the user. */
export function decideOnScroll(
  metrics: ScrollMetrics,
  reachedBottom: boolean,
  canLoadOlder: boolean,
): ScrollEventDecision {
  const atBottom = isAtBottom(metrics);
  if (!reachedBottom && !atBottom)
    return { reachedBottom, setIsNearBottom: null, loadOlder: false };
  // A short list can be at its bottom and near its top at once, and then loads older messages too.
  const loadOlder = canLoadOlder && metrics.scrollTop < LOAD_OLDER_THRESHOLD;
  return { reachedBottom: true, setIsNearBottom: atBottom, loadOlder };
}
