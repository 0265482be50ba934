/*
 * Shows who trains a client under one contract, with controls to add and remove trainers as far as
 * the table permissions allow. The contract's assignments are grouped by trainer, so that somebody
 * with several rows appears once. Below the list, a note compares the trainers with those of a
 * renewal that has yet to begin. No list is kept here: the names come from the queries, and
 * changes go through mutations.
 */
import { openContracts } from '@shared/contracts/contract-life';
import { groupBy } from '@shared/core/group-by';
import { dateOnly } from '@shared/days/civil-day';
import { useTranslation } from 'react-i18next';
import { DeleteButton } from '@/components/delete-button';
import { ReadView } from '@/components/read-view';
import { Avatar, Select } from '@/components/ui';
import { OutsideTeamNote } from '@/features/admin/components/outside-team-note';
import { useCoaches } from '@/features/admin/hooks/use-coaches';
import {
  useAddContractTrainer,
  useContractAssignments,
  useRemoveContractTrainer,
} from '@/features/admin/hooks/use-company-contracts';
import { useClientContracts } from '@/hooks/use-client-contracts';
import { useLocalToday } from '@/hooks/use-client-day';
import { useColleagueNameResolver } from '@/hooks/use-colleague-name';
import { useCompanyId } from '@/hooks/use-company-id';
import { useTablePermission } from '@/hooks/use-table-permission';
import type { ClientContract } from '@/lib/contract-name';
import { formatCalendarDate, NO_VALUE } from '@/lib/format';

/**
 * Removing a trainer deletes each assignment in the group, or a second row would keep them on the
 * list. The deletions start together, so if one fails, others may already have gone through.
 */
export function TrainerRoster({ contract }: { contract: ClientContract }) {
  const { t } = useTranslation();
  const roster = useContractAssignments(contract.id);
  // Adding and deleting are separate rights, so one control can be there without the other.
  const { canCreate, canDelete } = useTablePermission('client_trainer_assignments');
  const remove = useRemoveContractTrainer();
  const nameOf = useColleagueNameResolver();
  return (
    <section className="flex w-85 flex-col gap-2">
      <h2 className="font-semibold">{t('contracts.detail.roster.title')}</h2>
      <ReadView read={roster}>
        {(rows) => (
          <>
            {rows.length === 0 && (
              <p className="text-warning-ink">{t('clients.contract.noTrainer')}</p>
            )}
            {/* Two who assign somebody at the same time leave two rows. */}
            {[...groupBy(rows, ({ trainer_id }) => trainer_id)].map(([trainer_id, assignments]) => (
              <div key={trainer_id} className="flex h-8 items-center gap-2">
                <Avatar name={nameOf(trainer_id)} size="sm" />
                <span className="flex-1 truncate font-medium">{nameOf(trainer_id)}</span>
                {canDelete && (
                  <DeleteButton
                    name={nameOf(trainer_id)}
                    label={t('common.removeNamed', { name: nameOf(trainer_id) })}
                    message={t('contracts.detail.roster.removeMessage')}
                    confirmLabel={t('common.remove')}
                    onDelete={() =>
                      Promise.all(
                        assignments.map(({ id }) => remove.mutateAsync({ assignmentId: id })),
                      )
                    }
                  />
                )}
              </div>
            ))}
            <OutsideTeamNote trainerIds={rows.map(({ trainer_id }) => trainer_id)} />
            <RenewalTrainers contract={contract} />
            {canCreate && (
              <AddTrainer
                contractId={contract.id}
                existingTrainerIds={rows.flatMap(({ trainer_id }) => trainer_id ?? [])}
              />
            )}
          </>
        )}
      </ReadView>
    </section>
  );
}

/** A renewal keeps its own trainers: whoever is handed over here would go back to them on its first day. */
function RenewalTrainers({ contract }: { contract: ClientContract }) {
  const { t } = useTranslation();
  const nameOf = useColleagueNameResolver();
  const today = useLocalToday();
  const { data: contracts = [] } = useClientContracts(contract.client_id);
  // Finds the open contract that was renewed from this one and starts after today. A renewal that
  // starts today no longer counts, as its own trainers are in charge by then. The days are
  // compared as strings, which works because year, month and day stand in that order. Without a
  // start date there is no match.
  const renewal = openContracts(contracts, today).find(
    ({ renewed_from_id, start_date }) =>
      renewed_from_id === contract.id && (dateOnly(start_date) ?? '') > today,
  );
  const { data: current = [] } = useContractAssignments(contract.id);
  // As long as there is no data for a renewal, `next` is `current`. Both sides are then equal, and
  // no warning flashes up while the roster loads.
  const { data: next = current } = useContractAssignments(renewal?.id);
  // Distinct, sorted names, so that neither the order of the rows nor a doubled assignment counts
  // as a difference: Ben, Anna, Ben and Anna, Ben both become 'Anna, Ben'.
  const [before, after] = [current, next].map((rows) =>
    [...new Set(rows.map(({ trainer_id }) => nameOf(trainer_id)))].sort().join(', '),
  );
  return (
    before !== after && (
      <p className="text-warning-ink">
        {t('contracts.detail.roster.renewal', {
          day: formatCalendarDate(renewal?.start_date),
          names: after || NO_VALUE,
        })}
      </p>
    )
  );
}

/**
 * A select that works as a menu: its value stays empty, so it shows the placeholder again after a
 * choice, and the trainer turns up in the roster instead. A choice is sent only if the company is
 * known.
 */
function AddTrainer(roster: { contractId: string; existingTrainerIds: readonly string[] }) {
  const { t } = useTranslation();
  const companyId = useCompanyId();
  const add = useAddContractTrainer();
  // Leaves out whoever is on the roster already; with nobody left to add, the select is disabled.
  const options = useCoaches().options.filter(
    ({ value }) => !roster.existingTrainerIds.includes(value),
  );
  return (
    <Select
      aria-label={t('contracts.detail.roster.add')}
      placeholder={t('contracts.detail.roster.add')}
      value=""
      options={options}
      disabled={add.isPending || options.length === 0}
      onChange={({ target }) =>
        companyId && add.mutate({ ...roster, companyId, trainerId: target.value })
      }
    />
  );
}
