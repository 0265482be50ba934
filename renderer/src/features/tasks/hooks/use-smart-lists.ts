/*
 * Reads the company's smart lists by name, keeps the shared ones and those that the signed-in user
 * created, and offers the writes for them.
 */
import { useEntityWrites } from '@/hooks/use-entity';
import { useAuthStore } from '@/stores/auth-store';
import type { SmartListFormData } from '../lib/task-forms';
import { toSmartListItem } from '../lib/task-models';
import { queryState, useCompanyRows } from './use-company-rows';

/** The shared lists and the user's own. */
export function useSmartLists() {
  const userId = useAuthStore((auth) => auth.userId);
  const query = useCompanyRows('smartLists', 'name');
  // The query filters by company alone, so the creator is compared here.
  const smartLists = (query.data ?? [])
    .map(toSmartListItem)
    .filter((list) => list.isShared || list.creatorId === userId);
  return { smartLists, ...queryState(query) };
}

export function useCreateSmartList() {
  const userId = useAuthStore((auth) => auth.userId);
  const { create } = useEntityWrites('smartLists');
  // The creator comes after the data and so wins over a creator_id among them.
  return (data: SmartListFormData & { filter_criteria?: object }) =>
    create({ ...data, creator_id: userId });
}

export const useUpdateSmartList = () => useEntityWrites('smartLists').update;
export const useDeleteSmartList = () => useEntityWrites('smartLists').remove;
