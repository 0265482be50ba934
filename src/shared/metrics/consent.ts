import { activeContracts, type ContractFields } from '../contracts/contract-life';
import { isLiveConsent, type SharingCategory } from '../sdk/health-consent';
import { isCoachingDomainMetricKey, isKnownNonHealthMetricKey } from './keys';

/** Source type of values that were taken from the answers of a questionnaire. */
const METRIC_SURVEY_SOURCE_TYPE = 'survey';

/** Viewer roles that see the company's health values without a grant. */
const METRIC_CONSENT_EXEMPT_ROLES: ReadonlySet<string> = new Set(['owner']);

export interface MetricConsentRequest {
  readonly metricKey: string;
  readonly category: SharingCategory | null;
  /** The viewer is the client whose metric it is. */
  readonly viewerIsSubject: boolean;
  readonly viewerRole: string | null;
  readonly companyId: string | null;
  /** The client's consent rows of the category for the company. */
  readonly rows: readonly {
    readonly category: string;
    readonly granted_at?: string | null;
    readonly revoked_at?: string | null;
  }[];
  readonly sourceType?: string | null;
}

export interface MetricConsentDecision {
  readonly verdict: 'shared' | 'notShared' | 'notApplicable' | 'unknown';
  /** Whether the viewer may see the values. Null can't tell, which counts as no. */
  readonly entitled: boolean | null;
}

export function resolveMetricConsent(request: MetricConsentRequest): MetricConsentDecision {
  const { metricKey, category, viewerIsSubject, viewerRole, companyId, rows, sourceType } = request;
  const isExempt = viewerRole !== null && METRIC_CONSENT_EXEMPT_ROLES.has(viewerRole);
  if (category === null) {
    const isNoHealthData =
      isKnownNonHealthMetricKey(metricKey) ||
      isCoachingDomainMetricKey(metricKey) ||
      sourceType === METRIC_SURVEY_SOURCE_TYPE;
    return viewerIsSubject || isExempt || isNoHealthData
      ? { verdict: 'notApplicable', entitled: true }
      : { verdict: 'unknown', entitled: null };
  }
  if (viewerIsSubject) return { verdict: 'shared', entitled: true };
  if (!companyId) return { verdict: 'unknown', entitled: isExempt ? true : null };
  const isShared = rows.some((row) => row.category === category && isLiveConsent(row));
  return isShared
    ? { verdict: 'shared', entitled: true }
    : { verdict: 'notShared', entitled: isExempt };
}

/** Height and weight need the client's consent and an active contract. */
export const showsBody = (granted: boolean, contracts: readonly ContractFields[], today: string) =>
  granted && activeContracts(contracts, today).length > 0;
