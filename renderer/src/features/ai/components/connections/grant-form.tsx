/*
 * Lets the trainer give a connection access to one contract of a client, and lists below who has
 * been granted to which connection. The selection lives in choice and the grants in state; the
 * form itself only derives from them. Both granting and withdrawing use the call ai.grant, with
 * all domains or with none, and run through action, so neither starts while the other is busy.
 */
import type { AiClient, AiConnection, AiGrant, AiUiState } from '@shared/ai/records';
import { groupBy } from '@shared/core/group-by';
import { useTranslation } from 'react-i18next';
import { Button } from '@/components/ui/button';
import { RemoveButton } from '@/components/ui/remove-button';
import { SearchableSelect } from '@/components/ui/searchable-select';
import { Select } from '@/components/ui/select';
import { showSuccessToast } from '@/lib/feedback';
import { callAi } from '@/lib/ipc/ai';
import { useLookupStore } from '@/stores/lookup-store';
import type { AiPageAction } from '../../hooks/use-ai-state';
import type { GrantChoice } from '../../hooks/use-grant-choice';

interface GrantFormProps {
  state: AiUiState;
  choice: GrantChoice;
  connection: AiConnection;
  action: AiPageAction;
}

/**
 * Compares by the rules of the locale, so that accented names don't end up behind z.
 */
const byName = (a: AiClient, b: AiClient) => a.name.localeCompare(b.name);

export function GrantForm({ state, choice, connection, action }: GrantFormProps) {
  const { t } = useTranslation();
  const { client, contractId, contracts } = choice;
  // Supplies only the e-mail hint that tells clients of the same name apart; a client without a
  // profile gets an empty hint.
  const profiles = useLookupStore((store) => store.profiles);
  // toSorted copies, so the array in the state keeps its order. The select and the lists of
  // granted clients both use this sorted copy.
  const clients = state.clients.toSorted(byName);
  // Granted again, it would only discard the proposals that wait.
  const isGranted = state.grants.some(
    (each) =>
      each.connectionId === connection.id &&
      each.contractId === contractId &&
      each.domains.length === state.domains.length,
  );

  async function grant(): Promise<void> {
    // Without a contract the button is disabled already; here the check also narrows the types for
    // the call.
    if (!client || !contractId) return;
    // Grants every domain the state offers. A grant with fewer, say 3 of 5, doesn't count as
    // granted above, so the button stays enabled and can bring it up to 5.
    const { domains } = state;
    await callAi((ai) =>
      ai.grant({ connectionId: connection.id, clientId: client.id, contractId, domains }),
    );
    // Reached only when the call succeeded; a rejection leaves through action.run instead.
    showSuccessToast(t('ai.granted', { client: client.name, name: connection.name }));
  }
  // An empty list of domains is what withdraws a grant. The calls run one after another, and the
  // first that fails ends the loop: of three grants with a failure at the second, the first is
  // withdrawn and the third isn't tried.
  async function withdraw(grants: readonly AiGrant[]): Promise<void> {
    for (const each of grants) await callAi((ai) => ai.grant({ ...each, domains: [] }));
  }

  return (
    <div className="space-y-3 pt-1">
      <div className="grid grid-cols-[repeat(auto-fit,minmax(280px,1fr))] gap-4">
        <Select
          label={t('ai.connection')}
          options={choice.connections.map(({ id, name }) => ({ value: id, label: name }))}
          value={connection.id}
          onChange={({ target }) => choice.setConnectionId(target.value)}
        />
        <SearchableSelect
          label={t('ai.client')}
          placeholder={t('common.chooseClient')}
          options={clients.map(({ id, name }) => ({
            value: id,
            label: name,
            hint: profiles.get(id)?.email ?? '',
          }))}
          value={client?.id}
          onChange={choice.setClientId}
        />
        {contracts.length > 1 && (
          <Select
            label={t('ai.contract')}
            options={contracts}
            value={contractId}
            onChange={({ target }) => choice.setContractId(target.value)}
          />
        )}
      </div>
      <div className="flex items-center gap-6">
        <p className="flex-1 text-2xs text-foreground-muted">{t('ai.grantHint')}</p>
        <Button
          variant="secondary"
          disabled={action.isBusy || !contractId || isGranted}
          onClick={() => action.run(grant)}
        >
          {t('ai.grant')}
        </Button>
      </div>
      {choice.connections.map(({ id: connectionId, name }) => {
        // Covers each connection on offer, not just the selected one, so access can be withdrawn
        // without switching the selection.
        const ofConnection = state.grants.filter((each) => each.connectionId === connectionId);
        // Puts a client's contracts under one entry. Grants for A on two contracts and for B on
        // one give two names, and removing A withdraws both of its grants.
        const granted = groupBy(ofConnection, ({ clientId }) => clientId);
        // A connection without grants gets no line, rather than a heading with nothing behind it.
        if (granted.size === 0) return null;
        return (
          <p key={connectionId} className="flex flex-wrap items-center gap-x-2">
            {t('ai.grantedTo', { name })}{' '}
            {clients
              .filter(({ id }) => granted.has(id))
              .map(({ id, name: clientName }) => (
                <span key={id} className="flex items-center">
                  {clientName}
                  <RemoveButton
                    icon="close"
                    label={t('ai.withdraw', { name, client: clientName })}
                    disabled={action.isBusy}
                    onClick={() => action.run(() => withdraw(granted.get(id) ?? []))}
                  />
                </span>
              ))}
          </p>
        );
      })}
    </div>
  );
}
