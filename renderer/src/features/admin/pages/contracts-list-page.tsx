/*
 * Lists the contracts by status, trainer and search text, and is the starting point for taking on
 * a client and for archiving. The filters and the take-on panel share one view object, which
 * contractViewOf builds from the tab's params and which the controls change piece by piece.
 * useContractList turns that view into the rows, the counts on the chips and the trainers to
 * choose from. Ticks are kept apart from the view, and archiving works on a list of its own, fixed
 * when the dialog opens.
 */
import { withRenewals } from '@shared/contracts/contract-changes';
import type { ListedContract } from '@shared/people/company-coaching';
import { useDeferredValue, useMemo, useState } from 'react';
import { useTranslation } from 'react-i18next';
import { ReadView } from '@/components/read-view';
import { Select } from '@/components/ui/select';
import type { PageProps } from '@/features/contribution';
import { useColleagueNameResolver } from '@/hooks/use-colleague-name';
import { usePersonNameResolver } from '@/hooks/use-person-name-resolver';
import { useStateFromParams } from '@/hooks/use-state-from-params';
import { useTablePermission } from '@/hooks/use-table-permission';
import { withNamedPeople } from '@/lib/person-options';
import { contractTab } from '@/lib/tabs/tab-requests';
import { openTab } from '@/stores/layout-store';
import { AdminDataTable, AdminFilterChips, AdminPageShell } from '../components/admin-kit';
import { CloseContractsDialog } from '../components/close-contracts-dialog';
import { contractColumns } from '../components/contract-columns';
import { TakeOnClientPanel } from '../components/take-on-client-panel';
import { useCoaches } from '../hooks/use-coaches';
import { useContractList } from '../hooks/use-contract-list';
import { useRowSelection } from '../hooks/use-row-selection';
import {
  ALL_TRAINERS,
  CONTRACT_FILTERS,
  type ContractFilter,
  contractViewOf,
  UNASSIGNED,
} from '../lib/contract-list';

export function ContractsListPage({ params }: PageProps) {
  const { t } = useTranslation();
  const [view, change] = useStateFromParams(params, contractViewOf);
  // takeOnClient is undefined while the panel is closed. Any string opens it, even the empty one
  // that the button sets when no client is chosen yet.
  const { status, trainer, search, takeOnClient } = view;
  // The field shows a keystroke at once; the list follows.
  const listedSearch = useDeferredValue(search);
  // `search` must come after the spread: it replaces the text just typed with the deferred one.
  const { read, all, byStatus, trainerIds, hasAny } = useContractList({
    ...view,
    search: listedSearch,
  });
  // canCreate decides on the take-on button and its panel. canEdit decides whether rows can be
  // ticked, and with that whether archiving can be reached.
  const { canCreate, canEdit } = useTablePermission('client_contracts');
  const nameOf = usePersonNameResolver();
  // Keeps the same columns between renders until the language function or the name lookup changes.
  const columns = useMemo(() => contractColumns(t, nameOf), [t, nameOf]);

  // Holds ids only. The contracts are looked up in the rows shown, so with three ticked and two of
  // them shown, the bar counts two and two go to the dialog. Before the rows have loaded, none are
  // selected.
  const selection = useRowSelection();
  // A ticked row that a filter has hidden is not archived unseen.
  const selected =
    read.data?.flatMap(({ contract }) =>
      selection.selectedIds.has(contract.id) ? contract : [],
    ) ?? [];
  // A copy made at the click: changing rows or filters do not alter what the open dialog is about
  // to archive.
  const [archiving, setArchiving] = useState<readonly ListedContract[]>();

  // Only another program pauses contracts.
  const filters = CONTRACT_FILTERS.filter(
    (each) => each !== 'paused' || each === status || byStatus.get(each)?.length,
  );
  const closeTakeOn = () => change({ takeOnClient: undefined });
  // “Expiring” has its wording among this page's own texts; every other filter but “all” needs an
  // entry under contracts.status with its exact name.
  const statusLabel = (each: ContractFilter) => {
    if (each === 'all') return t('admin.common.all');
    return t(each === 'expiring' ? 'admin.contractsList.expiring' : `contracts.status.${each}`);
  };

  return (
    <AdminPageShell
      title={t('admin.sidebar.items.admin-contracts')}
      subtitle={t('admin.contractsList.subtitle')}
      icon="file-edit"
      primaryAction={
        canCreate
          ? {
              label: t('admin.contractsList.takeOn'),
              icon: 'plus',
              disabled: takeOnClient !== undefined,
              // The empty string means open without a client; undefined would leave the panel
              // closed.
              onClick: () => change({ takeOnClient: '' }),
            }
          : undefined
      }
      search={{
        value: search,
        onChange: (text) => change({ search: text }),
        placeholder: t('admin.contractsList.search'),
      }}
      filters={
        <>
          <AdminFilterChips
            label={t('common.status')}
            value={status}
            onChange={(chosen) => change({ status: chosen })}
            options={filters.map((value) => ({
              value,
              label: statusLabel(value),
              count: byStatus.get(value)?.length,
            }))}
          />
          <TrainerFilter
            value={trainer}
            trainerIds={trainerIds}
            onChange={(chosen) => change({ trainer: chosen })}
          />
        </>
      }
      selection={{
        count: selected.length,
        onClear: () => selection.select([]),
        actions: [
          {
            id: 'archive',
            label: t('admin.contractsList.archive'),
            icon: 'archivebox',
            // Looks for renewals in `all` and not in the rows shown, so that the current filter
            // does not decide which are found. Until `all` is there, an empty list stands in.
            onClick: () =>
              setArchiving(withRenewals(selected, all?.map(({ contract }) => contract) ?? [])),
          },
        ],
      }}
    >
      {canCreate && takeOnClient !== undefined && (
        <TakeOnClientPanel
          initialClientId={takeOnClient}
          onCancel={closeTakeOn}
          onCreated={({ id, title }) => {
            // Closes the panel before the new contract's tab opens, so that it is not left
            // standing on this page.
            closeTakeOn();
            openTab(contractTab(id, title));
          }}
        />
      )}
      <ReadView read={read}>
        {(rows) => (
          <AdminDataTable
            columns={columns}
            rows={rows}
            rowKey={({ contract }) => contract.id}
            scope={[status, trainer, listedSearch].join()}
            defaultSort={{ columnId: 'client', direction: 'asc' }}
            onOpenRow={({ contract }) =>
              openTab(contractTab(contract.id, contract.title || nameOf(contract.client_id)))
            }
            selection={canEdit ? selection : undefined}
            empty={{
              icon: 'file-edit',
              title: t(hasAny ? 'common.nothingFound' : 'admin.contractsList.empty'),
              description: t(hasAny ? 'admin.common.noMatchHint' : 'admin.contractsList.emptyHint'),
            }}
          />
        )}
      </ReadView>
      {archiving && (
        <CloseContractsDialog
          contracts={archiving}
          onClose={(left) => {
            // What the dialog hands back stays ticked, ready for another try; everything else
            // loses its tick. An empty list clears the selection.
            selection.select(left.map(({ id }) => id));
            setArchiving(undefined);
          }}
        />
      )}
    </AdminPageShell>
  );
}

interface TrainerFilterProps {
  value: string;
  /**
   * The trainers reported by the contract list, offered in addition to the coaches that useCoaches
   * returns.
   */
  trainerIds: Iterable<string>;
  onChange: (value: string) => void;
}

/**
 * The two fixed choices come first, then the people. All share one value space, so ALL_TRAINERS
 * and UNASSIGNED must never equal a person's id.
 */
function TrainerFilter({ value, trainerIds, onChange }: TrainerFilterProps) {
  const { t } = useTranslation();
  const nameOf = useColleagueNameResolver();
  const { options } = useCoaches();
  return (
    <div className="ml-auto w-36">
      <Select
        aria-label={t('admin.contractsList.trainers')}
        value={value}
        onChange={(event) => onChange(event.target.value)}
        options={[
          { value: ALL_TRAINERS, label: t('admin.contractsList.allTrainers') },
          { value: UNASSIGNED, label: t('admin.contractsList.noTrainer') },
          ...withNamedPeople(options, trainerIds, nameOf),
        ]}
      />
    </div>
  );
}
