/*
 * Builds the columns of the table of deleted items, each with a cell for what is shown and a sort
 * value for what it is ordered by. The naming helper is shared with the dialogs, so an item is
 * called the same in both places.
 */
import type { TFunction } from 'i18next';
import { UIcon } from '@/components/ui/uicon';
import { formatDateTime } from '@/lib/format';
import { tableWords } from '@/lib/labels/table-words';
import type { DeletedItem } from '../lib/recyclable-types';
import type { AdminColumn } from './admin-kit';

/**
 * An empty name gets the placeholder as well as a missing one, hence || and not ??.
 */
export const deletedItemName = (t: TFunction, { name }: DeletedItem) =>
  name || t('admin.recycleBin.untitled');

export const recycleBinColumns = (t: TFunction): AdminColumn<DeletedItem>[] => [
  {
    id: 'name',
    header: t('common.name'),
    cell: (item) => (
      <span title={deletedItemName(t, item)}>
        <UIcon
          name={item.type.icon}
          size={14}
          className="mr-2 align-[-2px] text-foreground-muted"
        />
        {deletedItemName(t, item)}
      </span>
    ),
    // Sorts by the stored name, not by the placeholder that the cell shows for an untitled item.
    sortValue: ({ name }) => name,
    className: 'max-w-96 truncate',
  },
  {
    id: 'type',
    header: t('admin.recycleBin.type'),
    cell: ({ type }) => tableWords.label(t, type.key),
    sortValue: ({ type }) => tableWords.label(t, type.key),
  },
  {
    id: 'deleted',
    header: t('admin.recycleBin.deletedAt'),
    cell: (item) => formatDateTime(item.deleted_at),
    // Sorts by milliseconds, since the formatted text need not sort in order of time.
    sortValue: (item) => Date.parse(item.deleted_at),
    align: 'right',
  },
];
