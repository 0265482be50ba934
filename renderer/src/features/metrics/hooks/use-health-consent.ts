/*
 * Loads the consent rows between one client and the current company and condenses the answered
 * ones into one state. Without a client or company the query stays disabled and the state is built
 * from undefined.
 */
import { isAnsweredConsent } from '@shared/sdk/health-consent';
import { useMemo } from 'react';
import { useCompanyId } from '@/hooks/use-company-id';
import { useEntityPageAdvanced } from '@/hooks/use-entity';
import { whereEquals } from '@/lib/query/filters';
import type { Id } from '@/lib/query/keys/key';
import { readHealthConsentState } from '../lib/health-consent-state';

/** What a client shares with the current company. Unknown while loading and after a failure. */
export function useHealthConsent(clientId: Id) {
  const companyId = useCompanyId();
  const { data, isError, isLoading, refetch } = useEntityPageAdvanced(
    'healthDataConsent',
    { filters: [whereEquals('user_id', clientId), whereEquals('company_id', companyId)] },
    { allPages: true, enabled: Boolean(clientId && companyId) },
  );
  // Rows kept from an earlier read are dropped on an error, since consent may have been withdrawn
  // meanwhile. Undefined means not known, where an empty list would mean that nothing was
  // answered.
  const rows = isError ? undefined : data?.items;
  const state = useMemo(() => readHealthConsentState(rows?.filter(isAnsweredConsent)), [rows]);
  return { state, isLoading, refetch };
}
