/*
 * Answers the AI page's requests about connections, grants and approvals, each on its own channel
 * through `serveChannel`. A request passes the sender check there, then the availability and lock
 * checks that `handler` adds, and only then reaches its action. Actions parse ids and grants
 * before handing them to the integration. While `AI_AVAILABILITY.mcp` is off, revoking, granting
 * and deciding on operations are limited to connections whose provider is `integrated`.
 */
import { AiError, requireAi } from '@shared/ai/ai-error';
import { AI_AVAILABILITY } from '@shared/ai/availability';
import { grantSchema, uid } from '@shared/ai/records';
import { aiMembers } from '@shared/bridge/members/ai';
import type { IpcFailure } from '@shared/core/ipc-response';
import { z } from 'zod';
import { logger } from '../../../logger';
import type { AiIntegration } from '../../ai/ai-integration';
import { withdrawSecret } from '../../ai/endpoint/connection-secrets';
import { assertUnlocked } from '../../ai/identity';
import { uiStateReader } from '../../ai/ui-state';
import { type Action, type Member, serveChannel } from './serve-channel';

/**
 * An `AiError` carries a sentence meant for the page. Anything else is logged here and replaced by
 * one general sentence, so internal details stay in the log.
 */
function failure(error: unknown): IpcFailure {
  if (error instanceof AiError) return { success: false, error: error.message };
  logger.warn('[AI] A request failed:', error);
  return { success: false, error: 'Die KI-Verbindung konnte nicht bearbeitet werden.' };
}

/**
 * The checks run on each request, not at registration, so a lock that falls later still counts.
 * What they throw is turned into an answer by `failure`.
 */
const handler =
  (openToChat: boolean) =>
  <Data>(member: Member<Data>, action: Action<NoInfer<Data>>) => {
    const checked: Action<Data> = (args, sender) => {
      const isOn = AI_AVAILABILITY.mcp || (openToChat && AI_AVAILABILITY.chat);
      requireAi(isOn, 'unsupported', 'Diese KI-Funktion ist derzeit deaktiviert.');
      assertUnlocked();
      return action(args, sender);
    };
    serveChannel(member, checked, failure);
  };

const handle = handler(true);
/**
 * With `mcp` off and `chat` on, these channels refuse while those of `handle` still answer.
 */
const handleForAssistants = handler(false);

/** The requests of the AI page: connections, grants and approvals. */
export function registerConnectionChannels(integration: AiIntegration): void {
  const { service, assistants } = integration;

  /** An earlier build may have left outside connections behind. */
  function requireServed(connectionId: string | undefined): void {
    if (AI_AVAILABILITY.mcp) return;
    // An unknown operation arrives as undefined and is refused here. With `mcp` on it would pass,
    // and the service gets the id.
    const provider = connectionId && service.connection(connectionId).provider;
    requireAi(provider === 'integrated', 'unsupported', 'MCP ist derzeit deaktiviert.');
  }

  function servedOperation(argument: unknown): string {
    const operationId = uid.parse(argument);
    requireServed(service.state().operations.find(({ id }) => id === operationId)?.connectionId);
    return operationId;
  }

  handle(aiMembers.state, uiStateReader(integration));
  handle(aiMembers.revoke, async ([connectionId]) => {
    // Read before the revoke, because the provider still decides afterwards whether a secret has
    // to be withdrawn.
    const { id, provider } = service.connection(uid.parse(connectionId));
    requireServed(id);
    service.revoke(id);
    integration.invalidateChat();
    if (provider !== 'integrated') await withdrawSecret(id);
  });
  handle(aiMembers.grant, async ([argument]) => {
    const grant = grantSchema.parse(argument);
    requireServed(grant.connectionId);
    await service.grant(grant);
    integration.invalidateChat();
  });
  handle(aiMembers.approve, ([id, revision]) =>
    service.approve(servedOperation(id), uid.parse(revision)),
  );
  handle(aiMembers.reject, ([id]) => service.reject(servedOperation(id)));

  handleForAssistants(aiMembers.connect, ([provider]) =>
    assistants.connect(z.enum(['claude', 'chatgpt']).parse(provider)),
  );
  handleForAssistants(aiMembers.configuration, ([id]) =>
    assistants.configurationFor(uid.parse(id)),
  );
  handleForAssistants(aiMembers.exportExtension, ([id], { window }) =>
    assistants.exportExtension(uid.parse(id), window),
  );
}
