/*
 * Asks for confirmation and then sets each of the given contracts to archived. The message is put
 * together from their state and start dates, with a further sentence for clients whose contract is
 * running and another for those whose contract is still to come. ConfirmForMany gets the sorted
 * contracts, the write for a single one and the callback for what remains.
 */
import { compareText } from '@shared/core/compare-text';
import { dateOnly } from '@shared/days/civil-day';
import { isOver } from '@shared/people/admin-overview';
import type { ListedContract } from '@shared/people/company-coaching';
import { todayLocalKey } from '@shared/text/format-date';
import { useTranslation } from 'react-i18next';
import { ConfirmForMany } from '@/components/confirm-for-many';
import { usePersonNameResolver } from '@/hooks/use-person-name-resolver';
import { ipc, unwrap } from '@/lib/ipc';

interface ArchiveContractsDialogProps {
  contracts: readonly ListedContract[];
  /** Gets those that are not archived. */
  onClose: (left: readonly ListedContract[]) => void;
}

export function ArchiveContractsDialog({ contracts, onClose }: ArchiveContractsDialogProps) {
  const { t } = useTranslation();
  const nameOf = usePersonNameResolver();
  const today = todayLocalKey();
  // A renewal goes first: closing it before it begins reopens the contract before it.
  const latestFirst = contracts.toSorted((a, b) => compareText(b.start_date, a.start_date));
  // Contracts that are already over can be archived too, but add no sentence to the message.
  const open = contracts.filter((contract) => !isOver(contract));
  // Without a readable start date, a contract counts as beginning today and therefore as begun.
  const begun = open.filter(({ start_date }) => (dateOnly(start_date) ?? today) <= today);
  // Kept by client, not by contract: if one client has both a running and an upcoming contract
  // here, only the sentence about running ones appears for them.
  const running = new Set(begun.map(({ client_id }) => client_id));
  return (
    <ConfirmForMany
      items={latestFirst.map((contract) => ({ ...contract, name: nameOf(contract.client_id) }))}
      title={(count) => t('admin.contractsList.archiveTitle', { count })}
      message={
        <>
          {t('admin.contractsList.archiveMessage')}
          {running.size > 0 && <> {t('admin.contractsList.archiveRunning')}</>}
          {open.some(({ client_id }) => !running.has(client_id)) && (
            <> {t('admin.contractsList.archiveUpcoming')}</>
          )}
        </>
      }
      confirmLabel={t('admin.contractsList.archive')}
      write={async ({ id }) =>
        unwrap(await ipc.entity('clientContracts').update(id, { status: 'archived' }))
      }
      entities={['clientContracts']}
      done={({ length: count }) => t('clients.bulk.contractsArchived', { count })}
      onClose={onClose}
    />
  );
}
