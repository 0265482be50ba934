import { useTranslation } from 'react-i18next';
import { ConfirmDialog } from '@/components/ui/confirm-dialog';
import { useEraseItem, useRestoreItems } from '../hooks/use-recycle-bin';
import type { DeletedItem } from '../lib/recyclable-types';
import { deletedItemName } from './recycle-bin-columns';

interface RestoreAllDialogProps {
  items: readonly DeletedItem[];
  onClose: () => void;
}

export function RestoreAllDialog({ items, onClose }: RestoreAllDialogProps) {
  const { t } = useTranslation();
  const restore = useRestoreItems();
  return (
    <ConfirmDialog
      open
      variant="primary"
      title={t('admin.recycleBin.restoreAllTitle', { count: items.length })}
      message={t('admin.recycleBin.restoreAllMessage')}
      confirmLabel={t('admin.recycleBin.restore')}
      loading={restore.isPending}
      onConfirm={() => restore.mutate(items, { onSettled: onClose })}
      onCancel={onClose}
    />
  );
}

interface EraseItemDialogProps {
  item: DeletedItem;
  onClose: () => void;
}

export function EraseItemDialog({ item, onClose }: EraseItemDialogProps) {
  const { t } = useTranslation();
  const erase = useEraseItem();
  return (
    <ConfirmDialog
      open
      variant="danger"
      title={t('admin.recycleBin.eraseTitle', { name: deletedItemName(t, item) })}
      message={t(
        item.type.key === 'exercises'
          ? 'admin.recycleBin.eraseExerciseMessage'
          : 'admin.recycleBin.eraseMessage',
      )}
      confirmLabel={t('admin.recycleBin.erase')}
      loading={erase.isPending}
      onConfirm={() => erase.mutate(item, { onSettled: onClose })}
      onCancel={onClose}
    />
  );
}
