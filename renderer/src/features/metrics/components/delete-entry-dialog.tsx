/*
 * Asks before a measurement is deleted, then runs the delete with the entry's id. The dialog has
 * no open state of its own: the parent shows it by mounting it and has to unmount it in `onClose`,
 * which both cancelling and a successful delete call.
 */
import type { MetricDetailEntry } from '@shared/activity/metric-detail';
import { useTranslation } from 'react-i18next';
import { toast } from 'sonner';
import { ConfirmDialog } from '@/components/ui';
import { useEntityDelete } from '@/hooks/use-entity';
import { formatWeekdayDate } from '@/lib/format';
import { friendlyError } from '@/lib/friendly-error';
import { measuredClock } from '../lib/entry-rules';

/**
 * Only `id` reaches the delete; the other fields word the question.
 */
export interface DeleteTarget
  extends Pick<MetricDetailEntry, 'id' | 'day' | 'measuredAt' | 'sourceType'> {
  readonly metricName: string;
}

interface DeleteEntryDialogProps {
  entry: DeleteTarget;
  /** The client's. */
  timeZone: string;
  onClose: () => void;
}

/** Deletes one measurement on the client's behalf; stays open when that fails. */
export function DeleteEntryDialog({ entry, timeZone, onClose }: DeleteEntryDialogProps) {
  const { t } = useTranslation();
  const remove = useEntityDelete('metricEntries', {
    successMessage: t('clients.progress.entryDeleted'),
    meta: { silent: true },
    onSuccess: onClose,
    // `onClose` isn't called here, so the same entry can be tried again.
    onError: (error) =>
      toast.error(t('clients.progress.deleteFailed', { error: friendlyError(error) })),
  });
  // `filter(Boolean)` drops an empty clock before the join, which leaves the date without a
  // trailing comma.
  return (
    <ConfirmDialog
      open
      variant="danger"
      title={t('clients.progress.deleteEntryTitle', { metric: entry.metricName })}
      message={t('clients.progress.deleteEntryConfirm', {
        value: [formatWeekdayDate(entry.day), measuredClock(entry, timeZone)]
          .filter(Boolean)
          .join(', '),
      })}
      confirmLabel={t('common.delete')}
      loading={remove.isPending}
      onConfirm={() => remove.mutate(entry.id)}
      onCancel={onClose}
    />
  );
}
