import type { ChatMessage } from '@shared/chat/records';
import { slices } from '@shared/core/slices';
import { MINUTE_MS } from '@shared/days/civil-day';
import { heavyTurn } from '../../heavy-turn';
import { mirrorReader } from '../../persistence/reader/mirror-reader';
import { mainSdkService } from '../../sdk/main-sdk-service';
import { serverNow } from '../../server-clock';
import { sdkSyncService } from '../../sync/sdk-sync-service';

const PARTICIPANTS = 'chat_conversation_participants';
/** Tell which messages are still news, and what a conversation of last night is called. */
const PULLED_FIRST = [PARTICIPANTS, 'chat_conversations'];
const QUIET_MS = 500;
const MESSAGES_PER_TURN = 10;

const timeOf = ({ created_at }: ChatMessage): number => Date.parse(created_at ?? '');

function isReadBy(user_id: string, { conversation_id, ...message }: ChatMessage): boolean {
  const member = mirrorReader.first(PARTICIPANTS, { where: { conversation_id, user_id } });
  return Date.parse(member?.last_read_at ?? '') >= timeOf(message);
}

/** Null for one that was deleted meanwhile, by itself or with its conversation. */
function asItReadsNow(message: ChatMessage): ChatMessage | null {
  const conversationId = message.conversation_id ?? '';
  const conversation = mirrorReader
    .byIds('chat_conversations', [conversationId], { includeDeleted: true })
    .get(conversationId);
  if (conversation?.deleted_at) return null;
  return message.id ? mirrorReader.get('chat_messages', message.id) : message;
}

function newestOfEach(messages: readonly ChatMessage[]): ReadonlySet<ChatMessage> {
  const newest = new Map<unknown, ChatMessage>();
  for (const message of messages) {
    const known = newest.get(message.conversation_id);
    if (!known || timeOf(known) <= timeOf(message)) newest.set(message.conversation_id, message);
  }
  return new Set(newest.values());
}

/** `isNewest`: of its conversation, and so the only one that is worth a banner. */
type Announce = (message: ChatMessage, isNewest: boolean) => void;

/** Gathers what has piled up, and announces what is left of it and was not read elsewhere. */
export class MessageBacklog {
  #messages: ChatMessage[] = [];
  #timer: NodeJS.Timeout | undefined;

  constructor(
    private readonly userId: string,
    private readonly catchUp: () => Promise<unknown> | null,
    private readonly announce: Announce,
  ) {}

  /** Written while this machine was asleep, without a connection or the application closed. */
  concerns(message: ChatMessage): boolean {
    return this.catchUp() !== null || serverNow() - timeOf(message) > MINUTE_MS;
  }

  add(message: ChatMessage): void {
    this.#messages.push(message);
    this.#announceSoon();
  }

  #announceSoon(): void {
    clearTimeout(this.#timer);
    this.#timer = setTimeout(() => {
      const catchUp = this.catchUp();
      if (catchUp) void catchUp.then(() => this.#announceSoon());
      else void this.#announceUnread();
    }, QUIET_MS).unref();
  }

  async #announceUnread(): Promise<void> {
    const messages = this.#messages;
    this.#messages = [];
    await Promise.allSettled(PULLED_FIRST.map((table) => sdkSyncService.syncSingleTable(table)));
    const news: ChatMessage[] = [];
    await this.#forEach(messages, (message) => {
      const current = asItReadsNow(message);
      if (current && !isReadBy(this.userId, current)) news.push(current);
    });
    const newest = newestOfEach(news.filter(({ sender_id }) => sender_id !== this.userId));
    await this.#forEach(news, (message) => this.announce(message, newest.has(message)));
  }

  /** Stops once the account has gone. */
  async #forEach(messages: readonly ChatMessage[], work: (message: ChatMessage) => void) {
    for (const some of slices(messages, MESSAGES_PER_TURN)) {
      await heavyTurn();
      if (mainSdkService.getUserId() !== this.userId) return;
      some.forEach(work);
    }
  }
}
