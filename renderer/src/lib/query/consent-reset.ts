import type { SyncChangeSet } from '@shared/sdk/change-set';
import type { QueryClient } from '@tanstack/react-query';
import { useAnalyticsJobsStore } from '@/stores/analytics-jobs-store';
import { useAuthStore } from '@/stores/auth-store';
import type { QueryKey } from './keys';

const HEALTH_READS = /^(healthPanel|progress|insights\w+|metricDetail|metricBands|nightStages)$/;

/** The clients whose consent has changed; null when the change set can't tell. */
function affectedSubjects(
  { inserts, updates, deletes }: SyncChangeSet,
  companyId: string | undefined,
): ReadonlySet<unknown> | null {
  const rows = [...inserts, ...updates];
  const isUnclear = deletes.length > 0 || rows.length === 0;
  if (isUnclear || rows.some((row) => typeof row.user_id !== 'string')) return null;
  const own = rows.filter((row) => !row.company_id || row.company_id === companyId);
  return new Set(own.map((row) => row.user_id));
}

/**
 * Empties every read that holds health values, or figures made of them, of clients whose consent
 * has changed. When it returns they are gone, and no read from before can bring them back.
 */
export function resetConsentedReads(cache: QueryClient, changes: SyncChangeSet): void {
  const { isAuthenticated, companyId } = useAuthStore.getState();
  if (!isAuthenticated) return;
  const subjects = affectedSubjects(changes, companyId);
  const isAffected = (subject: unknown) => !subjects || subjects.has(subject);

  const holdsValues = (key: QueryKey): boolean => {
    const [root, second, third] = key;
    if (root === 'activity-energy') return second === companyId && isAffected(third);
    if (root === 'clients' || root === 'clientActivity') {
      return HEALTH_READS.test(String(second)) && (third === 'portfolio' || isAffected(third));
    }
    if (root !== 'analytics') return false;
    if (second === 'client' || second === 'goal-progress' || second === 'survey-metrics')
      return isAffected(third);
    if (second === 'survey-portfolio') return true;
    // A followed job's key ends with its client, if it names one.
    if (second === 'job') return !key.at(-1) || isAffected(key.at(-1));
    return second === 'jobs' || second === 'portfolio' || second === 'portfolio-exercises';
  };
  useAnalyticsJobsStore.getState().setJobs([]);
  void cache.resetQueries({ predicate: ({ queryKey }) => holdsValues(queryKey) });
}
