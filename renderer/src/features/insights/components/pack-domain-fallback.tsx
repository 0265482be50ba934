/*
 * Picks what to show in place of a payload: a spinner, a notice of refused access, or an error
 * with a retry.
 */
import { ErrorState, NoticeState, Spinner, UIcon } from '@/components/ui';
import type { ReadState } from '@/lib/query/read-state';
import { isForbidden } from '../hooks/use-pack-domain';
import { useTranslate } from '../hooks/use-translate';

/** Shown for a payload that isn't there. */
export function PackDomainFallback({ query }: { query: ReadState }) {
  const t = useTranslate();
  // A read that has neither data nor an error yet counts as loading too.
  if (query.isLoading || !query.error) {
    return (
      <div className="flex justify-center py-8">
        <Spinner size="sm" />
      </div>
    );
  }
  // Refused access gets no retry button.
  if (isForbidden(query.error)) {
    return (
      <NoticeState
        icon={<UIcon name="lock" size={28} />}
        title={t('forbiddenTitle')}
        description={t('forbiddenDesc')}
      />
    );
  }
  return <ErrorState title={t('errorTitle')} error={query.error} onRetry={query.refetch} />;
}
