/*
 * Gives each chat context its tools, backed by a cache of open client contexts. A request finds
 * the integrated connection, looks up the grant for the client and contract, and then reuses or
 * opens a context for exactly that grant. The cache closes what it evicts, so a context handed out
 * earlier can end while a chat still refers to it.
 */
import { requireAi } from '@shared/ai/ai-error';
import type { AiChatContext } from '@shared/ai/chat';
import type { AiConnection, AiGrant } from '@shared/ai/records';
import { isText } from '@shared/core/guards';
import type { AiService } from '../ai-service';
import type { AiChatGateway } from './chat-gateway';
import { type AiChatToolAccess, aiChatTools, dataOf, NO_CLIENT_TOOLS } from './chat-tools';

const MAX_CONTEXTS = 40;
const NOT_GRANTED = 'Gib die Daten für diesen Kunden frei.';

/** The client contexts that the chat holds open, shared by all windows. */
export class AiChatSessions {
  /** By connection and grant, the first opened first. */
  readonly #contexts = new Map<string, string>();

  constructor(
    private readonly service: AiService,
    private readonly gateway: Pick<AiChatGateway, 'context'>,
  ) {}

  create(): AiConnection {
    return this.#connection() ?? this.service.createConnection('integrated');
  }

  /** Its revision ties a completion to the grant and to the server's privacy view alike. */
  async tools(chatContext: AiChatContext): Promise<AiChatToolAccess> {
    const access = await this.#access(chatContext);
    return {
      ...access,
      // Asks again at each call: the grant part comes first, and if it is refused the server is
      // not asked for its privacy revision.
      authorize: async (context) =>
        JSON.stringify({
          grant: await access.authorize(context),
          privacy: await this.gateway.context(context),
        }),
    };
  }

  clear(): void {
    for (const contextId of this.#contexts.values()) this.service.closeInternalContext(contextId);
    this.#contexts.clear();
  }

  #connection(): AiConnection | undefined {
    const { connections } = this.service.state();
    return connections.find(({ provider, revoked }) => provider === 'integrated' && !revoked);
  }

  async #access({ clientId, contractId }: AiChatContext): Promise<AiChatToolAccess> {
    // A view without a client or contract still gets an access object, only without tools, so the
    // chat can answer there too.
    if (!clientId || !contractId) return NO_CLIENT_TOOLS;
    const connectionId = this.#connection()?.id ?? '';
    const grant = this.service.grantOf({ connectionId, clientId, contractId });
    requireAi(grant?.domains.length, 'scope_denied', NOT_GRANTED);
    return aiChatTools(this.service, grant.connectionId, await this.#contextFor(grant));
  }

  async #contextFor(grant: AiGrant): Promise<string> {
    const { connectionId, clientId, contractId } = grant;
    // The whole grant is part of the key, so a changed grant misses and opens a new context. The
    // old one stays open until it is evicted or cleared.
    const key = JSON.stringify([connectionId, grant]);
    const known = this.#contexts.get(key);
    if (known) return known;

    const result = await this.service.openIntegratedContext(connectionId, clientId, contractId);
    const opened = dataOf(result).context_id;
    requireAi(isText(opened), 'scope_denied', NOT_GRANTED);
    // Another request may have opened the same client meanwhile.
    const rival = this.#contexts.get(key);
    // The first one stored wins, since its id may already be in use. From this check to the `set`
    // below nothing awaits, so no other request can come between.
    if (rival) {
      this.service.closeInternalContext(opened);
      return rival;
    }
    // A map iterates in insertion order, so this is the entry opened first, not the one used least
    // recently. Evicting before the insert keeps the size at 40 or less.
    const [oldest] = this.#contexts;
    if (oldest && this.#contexts.size >= MAX_CONTEXTS) {
      this.#contexts.delete(oldest[0]);
      this.service.closeInternalContext(oldest[1]);
    }
    this.#contexts.set(key, opened);
    return opened;
  }
}
