import { useTranslation } from 'react-i18next';
import { EmptyState, ErrorState, UIcon } from '@/components/ui';
import { LoadingState } from '@/components/ui/loading-state';
import { useCompanyId } from '@/features/admin/hooks/use-company-id';
import { useEntityPageAdvanced } from '@/hooks/use-entity';
import { useTablePermission } from '@/hooks/use-table-permission';
import { formatDateTime } from '@/lib/format';
import { whereEquals, whereIn } from '@/lib/query/filters';
import { useGoalsForContract } from '../hooks/use-contracts';
import type { Contract } from '../lib/contract';
import { contractHistory } from '../lib/contract-history';

/** The log names its records in a JSON column, so the newest rows are matched here. */
const NEWEST = { orderBy: 'changed_at', orderDir: 'DESC', offset: 0, limit: 500 } as const;
/** Without this filter, a busy day's other changes would use up the limit. */
const TABLES = ['client_contracts', 'client_goals'];

export function HistoryTab({ contract }: { contract: Contract }) {
  const { t } = useTranslation();
  const goals = useGoalsForContract(contract.id).data;
  const { data, isLoading, error, refetch } = useEntityPageAdvanced(
    'auditLog',
    {
      ...NEWEST,
      filters: [whereEquals('company_id', useCompanyId()), whereIn('table_name', TABLES)],
    },
    // Changes of the log are not announced, so every visit queries it again.
    { enabled: useTablePermission('audit_log').canView, staleTime: 0, meta: { background: true } },
  );
  if (isLoading) return <LoadingState />;
  const items = contractHistory(t, contract, goals ?? [], data?.items ?? []);
  return (
    <div className="max-w-160">
      {error && <ErrorState variant="compact" error={error} onRetry={() => void refetch()} />}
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
      {data && data.total > data.items.length && (
        <p className="pt-3 text-2xs text-foreground-subtle">
          {t('contracts.detail.history.truncated')}
        </p>
      )}
    </div>
  );
}
