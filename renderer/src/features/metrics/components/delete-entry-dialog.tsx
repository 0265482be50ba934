import { useTranslation } from 'react-i18next';
import { toast } from 'sonner';
import { ConfirmDialog } from '@/components/ui';
import { useEntityDelete } from '@/hooks/use-entity';
import { friendlyError } from '@/lib/friendly-error';

export interface DeleteTarget {
  readonly id: string;
  readonly measuredAt: string;
  readonly metricName: string;
}

interface DeleteEntryDialogProps {
  entry: DeleteTarget;
  onClose: () => void;
}

/** Deletes one measurement on the client's behalf; stays open when that fails. */
export function DeleteEntryDialog({ entry, onClose }: DeleteEntryDialogProps) {
  const { t } = useTranslation();
  const remove = useEntityDelete('metricEntries', {
    successMessage: t('clients.progress.entryDeleted'),
    meta: { silent: true },
    onSuccess: onClose,
    onError: (error) =>
      toast.error(t('clients.progress.deleteFailed', { error: friendlyError(error) })),
  });
  return (
    <ConfirmDialog
      open
      variant="danger"
      title={t('clients.progress.deleteEntryTitle', { metric: entry.metricName })}
      message={t('clients.progress.deleteEntryConfirm', {
        value: entry.measuredAt.slice(0, 16).replace('T', ' '),
      })}
      confirmLabel={t('common.delete')}
      loading={remove.isPending}
      onConfirm={() => remove.mutate(entry.id)}
      onCancel={onClose}
    />
  );
}
