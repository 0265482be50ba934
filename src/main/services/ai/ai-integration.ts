import { hasAiChat } from '@shared/ai/availability';
import { broadcast } from '../broadcast';
import { AiService } from './ai-service';
import { AiChatGateway } from './chat/chat-gateway';
import { AiChatService } from './chat/chat-service';
import { AiChatSessions } from './chat/chat-sessions';
import { createAiDeps } from './create-ai-deps';
import { aiIdentity } from './identity';
import { OutsideAssistants } from './outside-assistants';

/** The AI service and its two kinds of callers. One for the whole process, whoever is signed in. */
export class AiIntegration {
  readonly service = new AiService(createAiDeps(() => broadcast('ai.onAiChanged')));
  readonly assistants = new OutsideAssistants(this.service);
  readonly gateway = new AiChatGateway(aiIdentity);
  readonly sessions = new AiChatSessions(this.service, this.gateway);
  readonly chat = new AiChatService({
    identity: aiIdentity,
    enabled: hasAiChat,
    provider: () => this.gateway.provider(),
    tools: (context) => this.sessions.tools(context),
  });

  /** After a grant has changed, no conversation may go on with what it read before. */
  invalidateChat(): void {
    this.chat.clear();
    this.sessions.clear();
    broadcast('ai.onAiChatInvalidated');
  }
}

let current: AiIntegration | undefined;

export function aiIntegration(): AiIntegration {
  current ??= new AiIntegration();
  return current;
}

export function clearAiForLogout(): void {
  current?.chat.clear();
  current?.sessions.clear();
  current?.service.forgetContexts();
}
