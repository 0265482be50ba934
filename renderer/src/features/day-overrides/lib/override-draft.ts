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
