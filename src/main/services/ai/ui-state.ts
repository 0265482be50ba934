import { AI_AVAILABILITY } from '@shared/ai/availability';
import type { AiState, AiUiState } from '@shared/ai/records';
import { AI_DOMAINS } from '@shared/ai/vocabulary';
import type { AiIntegration } from './ai-integration';

const RECONCILE_EVERY_MS = 30_000;

function ofBuiltInChat(state: AiState): AiState {
  const connections = state.connections.filter(({ provider }) => provider === 'integrated');
  const isVisible = ({ connectionId }: { connectionId: string }) =>
    connections.some(({ id }) => id === connectionId);
  return {
    connections,
    grants: state.grants.filter(isVisible),
    proposals: state.proposals.filter(isVisible),
    operations: state.operations.filter(isVisible),
  };
}

/** Reads what the AI page shows. All windows share one reader, and so one reconciliation. */
export function uiStateReader({ service, assistants }: AiIntegration): () => Promise<AiUiState> {
  let startedAt = Number.NEGATIVE_INFINITY;
  let reconciling: Promise<void> | undefined;
  return async () => {
    if (!reconciling && performance.now() - startedAt >= RECONCILE_EVERY_MS) {
      startedAt = performance.now();
      reconciling = service.reconcileOperations().finally(() => {
        reconciling = undefined;
      });
    }
    await reconciling;
    const clients = await service.deps.clients();
    const state = AI_AVAILABILITY.mcp ? service.state() : ofBuiltInChat(service.state());
    return { ...state, running: assistants.running, clients, domains: AI_DOMAINS };
  };
}
