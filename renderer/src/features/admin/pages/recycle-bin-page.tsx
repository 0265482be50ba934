/*
 * Lists deleted items of several types and lets them be restored one by one or together, or erased
 * for good. The search narrows the items first and the type filter second; the result feeds both
 * the table and the restore-all action. Restoring a single item starts at the click, while the
 * other two actions put their subject into state, which opens a dialog. Types that could not be
 * read are reported above the table, each with its own retry.
 */
import { containsText } from '@shared/text/contains-text';
import { useMemo, useState } from 'react';
import { useTranslation } from 'react-i18next';
import { ErrorState } from '@/components/ui';
import { LoadingState } from '@/components/ui/loading-state';
import {
  type AdminAction,
  AdminDataTable,
  AdminFilterChips,
  AdminPageShell,
} from '../components/admin-kit';
import { deletedItemName, recycleBinColumns } from '../components/recycle-bin-columns';
import { EraseItemDialog, RestoreAllDialog } from '../components/recycle-bin-dialogs';
import { NEWEST_PER_TYPE, useRecycleBin, useRestoreItem } from '../hooks/use-recycle-bin';
import { type DeletedItem, RECYCLABLE_TYPES, type RecyclableType } from '../lib/recyclable-types';

type TypeFilter = RecyclableType | 'all';

/**
 * A type added to RECYCLABLE_TYPES gets its chip here by itself, but it also needs a label under
 * admin.recycleBin.types.
 */
const TYPE_FILTERS: readonly TypeFilter[] = ['all', ...RECYCLABLE_TYPES.map(({ key }) => key)];

export function RecycleBinPage() {
  const { t } = useTranslation();
  const [type, setType] = useState<TypeFilter>('all');
  const [search, setSearch] = useState('');
  // Holds the list as it was at the click, so the dialog keeps its items even if the filtered rows
  // change beneath it. Undefined means closed.
  const [restoringAll, setRestoringAll] = useState<readonly DeletedItem[]>();
  const [erasing, setErasing] = useState<DeletedItem>();
  const { items, isLoading, isCut, failures } = useRecycleBin();
  const restore = useRestoreItem();
  const columns = useMemo(() => recycleBinColumns(t), [t]);

  // Searches the name that deletedItemName gives in the current language. The type is left out at
  // this step because the chip counts need the matches of all types.
  const matching = items.filter((item) => containsText(search, deletedItemName(t, item)));
  // Serves the rows as well as the chip counts. If the search matches three tasks and two surveys,
  // 'all' counts 5, tasks 3 and exercises 0, whichever chip is chosen.
  const under = (filter: TypeFilter) =>
    matching.filter((item) => filter === 'all' || item.type.key === filter);
  const shown = under(type);
  const typeLabel = (key: TypeFilter) =>
    t(key === 'all' ? 'admin.common.all' : `admin.recycleBin.types.${key}`);
  // While a restore runs, restore.variables is the item it was called with, so only that row's
  // action is disabled. The comparison is by object identity, not by id.
  const actionsOf = (item: DeletedItem): AdminAction[] => [
    {
      id: 'restore',
      label: t('admin.recycleBin.restore'),
      icon: 'rotate',
      disabled: restore.isPending && restore.variables === item,
      onClick: () => restore.mutate(item),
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

  // A chip has no count while loading or when its type could not be read, since 0 would claim that
  // nothing was deleted. The row key joins type and id, so equal ids in two types do not clash.
  // The bin is called empty only if there are no items and no failures; otherwise an empty table
  // is titled as nothing found.
  return (
    <AdminPageShell
      title={t('admin.sidebar.items.admin-recycle-bin')}
      subtitle={t('admin.recycleBin.subtitle')}
      icon="trash"
      primaryAction={{
        label: t('admin.recycleBin.restoreAll'),
        icon: 'rotate',
        disabled: shown.length === 0,
        // Passes the filtered rows, not all items: with the tasks chip chosen, deleted surveys
        // stay in the bin.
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
            label: typeLabel(value),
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
          message={t('admin.recycleBin.fetchFailed', { type: typeLabel(key) })}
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
        <RestoreAllDialog items={restoringAll} onClose={() => setRestoringAll(undefined)} />
      )}
      {erasing && <EraseItemDialog item={erasing} onClose={() => setErasing(undefined)} />}
    </AdminPageShell>
  );
}
