import type { PageQuery } from '@shared/page-query';

/** What a screen with the latest notes of one client asks for. */
export const latestNotesOf = (client: string): PageQuery => ({
  limit: 50,
  orderBy: 'created_at',
  orderDir: 'DESC',
  filters: [{ field: 'user_id', type: 'text', op: 'eq', value: client }],
});
