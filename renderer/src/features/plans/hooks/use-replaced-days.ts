import { namesOneOf } from '@shared/contracts/day-overrides';
import { useClientDay } from '@/hooks/use-client-day';
import { useEntityPageAdvanced } from '@/hooks/use-entity';
import { calendarDatePart, formatWeekdayDayMonth } from '@/lib/format';
import { whereDays, whereEquals } from '@/lib/query/filters';

/**
 * Names the coming days with an exception that puts this plan, or one of these days of it, in another's place,
 * or changes its sets. Undefined until they are read; without a client there are none.
 */
export function useReplacedDays(clientId: string | null | undefined, ...ids: string[]) {
  const { today } = useClientDay(clientId);
  const { data } = useEntityPageAdvanced(
    'dayOverrides',
    {
      filters: [whereEquals('user_id', clientId ?? ''), ...whereDays('override_date', today)],
      orderBy: 'override_date',
      orderDir: 'ASC',
    },
    { allPages: true, enabled: Boolean(clientId) },
  );
  if (!clientId) return '';
  return data?.items
    .filter((exception) => namesOneOf(exception, ids))
    .map(({ override_date }) => formatWeekdayDayMonth(calendarDatePart(override_date)))
    .join(', ');
}
