/*
 * Builds the column definitions for the contracts list from a translator and a name resolver. A
 * column pairs what a cell shows with the value it sorts by, and the two differ wherever the shown
 * text would order badly or carries a fallback. The start and end day come from one shared
 * builder.
 */
import type { TFunction } from 'i18next';
import { UIcon } from '@/components/ui/uicon';
import type { PersonNameResolver } from '@/hooks/use-person-name-resolver';
import { enumLabel } from '@/lib/enum-label';
import { formatCalendarDate } from '@/lib/format';
import type { ContractListRow } from '../lib/contract-list';
import { type AdminColumn, StatusChip } from './admin-kit';

export function contractColumns(
  t: TFunction,
  nameOf: PersonNameResolver,
): AdminColumn<ContractListRow>[] {
  // Joins the names in the order of trainerIds and marks those who have left. Without trainers the
  // result is an empty string, which the cell below relies on for its fallback.
  const trainersOf = ({ trainerIds, formerTrainerIds }: ContractListRow) =>
    trainerIds
      .map((id) =>
        formerTrainerIds.includes(id) ? t('common.hasLeft', { name: nameOf(id) }) : nameOf(id),
      )
      .join(', ');
  const statusOf = ({ contract }: ContractListRow) =>
    enumLabel(t, 'contractStatus', contract.state) || '—';
  // The id does three jobs: column id, field of the contract and end of the header's translation
  // key, as in 'admin.contractsList.start_date'.
  const dayColumn = (id: 'start_date' | 'end_date'): AdminColumn<ContractListRow> => ({
    id,
    header: t(`admin.contractsList.${id}`),
    cell: ({ contract }) => formatCalendarDate(contract[id]),
    // Sorts by the stored date, because a day formatted for reading need not order by time.
    sortValue: ({ contract }) => contract[id],
    align: 'right',
    className: 'w-28',
  });
  return [
    {
      id: 'client',
      header: t('common.client'),
      cell: ({ contract: { client_id } }) => (
        <span title={nameOf(client_id)}>{nameOf(client_id)}</span>
      ),
      sortValue: (row) => row.clientName,
      className: 'max-w-52',
    },
    {
      id: 'title',
      header: t('common.title'),
      // A title of nothing but spaces counts as missing and shows the untitled note.
      cell: ({ contract: { title } }) =>
        title?.trim() ? (
          <span title={title}>{title}</span>
        ) : (
          <span className="text-foreground-subtle">{t('admin.contractsList.untitled')}</span>
        ),
      // Trimmed, so that leading spaces don't move a title up the list.
      sortValue: ({ contract }) => contract.title?.trim(),
      className: 'max-w-56 truncate',
    },
    {
      id: 'status',
      header: t('common.status'),
      cell: (row) => <StatusChip status={row.contract.state} label={statusOf(row)} />,
      // Orders by the state's key and not its translated label, so the order is the same in each
      // language.
      sortValue: ({ contract }) => contract.state,
    },
    {
      id: 'trainers',
      header: t('admin.contractsList.trainers'),
      // An unassigned row can still list trainers. Their names then stand beside the warning, and
      // the 'no trainer' text appears only when there are none to name.
      cell: (row) =>
        row.isUnassigned ? (
          <span className="flex items-center gap-1.5 text-warning-ink">
            <UIcon name="alert-triangle" size={14} />
            {trainersOf(row) || t('admin.contractsList.noTrainer')}
          </span>
        ) : (
          <span title={trainersOf(row)}>{trainersOf(row)}</span>
        ),
      sortValue: trainersOf,
      className: 'max-w-64 truncate',
    },
    dayColumn('start_date'),
    dayColumn('end_date'),
  ];
}
