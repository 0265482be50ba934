import { containsText } from '@shared/text/contains-text';
import type { TFunction } from 'i18next';
import { useMemo, useState } from 'react';
import { useTranslation } from 'react-i18next';
import { ConfirmDialog, ErrorState, UIcon } from '@/components/ui';
import { LoadingState } from '@/components/ui/loading-state';
import { formatDateTime } from '@/lib/format';
import {
  type AdminAction,
  type AdminColumn,
  AdminDataTable,
  AdminFilterChips,
  AdminPageShell,
} from '../components/admin-kit';
import {
  NEWEST_PER_TYPE,
  useEraseItem,
  useRecycleBin,
  useRestoreItems,
} from '../hooks/use-recycle-bin';
import { type DeletedItem, RECYCLABLE_TYPES, type RecyclableType } from '../lib/recyclable-types';

type TypeFilter = RecyclableType | 'all';

const TYPE_FILTERS: readonly TypeFilter[] = ['all', ...RECYCLABLE_TYPES.map(({ key }) => key)];

const nameOf = (t: TFunction, { name }: DeletedItem) => name || t('admin.recycleBin.untitled');
const typeLabel = (t: TFunction, key: TypeFilter) =>
  t(key === 'all' ? 'admin.common.all' : `admin.recycleBin.types.${key}`);

const binColumns = (t: TFunction): AdminColumn<DeletedItem>[] => [
  {
    id: 'name',
    header: t('admin.recycleBin.name'),
    cell: (item) => (
      <span title={nameOf(t, item)}>
        <UIcon
          name={item.type.icon}
          size={14}
          className="mr-2 align-[-2px] text-foreground-muted"
        />
        {nameOf(t, item)}
      </span>
    ),
    sortValue: ({ name }) => name,
    className: 'max-w-96 truncate',
  },
  {
    id: 'type',
    header: t('admin.recycleBin.type'),
    cell: ({ type }) => t(`admin.recycleBin.kinds.${type.key}`),
    sortValue: ({ type }) => t(`admin.recycleBin.kinds.${type.key}`),
  },
  {
    id: 'deleted',
    header: t('admin.recycleBin.deletedAt'),
    cell: (item) => formatDateTime(item.deleted_at),
    sortValue: (item) => Date.parse(item.deleted_at),
    align: 'right',
  },
];

export function RecycleBinPage() {
  const { t } = useTranslation();
  const [type, setType] = useState<TypeFilter>('all');
  const [search, setSearch] = useState('');
  const [restoringAll, setRestoringAll] = useState<readonly DeletedItem[]>();
  const [erasing, setErasing] = useState<DeletedItem>();
  const { items, isLoading, isCut, failures } = useRecycleBin();
  const restore = useRestoreItems();
  const erase = useEraseItem();
  const columns = useMemo(() => binColumns(t), [t]);

  const matching = items.filter((item) => containsText(search, nameOf(t, item)));
  const under = (filter: TypeFilter) =>
    matching.filter((item) => filter === 'all' || item.type.key === filter);
  const shown = under(type);
  const actionsOf = (item: DeletedItem): AdminAction[] => [
    {
      id: 'restore',
      label: t('admin.recycleBin.restore'),
      icon: 'rotate',
      onClick: () => restore.mutate([item]),
    },
    {
      id: 'erase',
      label: t('admin.recycleBin.erase'),
      icon: 'trash',
      tone: 'danger',
      destructive: true,
      onClick: () => setErasing(item),
    },
  ];

  return (
    <AdminPageShell
      title={t('admin.sidebar.items.admin-recycle-bin')}
      subtitle={t('admin.recycleBin.subtitle')}
      icon="trash"
      primaryAction={{
        label: t('admin.recycleBin.restoreAll'),
        icon: 'rotate',
        disabled: shown.length === 0,
        onClick: () => setRestoringAll(shown),
      }}
      search={{ value: search, onChange: setSearch }}
      filters={
        <AdminFilterChips
          label={t('admin.recycleBin.type')}
          value={type}
          onChange={setType}
          options={TYPE_FILTERS.map((value) => ({
            value,
            label: typeLabel(t, value),
            count:
              isLoading || failures.some(({ key }) => key === value)
                ? undefined
                : under(value).length,
          }))}
        />
      }
    >
      {failures.map(({ key, retry }) => (
        <ErrorState
          key={key}
          variant="compact"
          message={t('admin.recycleBin.fetchFailed', { type: typeLabel(t, key) })}
          onRetry={() => void retry()}
        />
      ))}
      {isCut && (
        <p className="pb-2 text-foreground-muted">
          {t('admin.recycleBin.newestOnly', { max: NEWEST_PER_TYPE })}
        </p>
      )}
      {isLoading ? (
        <LoadingState message={t('admin.common.loading')} />
      ) : (
        <AdminDataTable
          columns={columns}
          rows={shown}
          rowKey={(item) => `${item.type.key} ${item.id}`}
          scope={`${type} ${search}`}
          defaultSort={{ columnId: 'deleted', direction: 'desc' }}
          rowActions={actionsOf}
          empty={{
            icon: 'trash',
            title: t(
              items.length > 0 || failures.length > 0
                ? 'common.nothingFound'
                : 'admin.recycleBin.empty',
            ),
            description: t(
              items.length > 0 ? 'admin.common.noMatchHint' : 'admin.recycleBin.emptyHint',
            ),
          }}
        />
      )}
      {restoringAll && (
        <ConfirmDialog
          open
          variant="primary"
          title={t('admin.recycleBin.restoreAllTitle', { count: restoringAll.length })}
          message={t('admin.recycleBin.restoreAllMessage')}
          confirmLabel={t('admin.recycleBin.restore')}
          loading={restore.isPending}
          onConfirm={() =>
            restore.mutate(restoringAll, { onSettled: () => setRestoringAll(undefined) })
          }
          onCancel={() => setRestoringAll(undefined)}
        />
      )}
      {erasing && (
        <ConfirmDialog
          open
          variant="danger"
          title={t('admin.recycleBin.eraseTitle', { name: nameOf(t, erasing) })}
          message={t('admin.recycleBin.eraseMessage')}
          confirmLabel={t('admin.recycleBin.erase')}
          loading={erase.isPending}
          onConfirm={() => erase.mutate(erasing, { onSettled: () => setErasing(undefined) })}
          onCancel={() => setErasing(undefined)}
        />
      )}
    </AdminPageShell>
  );
}
