import { jsonRecord } from '@shared/core/json-column';
import { useClientDay } from '@/hooks/use-client-day';
import { useEntityPageAdvanced } from '@/hooks/use-entity';
import { formatWeekdayDayMonth } from '@/lib/format';
import { whereDays, whereEquals } from '@/lib/query/filters';

/**
 * Names the coming days on which an exception puts this plan, or this day of one, in another's
 * place. Undefined until they are read; without a client there are none.
 */
export function useReplacedDays(clientId: string | null | undefined, id: string) {
  const { today } = useClientDay(clientId);
  const { data } = useEntityPageAdvanced(
    'dayOverrides',
    {
      filters: [
        whereEquals('user_id', clientId ?? ''),
        whereEquals('mode', 'replace'),
        ...whereDays('override_date', today),
      ],
      orderBy: 'override_date',
    },
    { allPages: true, enabled: Boolean(clientId) },
  );
  if (!clientId) return '';
  return data?.items
    .filter(({ payload }) => Object.values(jsonRecord(payload)).includes(id))
    .map(({ override_date }) => formatWeekdayDayMonth(override_date))
    .join(', ');
}
