import { isText } from '@shared/core/guards';
import type { Release } from '@shared/core/release';
import type { SyncChangeSet } from '@shared/sdk/change-set';
import type { QueryClient } from '@tanstack/react-query';
import { useAnalyticsJobsStore } from '@/stores/analytics-jobs-store';
import { useAuthStore } from '@/stores/auth-store';
import type { QueryKey } from './keys';
import { renderHiddenViews } from './view-activity';

const HEALTH_READS =
  /^(healthPanel|progress|insights\w+|metricDetail|metricBands|nightStages|sessionHeartRate\w*)$/;

const HEALTH_ENTITIES = /^(profiles|metricEntries|externalWorkouts|cycle\w+)$/;

type Listener = (clientId: string, isLost: boolean) => unknown;

const listeners = new Set<Listener>();

/**
 * For whatever holds a client's values outside the query cache. Also called once the user has lost the
 * client, with all that concerns them.
 */
export function onConsentWithdrawn(listener: Listener): Release {
  listeners.add(listener);
  return () => void listeners.delete(listener);
}

/** The rows of `staff_scope_revocations` that have come: each names a client whom the user has lost. */
export function forgetLostClients({ inserts, updates }: SyncChangeSet): void {
  for (const { client_id } of [...inserts, ...updates])
    if (isText(client_id)) for (const listener of listeners) listener(client_id, true);
}

/**
 * Queries that hold health values among other things. On screen they are only refreshed, which
 * closes no open editor. A hidden tab refreshes nothing, and would come back with the old values.
 */
function mixesInValuesOf(clientId: string, key: QueryKey): boolean {
  const [root, second, third] = key;
  if (root === 'entity')
    return HEALTH_ENTITIES.test(String(second)) && JSON.stringify(key).includes(clientId);
  // The audit trail repeats old values of all clients, and the AI's proposals quote current ones.
  if (root === 'ai' || (root === 'audit' && second === 'log')) return true;
  return (
    (root === 'clientActivity' || (root === 'calendar' && second === 'facts')) && third === clientId
  );
}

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
 * Empties every query that holds health values, or figures made of them, of clients whose consent
 * has changed. When it returns they are gone, and no query from before can bring them back.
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
      return third === 'portfolio' || isAffected(third);
    // A followed job's key ends with its client, if it names one.
    if (second === 'job') return !key.at(-1) || isAffected(key.at(-1));
    return second === 'jobs' || second === 'portfolio' || second === 'portfolio-exercises';
  };
  const revoked = [...changes.inserts, ...changes.updates].filter((row) => row.revoked_at);
  const withdrawing = [...new Set(revoked.map((row) => row.user_id))]
    .filter(isText)
    .filter(isAffected);

  useAnalyticsJobsStore.getState().setJobs([]);
  void cache.resetQueries({
    predicate: (query) =>
      holdsValues(query.queryKey) ||
      (!query.isActive() && withdrawing.some((id) => mixesInValuesOf(id, query.queryKey))),
  });
  for (const clientId of withdrawing) for (const listener of listeners) listener(clientId, false);
  if (withdrawing.length > 0) renderHiddenViews();
}
