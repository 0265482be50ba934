/** The server makes a private exercise the company's, for good, once it reaches a client's plan. */
import { forgetPreference, readPreference, writePreference } from '@/lib/preferences';

/** A new wording of the consequence needs a new key: the old consent doesn't cover it. */
export const EXERCISE_PROMOTION_DISMISSED_KEY = 'exercise_promotion_prompt_dismissed_v1';

/** Only the viewer's own exercises are promoted. While the viewer is unknown, asking is safer. */
export const shouldAskPromotion = (
  ownerUserId: string | null | undefined,
  viewerUserId: string | null | undefined,
  dismissed: boolean,
): boolean => !dismissed && !!ownerUserId && (!viewerUserId || ownerUserId === viewerUserId);

export function promotionBodyKey(viaTemplate: boolean, templateRelease = false) {
  if (templateRelease) return 'programStudio.promotionRelease';
  return viaTemplate ? 'workouts.promotion.templateBody' : 'workouts.promotion.body';
}

export const isPromotionPromptDismissed = (): boolean =>
  readPreference(EXERCISE_PROMOTION_DISMISSED_KEY) === '1';

export const setPromotionPromptDismissed = (): void =>
  writePreference(EXERCISE_PROMOTION_DISMISSED_KEY, '1');

export const clearPromotionPromptDismissed = (): void =>
  forgetPreference(EXERCISE_PROMOTION_DISMISSED_KEY);
