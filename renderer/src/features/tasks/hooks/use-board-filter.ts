import type { TaskDateFilter } from '@shared/tasks/due-day';
import { useStateFromParams } from '@/hooks/use-state-from-params';
import type { TabParams } from '@/lib/tabs/tab';
import {
  NO_CRITERIA,
  parseTaskFilterCriteria,
  type TaskBoardFilterCriteria,
  textOf,
} from '../lib/board-filters';
import { useSmartLists } from './use-smart-lists';

interface Filter {
  readonly criteria: TaskBoardFilterCriteria;
  readonly day: TaskDateFilter;
  readonly listId: string;
}

const NO_FILTER: Filter = { criteria: NO_CRITERIA, day: 'all', listId: '' };

const ofSmartList = (listId: string, criteria: unknown): Filter => ({
  criteria: parseTaskFilterCriteria(criteria),
  day: 'all',
  listId,
});

/** Which tasks the board shows. A smart list, also one that the tab was opened with, sets it anew. */
export function useBoardFilter(params: TabParams) {
  const [filter, change] = useStateFromParams<Filter>(
    params,
    ({ smartListId, filterCriteria }, before = NO_FILTER) =>
      filterCriteria ? ofSmartList(textOf(smartListId), filterCriteria) : before,
  );
  const { smartLists } = useSmartLists();
  return {
    ...filter,
    setCriteria: (criteria: TaskBoardFilterCriteria) => change({ criteria }),
    setDay: (day: TaskDateFilter) => change({ day }),
    smartLists,
    applyList: (id: string) =>
      change(ofSmartList(id, smartLists.find((each) => each.id === id)?.filterCriteria)),
  };
}

export type BoardFilter = ReturnType<typeof useBoardFilter>;
