/*
 * Chooses between two empty states for a client's days: the caller's own, or a notice with the
 * date since which nothing was fetched.
 */
import { useTranslation } from 'react-i18next';
import { EmptyState } from '@/components/ui/empty-state';
import type { NoticeStateProps } from '@/components/ui/notice-state';
import { useUnfetchedSince } from '@/hooks/use-unknown-days';
import { formatCalendarDate } from '@/lib/format';

interface NoRecordsProps extends NoticeStateProps {
  clientId: string;
  from: string;
  /**
   * Left out, the span is the single day `from`.
   */
  to?: string;
}

/** Says that a client logged nothing on these days, or that the server wasn't asked since. */
export function NoRecords({ clientId, from, to = from, ...empty }: NoRecordsProps) {
  const { t } = useTranslation();
  const since = useUnfetchedSince(clientId)(from, to);
  // Past this point the caller's title would claim too much, so only its className is carried
  // over.
  if (!since) return <EmptyState {...empty} />;
  return (
    <EmptyState
      icon="cloud-off"
      title={t('common.unfetched', { date: formatCalendarDate(since) })}
      description={t('common.unfetchedHelp')}
      className={empty.className}
    />
  );
}
