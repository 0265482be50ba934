import { isClosed } from '@shared/contracts/contract-changes';
import { useTranslation } from 'react-i18next';
import { useClientContracts, useContractStates } from '@/hooks/use-client-contracts';
import { contractLabel } from '@/lib/contract-name';
import { isCalledOff, isRenewable } from '@/lib/renewable';

/**
 * What becomes of the contract that a client has when another is made: a colleague may have been first.
 * After one that is over, only its renewal tells that the client has come back.
 */
export function PresentContract({ clientId }: { clientId: string | null }) {
  const { t } = useTranslation();
  const { data: contracts = [] } = useClientContracts(clientId);
  const states = useContractStates(clientId);
  const present = contracts.filter(({ id }) => !isClosed({ status: states.get(id) }));
  const pending = present.find(({ status }) => status === 'pending');
  const last = contracts.find((each) => !isCalledOff(each, states));
  const ended = last && isRenewable(last, contracts, states) ? last : undefined;
  const contract = pending ?? present[0] ?? ended;
  const key = pending ? 'pendingContract' : present[0] ? 'presentContract' : 'endedContract';
  return (
    contract && (
      <p role="status" className="text-foreground-muted">
        {t(`admin.contractsList.${key}`, { contract: contractLabel(t, contract, states) })}
      </p>
    )
  );
}
