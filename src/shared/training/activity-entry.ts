/** An activity is a workout entry without an exercise; its sets are intervals. */

import type { UnknownRecord } from '../core/guards';
import { jsonList } from '../core/json-column';
import { activityMetricKeys, activityTypeLabel, canonicalActivityType } from './activity-catalogue';
import type { ExercisePrescription } from './prescription';

export type EntryKind = 'exercise' | 'activity';

export const DEFAULT_ACTIVITY_DURATION_SECONDS = 1800;

export const normalizeEntryKind = (value: unknown): EntryKind =>
  value === 'activity' ? 'activity' : 'exercise';

export const defaultActivityPrescription = (): ExercisePrescription => ({
  sets: [{ duration: DEFAULT_ACTIVITY_DURATION_SECONDS }],
});

export const isSteadyState = (rowCount: number): boolean => rowCount <= 1;

/** The name is English, because the snapshot is shared with whoever reads the session. */
export function activityEntrySnapshot(activityType: string) {
  const key = canonicalActivityType(activityType);
  return { kind: 'activity', activity_type: key, name: activityTypeLabel(key, 'en') } as const;
}

/** The keys make the inputs of an added interval appear. Rest has a column of its own. */
export const activityIntervalPlannedMetrics = (
  activityType: string | null | undefined,
): Record<string, null> =>
  Object.fromEntries(
    activityMetricKeys(activityType)
      .filter((key) => key !== 'rest')
      .map((key) => [key, null]),
  );

/** Among those that the client may choose, another activity takes the planned one's place. */
export function withActivityChoice(
  prescription: UnknownRecord,
  planned: unknown,
  activityType: unknown,
): UnknownRecord {
  const choices = jsonList(prescription.activity_choices);
  if (!choices.includes(planned) || choices.includes(activityType)) return prescription;
  const activity_choices = choices.map((choice) => (choice === planned ? activityType : choice));
  return { ...prescription, activity_choices };
}
