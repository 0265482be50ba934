import { useMemo } from 'react';
import { useEntityPageAdvanced } from '@/hooks/use-entity';
import { whereEquals } from '@/lib/query/filters';
import type { Id } from '@/lib/query/keys/key';
import { useAuthStore } from '@/stores/auth-store';
import { readHealthConsentState } from '../lib/health-consent-state';

/** What a client shares with the current company. Unknown while loading and after a failure. */
export function useHealthConsent(clientId: Id) {
  const companyId = useAuthStore((auth) => auth.companyId);
  const { data, isError, isLoading, refetch } = useEntityPageAdvanced(
    'healthDataConsent',
    { filters: [whereEquals('user_id', clientId), whereEquals('company_id', companyId)] },
    { allPages: true, enabled: Boolean(clientId && companyId) },
  );
  const rows = isError ? undefined : data?.items;
  const state = useMemo(() => readHealthConsentState(rows), [rows]);
  return { state, isLoading, refetch };
}
