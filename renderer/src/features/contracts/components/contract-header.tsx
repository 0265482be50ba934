/*
 * Heads a contract's page with its title, status and number, and links it to its neighbours in the
 * chain of renewals. Both neighbours are looked up in the client's list of contracts, which is
 * also what decides whether renewing is offered. The renew button opens and closes a panel beneath
 * the header.
 */
import { useState } from 'react';
import { useTranslation } from 'react-i18next';
import { ClientLink } from '@/components/client-link';
import { Button, UIcon } from '@/components/ui';
import { useClientContracts, useContractStates } from '@/hooks/use-client-contracts';
import { useTablePermission } from '@/hooks/use-table-permission';
import type { ClientContract } from '@/lib/contract-name';
import { NO_VALUE } from '@/lib/format';
import { isCalledOff, isRenewable } from '@/lib/renewable';
import { contractTab } from '@/lib/tabs/tab-requests';
import { openTab } from '@/stores/layout-store';
import { RenewContractPanel } from './renew-contract-panel';
import { StatusBadge } from './status-badge';

export function ContractHeader({ contract }: { contract: ClientContract }) {
  const { t } = useTranslation();
  const [isRenewing, setRenewing] = useState(false);
  const { client_id: clientId } = contract;
  // An empty list until the contracts have arrived. The links to the previous and the next
  // contract are missing until then, while title and number come from the prop and show at once.
  const { data: all = [] } = useClientContracts(clientId);
  const states = useContractStates(clientId, contract);
  const { canCreate } = useTablePermission('client_contracts');
  // The link is stored on the younger contract, so the two directions differ: the parent is found
  // by this contract's `renewed_from_id`, the child by searching for the one that points back
  // here. For a chain A, B, C seen from B, that gives A and C.
  const parent = all.find(({ id }) => id === contract.renewed_from_id);
  // Takes the first match. A renewal that was called off is still linked, under a label of its
  // own.
  const child = all.find(({ renewed_from_id }) => renewed_from_id === contract.id);
  // Worked out anew on each render from permission, list and states. When it turns false with the
  // form open, the state is set during rendering, which React allows for a component's own state:
  // it renders again before the panel appears. The check of `isRenewing` keeps that from looping.
  const canRenew = canCreate && isRenewable(contract, all, states);
  // The form goes once the contract is renewed, be it by a colleague.
  if (isRenewing && !canRenew) setRenewing(false);
  // A tab needs a name, so a contract with a null or empty title goes by the label of the
  // overview. `||` is used because `??` would let an empty title through.
  const open = ({ id, title }: ClientContract) =>
    openTab(contractTab(id, title || t('contracts.detail.tabs.overview')));

  return (
    <>
      <header className="flex flex-col gap-1">
        <div className="-mx-2 flex gap-2 empty:hidden">
          {parent && (
            <Button variant="ghost" size="sm" onClick={() => open(parent)}>
              <UIcon name="caret-left" size={12} />
              {t('contracts.detail.renewedFrom', {
                title: parent.title || t('contracts.detail.previousContract'),
              })}
            </Button>
          )}
          {child && (
            <Button variant="ghost" size="sm" onClick={() => open(child)}>
              {t(
                `contracts.detail.${isCalledOff(child, states) ? 'renewalCalledOff' : 'renewedAs'}`,
                {
                  title: child.title || t('contracts.detail.nextContract'),
                },
              )}
              <UIcon name="caret-right" size={12} />
            </Button>
          )}
        </div>
        <div className="flex h-8 items-center gap-3">
          <h1 title={contract.title ?? undefined} className="truncate font-semibold text-base">
            {contract.title || t('contracts.detail.untitled')}
          </h1>
          <StatusBadge status={states.get(contract.id)} />
          {canRenew && (
            <Button
              className="ml-auto"
              variant={isRenewing ? 'secondary' : 'primary'}
              onClick={() => setRenewing(!isRenewing)}
            >
              <UIcon name="refresh" size={14} />
              {t(isRenewing ? 'contracts.detail.cancelRenewal' : 'contracts.detail.renew')}
            </Button>
          )}
        </div>
        <p className="text-foreground-muted">
          {t('contracts.detail.metaNumber', { number: contract.contract_number || NO_VALUE })} ·{' '}
          {clientId && <ClientLink clientId={clientId} />}
        </p>
      </header>
      {isRenewing && <RenewContractPanel contract={contract} onClose={() => setRenewing(false)} />}
    </>
  );
}
