import { consentCategoryOf } from '@shared/metrics/catalogue';

export interface TemplateGoalConsent<Seed> {
  readonly locked: readonly Seed[];
  /** The client's consent is not known yet, so an empty `locked` means nothing. */
  readonly unknown: boolean;
}

/** Which goals the server will create locked. Its response only counts them, so this asks first. */
export function templateGoalConsent<Seed extends { readonly metric_key: string }>(
  seeds: readonly Seed[],
  { loaded, granted }: { readonly loaded: boolean; readonly granted: ReadonlySet<unknown> },
): TemplateGoalConsent<Seed> {
  const gated = seeds.filter((seed) => consentCategoryOf(seed.metric_key));
  if (!loaded) return { locked: [], unknown: gated.length > 0 };
  return {
    locked: gated.filter((seed) => !granted.has(consentCategoryOf(seed.metric_key))),
    unknown: false,
  };
}
