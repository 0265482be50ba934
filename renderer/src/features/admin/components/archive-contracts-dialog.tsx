import { contractToReopen } from '@shared/contracts/contract-changes';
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

/** Archiving a renewal before it begins leaves the contract before it as agreed, unless that goes too. */
async function archive(id: string, ids: readonly string[]): Promise<void> {
  const entity = ipc.entity('clientContracts');
  const contract = unwrap(await entity.get(id));
  const contracts = unwrap(await ipc.clients.getClientContracts(contract?.client_id ?? ''));
  const before = contract && contractToReopen(contract, 'archived', todayLocalKey(), contracts);
  if (before && !ids.includes(before.id))
    unwrap(await entity.update(before.id, { status: 'active' }));
  unwrap(await entity.update(id, { status: 'archived' }));
}

export function ArchiveContractsDialog({ contracts, onClose }: ArchiveContractsDialogProps) {
  const { t } = useTranslation();
  const nameOf = usePersonNameResolver();
  const today = todayLocalKey();
  const ids = contracts.map(({ id }) => id);
  const open = contracts.filter((contract) => !isOver(contract));
  const begun = open.filter(({ start_date }) => (dateOnly(start_date) ?? today) <= today);
  const running = new Set(begun.map(({ client_id }) => client_id));
  return (
    <ConfirmForMany
      items={contracts.map((contract) => ({ ...contract, name: nameOf(contract.client_id) }))}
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
      write={({ id }) => archive(id, ids)}
      entities={['clientContracts']}
      done={({ length: count }) => t('clients.bulk.contractsArchived', { count })}
      onClose={onClose}
    />
  );
}
