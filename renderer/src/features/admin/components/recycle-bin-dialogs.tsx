/*
 * Asks for confirmation before deleted items are restored or one of them is erased. Both dialogs
 * take their items from the parent and tell it through onClose when they are done. They name items
 * with the helper that the table uses, so an untitled one has its placeholder here too.
 */
import { useTranslation } from 'react-i18next';
import { ConfirmForMany } from '@/components/confirm-for-many';
import { ConfirmDialog } from '@/components/ui/confirm-dialog';
import { restoreItem, useEraseItem } from '../hooks/use-recycle-bin';
import type { DeletedItem } from '../lib/recyclable-types';
import { deletedItemName } from './recycle-bin-columns';

interface RestoreAllDialogProps {
  items: readonly DeletedItem[];
  onClose: () => void;
}

export function RestoreAllDialog({ items, onClose }: RestoreAllDialogProps) {
  const { t } = useTranslation();
  // The items are copied with the displayed name in place of the stored one. The set drops
  // repeated entities: three items of two entities give a list of two.
  return (
    <ConfirmForMany
      items={items.map((item) => ({ ...item, name: deletedItemName(t, item) }))}
      title={(count) => t('admin.recycleBin.restoreAllTitle', { count })}
      message={t('admin.recycleBin.restoreAllMessage')}
      confirmLabel={t('admin.recycleBin.restore')}
      write={restoreItem}
      entities={[...new Set(items.map(({ type }) => type.entity))]}
      done={({ length: count }) => t('admin.recycleBin.restored', { count })}
      onClose={onClose}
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
  // Closes once the request has settled, so after a failure too. An exercise gets a message of its
  // own.
  return (
    <ConfirmDialog
      open
      variant="danger"
      title={t('common.deleteNamed', { name: deletedItemName(t, item) })}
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
