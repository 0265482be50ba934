import type { TaskDateFilter } from '@shared/tasks/due-day';
import { useMemo } from 'react';
import { useStateFromParams } from '@/hooks/use-state-from-params';
import type { TabParams } from '@/lib/tabs/tab';
import { useAuthStore } from '@/stores/auth-store';
import {
  parseTaskFilterCriteria,
  type TaskBoardFilterCriteria,
  textOf,
} from '../lib/board-filters';
import { useSmartLists } from './use-smart-lists';

interface Filter {
  readonly listId: string;
  /** In place of the smart list's. */
  readonly day?: TaskDateFilter | undefined;
  /** In place of the smart list's, which somebody may change or delete meanwhile. */
  readonly own?: TaskBoardFilterCriteria | undefined;
}

const ofSmartList = (listId = ''): Filter => ({ listId, day: undefined, own: undefined });

/**
 * Which tasks the board shows. A smart list, also one that the tab was opened with, sets it anew;
 * without one, a trainer has their own tasks before them.
 */
export function useBoardFilter(params: TabParams) {
  const [{ listId, day, own }, change] = useStateFromParams<Filter>(
    params,
    ({ smartListId, filterCriteria }, before = ofSmartList()) => {
      if (smartListId) return ofSmartList(textOf(smartListId));
      if (!filterCriteria) return before;
      return { ...ofSmartList(), own: parseTaskFilterCriteria(filterCriteria) };
    },
  );
  const { smartLists } = useSmartLists();
  const { role, userId } = useAuthStore();
  const list = smartLists.find(({ id }) => id === listId);
  const hasList = list !== undefined;
  const stored = list?.filterCriteria;
  const mine = role === 'trainer' ? userId : undefined;
  const criteria = useMemo(
    () => own ?? parseTaskFilterCriteria(hasList ? stored : { assignee_id: mine }),
    [own, hasList, stored, mine],
  );
  return {
    criteria,
    day: day ?? (criteria.overdue ? 'overdue' : 'all'),
    listId: own || list ? listId : '',
    setCriteria: (edited: TaskBoardFilterCriteria) => change({ own: edited }),
    setDay: (picked: TaskDateFilter) => change({ day: picked }),
    smartLists,
    applyList: (id: string) => change(ofSmartList(id)),
  };
}

export type BoardFilter = ReturnType<typeof useBoardFilter>;
