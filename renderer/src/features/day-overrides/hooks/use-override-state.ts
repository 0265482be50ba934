import { replacementId } from '@shared/contracts/day-overrides';
import { useEntityDetail } from '@/hooks/use-entity';
import type { DayOverrideView } from '../lib/day-override-view';

const REPLACEMENTS = {
  workout: 'workouts',
  nutrition: 'nutritionPlans',
  supplement: 'supplementPlans',
  survey: 'surveys',
} as const;

/** What an exception makes of its day: what was to replace the plan may have been deleted since. */
export function useOverrideState(override: DayOverrideView | null) {
  const feature = override?.feature ?? 'workout';
  const replacement = override && replacementId(override, feature);
  const { data } = useEntityDetail(REPLACEMENTS[feature], replacement);
  if (!override) return null;
  if (replacement && data === null) return 'gone';
  const { mode, note, payload } = override;
  // Adjusting a day's sets stores an exception of mode "note" that has none.
  return mode === 'note' && !note && payload?.workout_prescriptions ? 'adjusted' : mode;
}
