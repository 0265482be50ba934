import { replacementId } from '@shared/contracts/day-overrides';
import { textOrNull } from '@shared/core/guards';
import { formOnDay } from '@shared/days/past-rows';
import { useClientDay } from '@/hooks/use-client-day';
import { useEntityDetail, useEntityPageAdvanced } from '@/hooks/use-entity';
import { whereFormOf } from '@/lib/query/filters';
import type { DayOverrideView } from '../lib/day-override-view';
import { runsOn } from '../lib/replace-payload';

const REPLACEMENTS = {
  workout: 'workouts',
  nutrition: 'nutritionPlans',
  supplement: 'supplementPlans',
  survey: 'surveys',
} as const;

/** What an exception makes of its day: what was to replace the plan may be deleted, or not run then. */
export function useOverrideState(override: DayOverrideView | null) {
  const feature = override?.feature ?? 'workout';
  const replacement = (override && replacementId(override, feature)) ?? '';
  const { data } = useEntityPageAdvanced(
    REPLACEMENTS[feature],
    { filters: [whereFormOf(replacement)], withPast: true },
    { enabled: replacement !== '' },
  );
  // A plan that is deleted leaves its workouts behind.
  const planId = replacement && textOrNull(override?.payload?.workout_plan_id);
  const { data: plan } = useEntityDetail('workoutPlans', planId);
  const { timezone } = useClientDay(override?.userId);
  if (!override) return null;
  const { mode, payload, overrideDate: day } = override;
  const form = data && formOnDay(data.items, replacement, day);
  if (plan === null || (data && !(form && runsOn(feature, form, day, timezone)))) return 'gone';
  // Adjusting a day's sets stores an exception of mode "note", with or without one.
  return mode === 'note' && payload?.workout_prescriptions ? 'adjusted' : mode;
}
