import type { ClientCalendar } from '@shared/contracts/client-calendar';
import { contractTerms } from '@shared/contracts/contract-life';
import { useMemo } from 'react';
import type { Id } from '@/lib/query/keys/key';
import { combineReads } from '@/lib/query/read-state';
import { useClientContracts } from './use-client-contracts';
import { useClientDay } from './use-client-day';
import { useUnknownDays } from './use-unknown-days';

export function useCalendarOf(clientId: Id) {
  const contracts = useClientContracts(clientId);
  const { today } = useClientDay(clientId);
  const unknownDays = useUnknownDays(clientId);
  const calendar = useMemo(
    (): ClientCalendar => ({ terms: contractTerms(contracts.data ?? [], today), unknownDays }),
    [contracts.data, today, unknownDays],
  );
  return { calendar, ...combineReads(contracts) };
}
