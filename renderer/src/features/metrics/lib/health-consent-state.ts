/**
 * An empty category can mean "not shared" or "nothing recorded", and the rows alone can't tell
 * which. Every empty region of health data asks here what to say.
 */
import type { SharingCategory } from '@shared/sdk/health-consent';

export interface HealthConsentState {
  readonly granted: ReadonlySet<string>;
  /** What the client has taken back and not granted again. */
  readonly withdrawn: ReadonlySet<string>;
  readonly loaded: boolean;
}

export type ConsentVerdict = 'shared' | 'notShared' | 'unknown';

interface ConsentRow {
  readonly category?: string | null;
  readonly revoked_at?: string | null;
}

export const UNKNOWN_HEALTH_CONSENT: HealthConsentState = {
  granted: new Set(),
  withdrawn: new Set(),
  loaded: false,
};

/** Pass no rows while the query is pending or has failed; an empty list denies everything. */
export function readHealthConsentState(
  rows: readonly ConsentRow[] | null | undefined,
): HealthConsentState {
  if (!rows) return UNKNOWN_HEALTH_CONSENT;
  const categories = (from: readonly ConsentRow[]) =>
    from.flatMap(({ category }) => category || []);
  const granted = new Set(categories(rows.filter(({ revoked_at }) => !revoked_at)));
  const withdrawn = categories(rows).filter((category) => !granted.has(category));
  return { granted, withdrawn: new Set(withdrawn), loaded: true };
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

/** Photos have a consent of their own, too. Only its withdrawal says anything: few ever give it. */
export const photoVerdict = (state: HealthConsentState): ConsentVerdict =>
  state.withdrawn.has('media_body') ? 'notShared' : consentVerdict(state, 'body');

export const emptyStateKeyFor = <Key extends string>(verdict: ConsentVerdict, noneRecorded: Key) =>
  verdict === 'shared' ? noneRecorded : (`health.consent.${verdict}Body` as const);
