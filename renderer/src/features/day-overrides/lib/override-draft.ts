import type { DayOverrideMode } from '@shared/contracts/day-overrides';
import { canonicalJson } from '@shared/core/canonical-json';
import type { UnknownRecord } from '@shared/core/guards';

export interface OverrideDraft {
  readonly mode: DayOverrideMode;
  readonly note: string | null;
  readonly payload: UnknownRecord | null;
}

/** The order of its keys never makes a draft dirty. */
export const stableSnapshot = (value: unknown): string => canonicalJson(value) ?? '';

/** A write replaces the whole payload, so the day's adjusted targets have to travel with it. */
export function payloadToSave(draft: OverrideDraft, stored: UnknownRecord | null | undefined) {
  const replacement = draft.mode === 'replace' ? draft.payload : null;
  const targets = stored?.workout_prescriptions;
  return targets ? { ...replacement, workout_prescriptions: targets } : replacement;
}
