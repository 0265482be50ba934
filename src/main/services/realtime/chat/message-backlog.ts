import type { ChatMessage } from '@shared/chat/records';
import { MINUTE_MS } from '@shared/days/civil-day';
import { heavyTurn } from '../../heavy-turn';
import { mirrorReader } from '../../persistence/reader/mirror-reader';
import { mainSdkService } from '../../sdk/main-sdk-service';
import { serverNow } from '../../server-clock';
import { sdkSyncService } from '../../sync/sdk-sync-service';

const PARTICIPANTS = 'chat_conversation_participants';
const QUIET_MS = 500;
const MESSAGES_PER_TURN = 10;

/** Written while this machine was asleep or the application closed. */
export const isBacklog = ({ created_at }: ChatMessage): boolean =>
  serverNow() - Date.parse(created_at ?? '') > MINUTE_MS;

function isReadBy(user_id: string, { conversation_id, created_at }: ChatMessage): boolean {
  const member = mirrorReader.first(PARTICIPANTS, { where: { conversation_id, user_id } });
  return Date.parse(member?.last_read_at ?? '') >= Date.parse(created_at ?? '');
}

/** `isLast`: the conversation's newest, which alone is worth a banner. */
type Announce = (message: ChatMessage, isLast: boolean) => void;

/** Gathers what has piled up, and announces what was not read on another device meanwhile. */
export class MessageBacklog {
  #messages: ChatMessage[] = [];
  #timer: NodeJS.Timeout | undefined;

  constructor(
    private readonly userId: string,
    private readonly announce: Announce,
  ) {}

  add(message: ChatMessage): void {
    this.#messages.push(message);
    clearTimeout(this.#timer);
    this.#timer = setTimeout(() => void this.#announceUnread(), QUIET_MS).unref();
  }

  async #announceUnread(): Promise<void> {
    const messages = this.#messages;
    this.#messages = [];
    await sdkSyncService.syncSingleTable(PARTICIPANTS).catch(() => undefined);
    const last = new Map(messages.map((message) => [message.conversation_id, message]));
    for (const [position, message] of messages.entries()) {
      if (position % MESSAGES_PER_TURN === 0) await heavyTurn();
      if (mainSdkService.getUserId() !== this.userId) return;
      if (!isReadBy(this.userId, message))
        this.announce(message, last.get(message.conversation_id) === message);
    }
  }
}
