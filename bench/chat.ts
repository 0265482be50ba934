/**
 * The chat's queries on 500 conversations with 200,000 messages. Each longest stall of the main
 * loop is compared with the 50 ms for which it may be blocked.
 */

import { listConversations } from '@main/services/conversations/conversation-list';
import { getMessages } from '@main/services/conversations/message-page';
import { searchMessages } from '@main/services/conversations/search-messages';
import { installHealthProtection } from '@main/services/persistence/health/install';
import { type MirrorRow, sdkStorage } from '@main/services/persistence/sdk-storage';
import { type Figure, STALL_MS } from './measuring/figure';
import { onStandInDesktop } from './measuring/on-stand-in-desktop';
import { instant, list, uuid } from './measuring/sample-values';
import { longestStall, median, milliseconds } from './measuring/times';

const CONVERSATIONS = 500;
const MESSAGES = 200_000;
const TRAINER = uuid(4, 0);

/**
 * Wraps around, so that rows are dealt out evenly: message 500 is again in conversation 0, and
 * each conversation gets 200,000 / 500 = 400 messages.
 */
const conversation = (n: number) => uuid(1, n % CONVERSATIONS);

/**
 * Rows 0 to 499 put the trainer into each conversation, rows 500 to 999 add one other person to
 * each: row 501 puts user 501 into conversation 1.
 */
const member = (n: number): MirrorRow => ({
  id: uuid(2, n),
  conversation_id: conversation(n),
  user_id: n < CONVERSATIONS ? TRAINER : uuid(4, n),
  is_active: true,
  unread_count: n % 3,
});

/**
 * 7919 shares no factor with 200,000, so the ids are unique but don't follow the time: n = 25
 * gives 197,975 and n = 26 gives 5,894. The other sender is the second member of the same
 * conversation. Only message 0 lacks the common word and has the rare one, on which the expected
 * counts of the searches rest.
 */
const message = (n: number): MirrorRow => ({
  id: uuid(5, (n * 7919) % MESSAGES),
  conversation_id: conversation(n),
  company_id: uuid(3, 0),
  sender_id: n % 2 === 0 ? TRAINER : uuid(4, CONVERSATIONS + (n % CONVERSATIONS)),
  content: n === 0 ? 'Überkopfdrücken zwickt' : `Stark! Nächste Woche legen wir ${n} g drauf.`,
  status: 'read',
  is_edited: false,
  is_pinned: false,
  created_at: instant(n),
  updated_at: instant(n),
});

/**
 * Stores in batches of 5,000, so that the rows of a large table don't all exist at once. The last
 * batch is cut to what is left: 1,000 members make one batch of 1,000.
 */
function fill(table: string, count: number, row: (n: number) => MirrorRow): void {
  for (let from = 0; from < count; from += 5000) {
    sdkStorage.storeServerRows(
      table,
      list(Math.min(5000, count - from), (n) => row(from + n)),
    );
  }
}

async function measure(
  name: string,
  expected: number,
  query: (round: number) => readonly unknown[] | Promise<readonly unknown[]>,
): Promise<Figure> {
  const stalls: number[] = [];
  const times: number[] = [];
  for (let round = 0; round < 5; round += 1) {
    const work = async () => {
      // A query that finds too little would look fast, so a wrong number of rows ends the run.
      const { length } = await query(round);
      if (length !== expected) throw new Error(`${name} returned ${length} rows`);
    };
    // One run gives both numbers: the inner call pushes the longest stall, the outer one returns
    // the time of the whole.
    times.push(await milliseconds(async () => stalls.push(await longestStall(work))));
  }
  const stall = median(stalls);
  const note = `stall ${stall.toFixed(1)} ms of ${STALL_MS}, in all ${median(times).toFixed(1)} ms`;
  // A stall of 25 ms against 50 ms gives a ratio of 0.5. Only the stall is held to the limit; the
  // whole time is just noted.
  return { name, ratio: stall / STALL_MS, limit: 1, note };
}

export const run = () =>
  onStandInDesktop(async (): Promise<readonly Figure[]> => {
    installHealthProtection();
    await sdkStorage.initialize();
    sdkStorage.bindOwner(TRAINER);
    fill('chat_conversations', CONVERSATIONS, (n) => ({ id: conversation(n), is_group: false }));
    fill('chat_conversation_participants', 2 * CONVERSATIONS, member);
    fill('chat_messages', MESSAGES, message);
    const figures = [
      await measure('chat: the list of 500 conversations', CONVERSATIONS, () =>
        listConversations(TRAINER),
      ),
      await measure('chat: a page of 100 messages', 100, (round) =>
        getMessages(conversation(round)),
      ),
      await measure('chat: a search for a common word', 30, () => searchMessages(TRAINER, 'woche')),
      await measure('chat: a search through 200,000 messages', 1, () =>
        searchMessages(TRAINER, 'überkopf'),
      ),
    ];
    sdkStorage.close();
    return figures;
  });
