import { contractToReopen, isClosed } from '@shared/contracts/contract-changes';
import { dateOnly } from '@shared/days/civil-day';
import { isOver } from '@shared/people/admin-overview';
import { todayLocalKey } from '@shared/text/format-date';
import { useTranslation } from 'react-i18next';
import { toast } from 'sonner';
import { ConfirmDialog } from '@/components/ui/confirm-dialog';
import { failuresOfEach } from '@/lib/failures-of-each';
import { ipc, unwrap } from '@/lib/ipc';
import { invalidateEntityQueries } from '@/lib/query/query-invalidation';
import { useMutation } from '@/lib/query/view-query';
import { useCompanyCoaching } from '../hooks/use-company-coaching';

interface ArchiveContractsDialogProps {
  ids: readonly string[];
  onDone: (failedIds: readonly string[]) => void;
  onCancel: () => void;
}

/** Archiving a renewal before it begins leaves the contract before it as agreed, unless that goes too. */
async function archive(id: string, ids: readonly string[]): Promise<void> {
  const entity = ipc.entity('clientContracts');
  const contract = unwrap(await entity.get(id));
  const contracts = unwrap(await ipc.clients.getClientContracts(contract?.client_id ?? ''));
  const before = contract && contractToReopen(contract, 'archived', todayLocalKey(), contracts);
  if (before && !ids.includes(before.id))
    unwrap(await entity.update(before.id, { status: 'active' }));
  unwrap(await entity.update(id, { status: 'archived' }));
}

export function ArchiveContractsDialog({ ids, onDone, onCancel }: ArchiveContractsDialogProps) {
  const { t } = useTranslation();
  const today = todayLocalKey();
  const open = useCompanyCoaching()
    .data?.contracts.map(({ contract }) => contract)
    .filter((contract) => ids.includes(contract.id) && !isClosed(contract) && !isOver(contract));
  const hasBegun = open?.map(({ start_date }) => (dateOnly(start_date) ?? today) <= today);
  const archiveAll = useMutation({
    mutationFn: () => failuresOfEach(ids, (id) => archive(id, ids)),
    // One refresh at the end, not a wait for the whole list after each contract.
    async onSuccess(failed, _variables, _prepared, { client }) {
      await invalidateEntityQueries(client, 'clientContracts');
      const count = ids.length - failed.length;
      if (failed.length === 0) toast.success(t('admin.contractsList.archived', { count }));
      else
        toast.error(t('admin.contractsList.archiveFailed', { done: count, failed: failed.length }));
      onDone(failed);
    },
  });
  return (
    <ConfirmDialog
      open
      variant="primary"
      title={t('admin.contractsList.archiveTitle', { count: ids.length })}
      message={
        <>
          {t('admin.contractsList.archiveMessage')}
          {hasBegun?.includes(true) && <> {t('admin.contractsList.archiveRunning')}</>}
          {hasBegun?.includes(false) && <> {t('admin.contractsList.archiveUpcoming')}</>}
        </>
      }
      confirmLabel={t('admin.contractsList.archive')}
      loading={archiveAll.isPending}
      onConfirm={() => archiveAll.mutate()}
      onCancel={onCancel}
    />
  );
}
