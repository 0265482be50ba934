/*
 * Offers the contract's status as a select, based on the state calculated from all of the client's
 * contracts rather than on the stored column alone. Each candidate word is tried out in that
 * calculation first. A choice that closes an open contract goes to a dialog, while other choices
 * are saved through `onSave`.
 */
import { isClosed, withRenewals } from '@shared/contracts/contract-changes';
import { contractStates } from '@shared/contracts/contract-life';
import { CONTRACT_STATUSES, type ContractStatus } from '@shared/contracts/contract-status';
import { isOneOf } from '@shared/core/guards';
import { useState } from 'react';
import { useTranslation } from 'react-i18next';
import { Fact } from '@/components/fact-group';
import { Select } from '@/components/ui';
import { CloseContractsDialog } from '@/features/admin/components/close-contracts-dialog';
import { useFieldDraft } from '@/features/tasks/hooks/use-field-draft';
import { useClientContracts } from '@/hooks/use-client-contracts';
import { useLocalToday } from '@/hooks/use-client-day';
import type { ClientContract } from '@/lib/contract-name';
import { enumLabel } from '@/lib/enum-label';

interface ContractStatusFieldProps {
  contract: ClientContract;
  canEdit: boolean;
  onSave: (status: string) => Promise<unknown>;
  /**
   * Called when the dialog closes with no contracts left over; `onSave` is not involved on that
   * path.
   */
  onClosed: () => void;
}

/** Asks before it closes a contract that runs, or is to. */
export function ContractStatusField({
  contract,
  canEdit,
  onSave,
  onClosed,
}: ContractStatusFieldProps) {
  const { t } = useTranslation();
  const { data: contracts = [] } = useClientContracts(contract.client_id);
  // Leaves out this contract so that `statesWith` can put a changed copy in its place without
  // listing it twice.
  const others = contracts.filter(({ id }) => id !== contract.id);
  const today = useLocalToday();
  // Calculates the states as if the contract had these changes, without saving them. An empty
  // object gives the current states.
  const statesWith = (changes: Partial<ClientContract>) =>
    contractStates([{ ...contract, ...changes }, ...others], today);
  const states = statesWith({});
  const state = states.get(contract.id);
  const [closing, setClosing] = useState<ContractStatus>();
  const { value, commit } = useFieldDraft(state ?? '', onSave);
  const nameOf = (status: string | null | undefined) => enumLabel(t, 'contractStatus', status);
  if (!canEdit) return <Fact label={t('common.status')}>{nameOf(state)}</Fact>;

  // Choosing another word would change nothing, such as "active" once a renewal has begun.
  const choices = new Set<string>(
    CONTRACT_STATUSES.filter(
      (word) => word === state || statesWith({ status: word }).get(contract.id) !== state,
    ),
  );
  // The current state may be missing from the known statuses, and the select would then have a
  // value without an option. The set ignores it if it is already there.
  if (state) choices.add(state);
  // Only the step from open to closed asks first. Going from one closed status to another, or back
  // to an open one, commits directly.
  const choose = (status: string) =>
    isOneOf(CONTRACT_STATUSES, status) && isClosed({ status }) && !isClosed({ state })
      ? setClosing(status)
      : commit(status);
  return (
    <>
      <Select
        label={t('common.status')}
        value={value}
        options={[...choices].map((status) => ({ value: status, label: nameOf(status) }))}
        onChange={({ target }) => choose(target.value)}
      />
      {closing && (
        <CloseContractsDialog
          contracts={withRenewals(
            [{ ...contract, state }],
            others.map((other) => ({ ...other, state: states.get(other.id) })),
          )}
          status={closing}
          onClose={(left) => {
            // The dialog goes away whatever the outcome, but the parent hears of a closing only if
            // nothing is left.
            setClosing(undefined);
            if (left.length === 0) onClosed();
          }}
        />
      )}
    </>
  );
}
