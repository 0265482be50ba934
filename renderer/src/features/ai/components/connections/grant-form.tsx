import type { AiClient, AiConnection, AiUiState } from '@shared/ai/records';
import { useTranslation } from 'react-i18next';
import { Button } from '@/components/ui/button';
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

const byName = (a: AiClient, b: AiClient) => a.name.localeCompare(b.name);

export function GrantForm({ state, choice, connection, action }: GrantFormProps) {
  const { t } = useTranslation();
  const { client, contractId, contracts } = choice;
  const profiles = useLookupStore((store) => store.profiles);
  const grants = state.grants.filter(({ connectionId }) => connectionId === connection.id);
  const clients = state.clients.toSorted(byName);
  const granted = clients.filter(({ id }) => grants.some(({ clientId }) => clientId === id));

  async function grant(): Promise<void> {
    if (!client || !contractId) return;
    const { domains } = state;
    await callAi((ai) =>
      ai.grant({ connectionId: connection.id, clientId: client.id, contractId, domains }),
    );
    showSuccessToast(t('ai.granted', { client: client.name, name: connection.name }));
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
          placeholder={t('ai.chooseClient')}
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
          disabled={action.isBusy || !contractId}
          onClick={() => action.run(grant)}
        >
          {t('ai.grant')}
        </Button>
      </div>
      {granted.length > 0 && (
        <p>
          {t('ai.grantedClients', {
            name: connection.name,
            clients: granted.map(({ name }) => name).join(', '),
          })}
        </p>
      )}
    </div>
  );
}
