import { AI_AVAILABILITY } from '@shared/ai/availability';
import type { Release } from '@shared/core/release';
import { logger } from '../../../logger';
import { aiIntegration } from '../../ai/ai-integration';
import { followScreenLock } from '../../ai/identity';
import { registerChatChannels } from './chat-channels';
import { registerConnectionChannels } from './connection-channels';

/** Call only while holding the single-instance lock: it replaces the socket file. */
export async function startAiIntegration(): Promise<Release> {
  const integration = aiIntegration();
  const stopFollowingLock = followScreenLock();
  registerConnectionChannels(integration);
  registerChatChannels(integration);
  if (AI_AVAILABILITY.mcp) {
    // The application works without it, and the AI page says that it is down.
    await integration.assistants
      .start()
      .catch((error: unknown) => logger.warn('[AI] The local endpoint did not start:', error));
  }
  return () => {
    integration.assistants.stop();
    integration.chat.clear();
    integration.service.dispose();
    stopFollowingLock();
  };
}
