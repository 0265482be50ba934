import { addDays } from '@shared/days/civil-day';
import { useTranslation } from 'react-i18next';
import { useLocalToday } from '@/hooks/use-client-day';
import { isWholeDay } from '@/lib/editors/unreadable-entry';

/** All planned days since then count as missed, with a warning at the client. */
const LONG_PAST_DAYS = 30;

/** For the first day of a plan or holiday: at New Year, many type the old one. */
export function useLongPastHint(day: string): string | false {
  const { t } = useTranslation();
  const earliest = addDays(useLocalToday(), -LONG_PAST_DAYS);
  return isWholeDay(day) && day < earliest && t('clients.planList.longPast');
}
