import type { AiUiState } from '@shared/ai/records';
import { useState } from 'react';
import { useTranslation } from 'react-i18next';
import { useContractStates, useWorkspaceContract } from '@/hooks/use-client-contracts';
import { contractLabel } from '@/lib/contract-name';

/** The connection, client and contract that the page acts on. A choice that is gone falls back. */
export function useGrantChoice(state: AiUiState, initialClientId: string | undefined) {
  const { t } = useTranslation();
  const [connectionId, setConnectionId] = useState<string>();
  const [clientId, setClientId] = useState(initialClientId);
  const [chosenContractId, setContractId] = useState<string>();
  const connections = state.connections.filter(({ revoked }) => !revoked);
  // Only the chat sends its trainer here for one client.
  const chat = initialClientId && connections.find(({ provider }) => provider === 'integrated');
  const client = state.clients.find(({ id }) => id === clientId);
  const contractIds = client?.contractIds ?? [];
  // The chat works in the workspace's contract, so that is the one to offer first.
  const workspace = useWorkspaceContract(client?.id);
  const states = useContractStates(client?.id);
  const contractId = [chosenContractId, workspace.contract?.id, ...contractIds].find(
    (id) => id !== undefined && contractIds.includes(id),
  );
  return {
    connections,
    connection: connections.find(({ id }) => id === connectionId) || chat || connections.at(-1),
    client,
    contractId,
    contracts: contractIds.map((id) => {
      const contract = workspace.contracts.data?.find((each) => each.id === id);
      return { value: id, label: contract ? contractLabel(t, contract, states) : id };
    }),
    setConnectionId,
    setClientId,
    setContractId,
  };
}

export type GrantChoice = ReturnType<typeof useGrantChoice>;
