/*
 * Asks for confirmation before setting a status on many contracts, and words the question by what
 * closing them means for the clients. The contracts that aren't closed yet are split into begun
 * ones, later ones of the same clients, and those of clients with nothing running; each group adds
 * its own sentence. ConfirmForMany gets all the contracts, latest start first, together with the
 * write for a single one. The split shapes only the message, not what is written.
 */
import { isClosed } from '@shared/contracts/contract-changes';
import type { ContractStatus } from '@shared/contracts/contract-status';
import { compareText } from '@shared/core/compare-text';
import { dateOnly } from '@shared/days/civil-day';
import type { ListedContract } from '@shared/people/company-coaching';
import { todayLocalKey } from '@shared/text/format-date';
import { useTranslation } from 'react-i18next';
import { ConfirmForMany } from '@/components/confirm-for-many';
import { usePersonNameResolver } from '@/hooks/use-person-name-resolver';
import { enumLabel } from '@/lib/enum-label';
import { formatCalendarDate } from '@/lib/format';
import { ipc, unwrap } from '@/lib/ipc';

interface CloseContractsDialogProps {
  contracts: readonly ListedContract[];
  /**
   * Left out, it means 'archived'. Another status switches the title, button and closing message
   * to the 'end' wording.
   */
  status?: ContractStatus;
  /** Gets those that are not closed. */
  onClose: (left: readonly ListedContract[]) => void;
}

export function CloseContractsDialog({
  contracts,
  status = 'archived',
  onClose,
}: CloseContractsDialogProps) {
  const { t } = useTranslation();
  const nameOf = usePersonNameResolver();
  const action = status === 'archived' ? 'archive' : 'end';
  const today = todayLocalKey();
  // A renewal goes first: closing it before it begins reopens the contract before it.
  const latestFirst = contracts.toSorted((a, b) => compareText(b.start_date, a.start_date));
  // Contracts that are closed already stay among the items, since archiving can still apply to
  // them, but they add nothing to the sentences about what ends.
  const open = contracts.filter((contract) => !isClosed(contract));
  // Day keys compare correctly as text. A contract starting today has begun, and so has one whose
  // start date can't be read, because it is given today's key.
  const begun = open.filter(({ start_date }) => (dateOnly(start_date) ?? today) <= today);
  const running = new Set(begun.map(({ client_id }) => client_id));
  // If a client has one contract begun last month and another starting next month, the first puts
  // the client into running and the second lands here. A client with only the later one is in
  // neither group and brings up the upcoming sentence instead.
  const coming = open.filter((each) => !begun.includes(each) && running.has(each.client_id));
  return (
    <ConfirmForMany
      items={latestFirst.map((contract) => ({ ...contract, name: nameOf(contract.client_id) }))}
      title={(count) => t(`admin.contractsList.${action}Title`, { count })}
      message={
        <>
          {running.size > 0 && <>{t('admin.contractsList.closeRunning')} </>}
          {coming.length > 0 && (
            <>
              {t('admin.contractsList.closeRenewals', {
                count: coming.length,
                day: formatCalendarDate(coming[0]?.start_date),
              })}{' '}
            </>
          )}
          {open.some(({ client_id }) => !running.has(client_id)) && (
            <>{t('admin.contractsList.closeUpcoming')} </>
          )}
          {t('admin.contractsList.closeMessage')}
          {action === 'archive' && <> {t('admin.contractsList.archiveMessage')}</>}
        </>
      }
      confirmLabel={t(`admin.contractsList.${action}`)}
      write={async ({ id }) => unwrap(await ipc.entity('clientContracts').update(id, { status }))}
      entities={['clientContracts']}
      done={({ length: count }) =>
        action === 'archive'
          ? t('clients.bulk.contractsArchived', { count })
          : t('contracts.detail.history.statusChanged', {
              status: enumLabel(t, 'contractStatus', status),
            })
      }
      onClose={onClose}
    />
  );
}
