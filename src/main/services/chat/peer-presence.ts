import { failureText } from '@shared/core/failure-text';
import { logger } from '../../logger';
import { broadcast, type SendEvent } from '../broadcast';
import { mainSdkService } from '../sdk/main-sdk-service';
import { peersOf } from './memberships';
import { getChatRestService } from './rest/chat-rest-service';

/** As long as the server keeps a presence that nobody renews. */
const CHECK_INTERVAL_MS = 60_000;
/** A request's headers are limited to 8 KB on many servers, and an id takes 39 bytes. */
const IDS_PER_REQUEST = 150;

type ReadOnline = (userIds: readonly string[]) => Promise<readonly string[]>;

async function readOnline(userIds: readonly string[]): Promise<string[]> {
  const waiting = [...userIds];
  const requests: Promise<string[]>[] = [];
  while (waiting.length > 0)
    requests.push(getChatRestService().getOnlineUserIds(waiting.splice(0, IDS_PER_REQUEST)));
  return (await Promise.all(requests)).flat();
}

/**
 * Whom the windows show as online. Somebody whose computer falls asleep or loses its network sends
 * no farewell, and their presence runs out on the server without an event: so we ask.
 */
export class PeerPresence {
  /** Each with a mark of when we heard of it, since a check may be overtaken by a return. */
  readonly #online = new Map<string, object>();
  #timer: NodeJS.Timeout | undefined;

  constructor(
    private readonly read: ReadOnline,
    private readonly send: SendEvent,
  ) {}

  /** Those who share a conversation with the user; nobody when the server can't be asked. */
  async onlinePeersOf(userId: string): Promise<readonly string[]> {
    try {
      const online = await this.read(peersOf(userId));
      if (userId !== mainSdkService.getUserId()) return [];
      for (const peer of online) this.joined(peer);
      return online;
    } catch (error) {
      logger.debug('[ChatDataIPC] Failed to get online users (live):', failureText(error));
      return [];
    }
  }

  joined(userId: string): void {
    this.#online.set(userId, {});
    this.#timer ??= setInterval(() => void this.#check(), CHECK_INTERVAL_MS).unref();
  }

  left(userId: string): void {
    this.#online.delete(userId);
    if (this.#online.size === 0) this.clear();
  }

  clear(): void {
    this.#online.clear();
    clearInterval(this.#timer);
    this.#timer = undefined;
  }

  async #check(): Promise<void> {
    const shown = [...this.#online];
    try {
      const online = new Set(await this.read(shown.map(([userId]) => userId)));
      for (const [userId, mark] of shown) {
        if (online.has(userId) || this.#online.get(userId) !== mark) continue;
        this.left(userId);
        this.send('onChatPresenceLeave', { userId });
      }
    } catch (error) {
      logger.debug('[ChatPresence] Peers could not be checked:', failureText(error));
    }
  }
}

export const peerPresence = new PeerPresence(readOnline, broadcast);
