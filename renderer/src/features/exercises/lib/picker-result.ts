export interface ExercisePickerResult {
  readonly exerciseId: string;
  readonly exerciseName: string;
  /** It was created in the picker just now. */
  readonly isCustom: boolean;
  /** Also null where the pick doesn't know it: leave the question to `usePromotionGate`. */
  readonly ownerUserId: string | null;
}
