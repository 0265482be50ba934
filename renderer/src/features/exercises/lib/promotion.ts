/** The server makes a private exercise the company's, for good, once it reaches a client's plan. */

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

/** A computer that can't remember asks every time. */
function withStorage<T>(access: (storage: Storage) => T): T | undefined {
  try {
    return access(localStorage);
  } catch {
    return undefined;
  }
}

export const isPromotionPromptDismissed = (): boolean =>
  withStorage((storage) => storage.getItem(EXERCISE_PROMOTION_DISMISSED_KEY)) === '1';

export const setPromotionPromptDismissed = (): void =>
  withStorage((storage) => storage.setItem(EXERCISE_PROMOTION_DISMISSED_KEY, '1'));

export const clearPromotionPromptDismissed = (): void =>
  withStorage((storage) => storage.removeItem(EXERCISE_PROMOTION_DISMISSED_KEY));
