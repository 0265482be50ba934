/*
 * Reads period figures for the calendar: summaries for the weeks of a grid, and the days of a
 * contract's chosen timeframe. Both depend on other hooks for the client's day or selection and
 * return nothing usable until those allow a query.
 */
import { addDays, earlierDay, isoMonday } from '@shared/days/civil-day';
import { useClientPeriodGroups } from '@/features/cockpit/hooks/use-client-activity';
import { useClientDay } from '@/hooks/use-client-day';
import { useClientTimeframe } from '@/hooks/use-client-timeframe';
import { useIpcQuery } from '@/hooks/use-ipc-query';
import { ipc } from '@/lib/ipc';
import { queryKeys } from '@/lib/query/keys';
import { useTimeframeStore } from '@/stores/timeframe-store';
import type { DayRange } from '../lib/calendar-reads';

/** The whole weeks that the range touches, as far as they have happened. */
export function useCalendarWeekSummaries(clientId: string, range: DayRange) {
  const { today } = useClientDay(clientId);
  // For a range from 2026-08-05 to 2026-08-12 and today 2026-08-11, this asks for 2026-08-03 to
  // 2026-08-11: back to Monday, then cut at today.
  const [from, to] = [isoMonday(range.from), earlierDay(addDays(isoMonday(range.to), 6), today)];
  const request = { period: { type: 'custom', from, to }, granularity: 'week' } as const;
  // `today` is part of the key but not of the request, so a new day reads afresh. If every week
  // lies ahead, `to` falls before `from` and the query stays off.
  return useIpcQuery(
    queryKeys.clientActivity.periodGroups(clientId, null, { ...request, today }),
    () => ipc.clientActivity.periodGroups({ clientUserId: clientId, ...request }),
    { enabled: from <= to },
  );
}

/** The contract's timeframe, but only once a trainer has chosen one. */
export function useChosenWindow(clientId: string, contractId: string | null) {
  const isChosen = useTimeframeStore(({ byContract }) => Boolean(byContract[contractId ?? '']));
  const { selection } = useClientTimeframe(contractId, null);
  const window = useClientPeriodGroups(clientId, isChosen ? contractId : null, selection).data
    ?.window;
  return window && window.length > 0 ? window : undefined;
}
