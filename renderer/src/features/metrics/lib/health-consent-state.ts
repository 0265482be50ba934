/**
 * An empty category can mean "not shared" or "nothing recorded", and the rows alone can't tell
 * which. Every empty region of health data asks here what to say.
 */
import type { SharingCategory } from '@shared/health/health-consent';

export interface HealthConsentState {
  readonly granted: ReadonlySet<string>;
  readonly loaded: boolean;
}

export type ConsentVerdict = 'shared' | 'notShared' | 'unknown';

interface ConsentRow {
  readonly category?: string | null;
  readonly revoked_at?: string | null;
}

export const UNKNOWN_HEALTH_CONSENT: HealthConsentState = { granted: new Set(), loaded: false };

/** Pass no rows while the query is pending or has failed; an empty list denies everything. */
export function readHealthConsentState(
  rows: readonly ConsentRow[] | null | undefined,
): HealthConsentState {
  if (!rows) return UNKNOWN_HEALTH_CONSENT;
  const live = rows.flatMap(({ category, revoked_at }) =>
    category && !revoked_at ? category : [],
  );
  return { granted: new Set(live), loaded: true };
}

export const withheldCategories = (
  { granted, loaded }: HealthConsentState,
  categories: readonly SharingCategory[],
): SharingCategory[] => (loaded ? categories.filter((category) => !granted.has(category)) : []);

export function consentVerdictForAll(
  state: HealthConsentState,
  categories: readonly SharingCategory[],
): ConsentVerdict {
  if (!state.loaded) return 'unknown';
  return withheldCategories(state, categories).length === 0 ? 'shared' : 'notShared';
}

export const consentVerdict = (state: HealthConsentState, category: SharingCategory) =>
  consentVerdictForAll(state, [category]);

export const emptyStateKeyFor = <Key extends string>(verdict: ConsentVerdict, noneRecorded: Key) =>
  verdict === 'shared' ? noneRecorded : (`health.consent.${verdict}Body` as const);
