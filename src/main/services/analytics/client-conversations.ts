import { groupIds } from '@shared/people/group-ids';
import type { SlicedReader } from './sliced-reader';

/** The conversations in which any of the clients takes part, each with those who do. */
export async function buildConversationClientMap(
  read: SlicedReader,
  clientIds: Iterable<string>,
): Promise<Map<string, string[]>> {
  const participants = await read.over(clientIds, (user_id, reader) =>
    reader.rows('chat_conversation_participants', { where: { user_id } }),
  );
  return groupIds(participants.map(({ conversation_id, user_id }) => [conversation_id, user_id]));
}
