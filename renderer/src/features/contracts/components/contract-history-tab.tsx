/*
 * Shows a contract's history as one list, built from the contract itself, its goals and the
 * changes in the audit log. The changes are read through the bridge, while a pull from the server
 * runs beside them and may add more. A failed source puts an error above the list instead of
 * replacing it, so what could be read remains visible.
 */
import { useTranslation } from 'react-i18next';
import { EmptyState, ErrorState, UIcon } from '@/components/ui';
import { LoadingState } from '@/components/ui/loading-state';
import { useAuditPull } from '@/features/admin/hooks/use-audit-log';
import { useIpcQuery } from '@/hooks/use-ipc-query';
import { useTablePermission } from '@/hooks/use-table-permission';
import type { ClientContract } from '@/lib/contract-name';
import { formatDateTime } from '@/lib/format';
import { ipc } from '@/lib/ipc';
import { queryKeys } from '@/lib/query/keys';
import { combineReads } from '@/lib/query/read-state';
import { useGoalsForContract } from '../hooks/use-contracts';
import { contractHistory } from '../lib/contract-history';

export function HistoryTab({ contract }: { contract: ClientContract }) {
  const { t } = useTranslation();
  const goals = useGoalsForContract(contract.id);
  const { canView } = useTablePermission('audit_log');
  // Pull and read both depend on `canView`. Without it the list is built from the contract and its
  // goals, and a note at the end says that changes are hidden.
  const pull = useAuditPull(canView);
  const changes = useIpcQuery(
    queryKeys.audit.contract(contract.id),
    () => ipc.auditTrail.getContractChanges(contract.id),
    { enabled: canView, meta: { background: true } },
  );
  // Merges the three sources into one error and one retry, so the user needn't know which of them
  // failed.
  const { error, refetch } = combineReads(goals, changes, pull);
  // The pull is left out on purpose of this condition: waiting for it would hide changes that can
  // already be read, for as long as the server takes.
  if (goals.isLoading || changes.isLoading) return <LoadingState />;
  // A source that failed has no data and counts as empty here. The empty state can therefore stand
  // together with the error.
  const items = contractHistory(t, contract, goals.data ?? [], changes.data ?? []);
  return (
    <div className="max-w-160">
      {error && <ErrorState variant="compact" error={error} onRetry={refetch} />}
      {items.length === 0 && (
        <EmptyState icon="history" title={t('contracts.detail.history.emptyTitle')} />
      )}
      <ol>
        {items.map(({ id, icon, label, detail, date }) => (
          <li key={id} className="flex min-h-9 items-center gap-2 border-hairline border-b">
            <UIcon name={icon} className="text-foreground-muted" />
            <span className="font-medium">{label}</span>
            <span className="flex-1 text-foreground-muted">{detail}</span>
            {date && (
              <time className="figures shrink-0 text-2xs text-foreground-subtle">
                {formatDateTime(date)}
              </time>
            )}
          </li>
        ))}
      </ol>
      {!canView && (
        <p className="mt-3 text-foreground-muted">{t('contracts.detail.history.changesHidden')}</p>
      )}
    </div>
  );
}
