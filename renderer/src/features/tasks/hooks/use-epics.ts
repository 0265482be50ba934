/*
 * Joins the company's epics with the task list, so that each epic is built from its row and its
 * own tasks, and offers the writes for epics. Search and status are applied after the join, on the
 * loaded rows.
 */
import { groupBy } from '@shared/core/group-by';
import { containsText } from '@shared/text/contains-text';
import { useMemo } from 'react';
import { useEntityWrites } from '@/hooks/use-entity';
import { useAuthStore } from '@/stores/auth-store';
import type { EpicFormData } from '../lib/task-forms';
import { toEpicListItem } from '../lib/task-models';
import { queryState, useCompanyRows } from './use-company-rows';
import { useTasks } from './use-tasks';

/** The company's epics by title, with their progress. */
export function useEpics({ search = '', status = '' } = {}) {
  const query = useCompanyRows('epics', 'title');
  const list = useTasks();
  // Tasks without an epic land under a key that no epic row looks up.
  const byEpic = useMemo(() => groupBy(list.tasks, ({ epicId }) => epicId), [list.tasks]);
  const epics = (query.data ?? [])
    .map((row) => toEpicListItem(row, byEpic.get(row.id)))
    .filter(
      (epic) =>
        containsText(search, epic.title, epic.description) && (!status || epic.status === status),
    );
  // The entries after the spread replace those of the epics query, so that the task list counts
  // too. The loading flags remain those of the epics query.
  return {
    epics,
    ...queryState(query),
    hasData: query.data !== undefined && list.hasData,
    error: query.error ?? list.error,
    refetch: () => Promise.all([query.refetch(), list.refetch()]),
  };
}

/**
 * An emptied date is '' in the form and null in the row.
 */
export const toEpicColumns = (data: EpicFormData) => ({
  ...data,
  start_date: data.start_date || null,
  end_date: data.end_date || null,
});

export function useCreateEpic() {
  const userId = useAuthStore((auth) => auth.userId);
  const { create } = useEntityWrites('epics');
  return (data: EpicFormData) => create({ ...toEpicColumns(data), creator_id: userId });
}

export const useUpdateEpic = () => useEntityWrites('epics').update;
export const useDeleteEpic = () => useEntityWrites('epics').remove;

/** A saved filter may name an epic that was deleted since. */
export function useIsDeletedEpic(epicId: string | null | undefined): boolean {
  // While the epics load, data is undefined and the answer is false. Once loaded, an empty list
  // makes any id a deleted one.
  const { data: epics } = useCompanyRows('epics', 'title');
  return Boolean(epicId && epics?.every(({ id }) => id !== epicId));
}
