import type { TaskDateFilter } from '@shared/tasks/due-day';
import { useEffect, useState } from 'react';
import type { PageProps } from '@/features/contribution';
import { NO_CRITERIA, parseTaskFilterCriteria, textOf } from '../lib/board-filters';
import { useSmartLists } from './use-smart-lists';

/** Which tasks the board shows. A smart list, also one that the tab was opened with, sets it anew. */
export function useBoardFilter({ request, smartListId, filterCriteria }: PageProps['params']) {
  const [criteria, setCriteria] = useState(NO_CRITERIA);
  const [day, setDay] = useState<TaskDateFilter>('all');
  const [listId, setListId] = useState('');
  const { smartLists } = useSmartLists();

  useEffect(() => {
    if (!request || !smartListId) return;
    setListId(textOf(smartListId));
    setCriteria(parseTaskFilterCriteria(filterCriteria));
    setDay('all');
  }, [request, smartListId, filterCriteria]);

  function applyList(id: string) {
    setListId(id);
    setCriteria(parseTaskFilterCriteria(smartLists.find((each) => each.id === id)?.filterCriteria));
    setDay('all');
  }

  return { criteria, setCriteria, day, setDay, smartLists, listId, applyList };
}

export type BoardFilter = ReturnType<typeof useBoardFilter>;
