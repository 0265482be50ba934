/*
 * Connects the requests of the chat panel to the chat, the gateway and the sessions. Before its
 * action runs, each request passes the same checks for the lock and the build, and its page is
 * registered as the owner of a chat. Errors become a text and a code that the page can act on.
 */
import { AiError, requireAi } from '@shared/ai/ai-error';
import { hasAiChat } from '@shared/ai/availability';
import { aiMembers } from '@shared/bridge/members/ai';
import type { IpcFailure } from '@shared/core/ipc-response';
import { ZodError, z } from 'zod';
import { logger } from '../../../logger';
import type { DesktopPage } from '../../../platform/desktop';
import type { AiIntegration } from '../../ai/ai-integration';
import { AiCompletionError } from '../../ai/chat/chat-gateway';
import { assertUnlocked } from '../../ai/identity';
import { type Action, type Member, serveChannel } from './serve-channel';

const UNAVAILABLE = 'Der KI-Chat ist nicht verfügbar.';

function failure(error: unknown): IpcFailure & { error_code: string } {
  // The message of these two is passed on to the page. Any other error is logged, and the page
  // gets a general text instead.
  if (error instanceof AiError || error instanceof AiCompletionError) {
    return { success: false, error: error.message, error_code: error.code };
  }
  logger.warn('[AI] A chat request failed:', error);
  const error_code = error instanceof ZodError ? 'invalid_input' : 'source_unavailable';
  return { success: false, error: UNAVAILABLE, error_code };
}

/** The requests of the chat panel. Each page owns its own chat, which ends with the page. */
export function registerChatChannels({ chat, gateway, sessions }: AiIntegration): void {
  const members = aiMembers.chat;
  const owners = new Set<number>();

  function registerOwner(page: DesktopPage): void {
    // Without this, each request would add another listener to the page.
    if (owners.has(page.id)) return;
    owners.add(page.id);
    page.on('destroyed', () => {
      owners.delete(page.id);
      chat.dispose(page.id);
    });
  }

  // NoInfer leaves the data type to the member alone, so an action that returns something else
  // does not compile.
  function handleChat<Data>(member: Member<Data>, action: Action<NoInfer<Data>>): void {
    const checked: Action<Data> = (args, sender) => {
      // Comes before the exception for the status, so a locked application refuses that as well.
      assertUnlocked();
      const isStatus = member.channel === members.status.channel;
      requireAi(hasAiChat() || isStatus, 'unsupported', UNAVAILABLE);
      registerOwner(sender.page);
      return action(args, sender);
    };
    serveChannel(member, checked, failure);
  }

  handleChat(members.status, () => (hasAiChat() ? gateway.status() : chat.status()));
  handleChat(members.context, ([view], { page }) => chat.prepare(page.id, view));
  handleChat(members.send, ([turn], { page }) => chat.send(page.id, turn));
  // null and a missing id both become undefined. Anything else that is not text throws, and the
  // page gets invalid_input.
  handleChat(members.cancel, ([contextId], { page }) =>
    chat.cancel(page.id, z.string().nullish().parse(contextId) ?? undefined),
  );
  handleChat(members.account, () => gateway.account());
  handleChat(members.configure, ([settings]) => gateway.configure(settings));
  handleChat(members.connection, () => sessions.create());
}
