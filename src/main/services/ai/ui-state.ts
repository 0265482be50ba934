/*
 * Gathers connections, running assistants, clients and domains for the AI page, after a
 * reconciliation of operations that is started at most once in 30 seconds.
 */
import { AI_AVAILABILITY } from '@shared/ai/availability';
import { AI_DOMAINS } from '@shared/ai/domain-sources';
import type { AiConnection, AiUiState } from '@shared/ai/records';
import type { AiIntegration } from './ai-integration';
import { ofConnections } from './state/transitions';

const RECONCILE_EVERY_MS = 30_000;

const isShown = ({ provider }: AiConnection) => AI_AVAILABILITY.mcp || provider === 'integrated';

/** Reads what the AI page shows. All windows share one reader, and so one reconciliation. */
export function uiStateReader({ service, assistants }: AiIntegration): () => Promise<AiUiState> {
  // Negative infinity makes the first read reconcile.
  let startedAt = Number.NEGATIVE_INFINITY;
  let reconciling: Promise<void> | undefined;
  return async () => {
    if (!reconciling && performance.now() - startedAt >= RECONCILE_EVERY_MS) {
      // Set at the start and not on success: after a failure the waiting readers get the error,
      // while later reads within the 30 seconds go on without a new attempt.
      startedAt = performance.now();
      reconciling = service.reconcileOperations().finally(() => {
        reconciling = undefined;
      });
    }
    await reconciling;
    const clients = await service.deps.clients();
    const state = ofConnections(service.state(), isShown);
    return { ...state, running: assistants.running, clients, domains: AI_DOMAINS };
  };
}
