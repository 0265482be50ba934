/*
 * Reads the two newest notes filed under a client and the two newest messages the client sent,
 * each as a single page sorted by creation time, newest first.
 */
import { useEntityPageAdvanced } from '@/hooks/use-entity';
import { whereEquals } from '@/lib/query/filters';

const latestTwo = (field: string, clientId: string) => ({
  offset: 0,
  limit: 2,
  orderBy: 'created_at',
  orderDir: 'DESC' as const,
  filters: [whereEquals(field, clientId)],
});

export const useLatestNotes = (clientId: string) =>
  useEntityPageAdvanced('clientNotes', latestTwo('user_id', clientId));

/** What the client wrote, in any conversation. */
export const useLatestMessages = (clientId: string) =>
  useEntityPageAdvanced('chatMessages', latestTwo('sender_id', clientId));
