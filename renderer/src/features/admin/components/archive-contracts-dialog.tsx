import { useTranslation } from 'react-i18next';
import { toast } from 'sonner';
import { ConfirmDialog } from '@/components/ui/confirm-dialog';
import { failuresOfEach } from '@/lib/failures-of-each';
import { ipc, unwrap } from '@/lib/ipc';
import { invalidateEntityQueries } from '@/lib/query/query-invalidation';
import { useMutation } from '@/lib/query/view-query';

interface ArchiveContractsDialogProps {
  ids: readonly string[];
  onDone: (failedIds: readonly string[]) => void;
  onCancel: () => void;
}

const archive = async (id: string) =>
  unwrap(await ipc.entity('clientContracts').update(id, { status: 'archived' }));

export function ArchiveContractsDialog({ ids, onDone, onCancel }: ArchiveContractsDialogProps) {
  const { t } = useTranslation();
  const archiveAll = useMutation({
    mutationFn: () => failuresOfEach(ids, archive),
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
      message={t('admin.contractsList.archiveMessage')}
      confirmLabel={t('admin.contractsList.archive')}
      loading={archiveAll.isPending}
      onConfirm={() => archiveAll.mutate()}
      onCancel={onCancel}
    />
  );
}
