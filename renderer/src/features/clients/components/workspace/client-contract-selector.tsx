/*
 * Shows the contract that a client's panels work in: as plain text if there is just one, as a
 * dropdown if there are several. A choice first settles the affected drafts in this tab and then
 * goes into the UI store under a scope of company and client.
 */
import { useContext } from 'react';
import { useTranslation } from 'react-i18next';
import { InlineSelect } from '@/components/ui';
import { useContractStates, useWorkspaceContract } from '@/hooks/use-client-contracts';
import { useCompanyId } from '@/hooks/use-company-id';
import { contractLabel, contractName } from '@/lib/contract-name';
import { settleDrafts } from '@/lib/editors/close-tabs';
import { editorsOfTabs } from '@/lib/editors/editor-registry';
import { EditorTabContext } from '@/lib/editors/editor-tab-context';
import { enumLabel } from '@/lib/enum-label';
import { formatCalendarDate } from '@/lib/format';
import { contractScope, useClientDetailUiStore } from '@/stores/client-detail-ui-store';

/** Names the contract that all panels work in, and switches it when there are several. */
export function ClientContractSelector({ clientId }: { clientId: string }) {
  const { t } = useTranslation();
  const companyId = useCompanyId();
  const tabId = useContext(EditorTabContext) ?? '';
  const { contract, contracts } = useWorkspaceContract(clientId);
  const states = useContractStates(clientId);
  if (!contract) return null;
  const live = contracts.data ?? [];

  // Settles the drafts of editors that end with the contract before switching. If that yields
  // false, nothing is stored, and the dropdown keeps showing the old contract because its value
  // comes from `contract.id`.
  async function choose(contractId: string): Promise<void> {
    // A function, so the editors are looked up when it is called and not fixed beforehand.
    const ending = () => editorsOfTabs([tabId]).filter((editor) => editor.endsWithContract);
    if (await settleDrafts(ending))
      useClientDetailUiStore
        .getState()
        .selectContract(contractScope(companyId, clientId), contractId);
  }

  const label = t('clients.panels.contract');
  const status = enumLabel(t, 'contractStatus', states.get(contract.id));
  if (live.length < 2) {
    // Empty facts are dropped before joining: without a start date the line reads "label: name ·
    // status", with no doubled separator.
    const facts = [contractName(t, contract), formatCalendarDate(contract.start_date, ''), status];
    const line = `${label}: ${facts.filter(Boolean).join(' · ')}`;
    return (
      <p title={line} className="truncate">
        {line}
      </p>
    );
  }
  return (
    <>
      {label}:
      <InlineSelect
        name="clientContract"
        aria-label={label}
        value={contract.id}
        options={live.map((each) => {
          const name = contractLabel(t, each, states);
          return { value: each.id, label: name, title: name };
        })}
        onChange={({ target }) => void choose(target.value)}
        className="h-5 min-w-0 max-w-96 border-transparent bg-transparent pl-1 text-2xs hover:border-edge"
      />
      {status}
    </>
  );
}
