import { jsonRecord } from '@shared/core/json-column';
import { screenTab } from '@/lib/tabs/tab-requests';
import { openTab } from '@/stores/layout-store';

/** Opens the board with the criteria as a smart list stores them. */
export const openBoard = (filterCriteria: unknown, smartListId = '') =>
  openTab(
    screenTab('task-board', 'tasks.sidebar.board', {
      request: crypto.randomUUID(),
      smartListId,
      filterCriteria: JSON.stringify(jsonRecord(filterCriteria)),
    }),
  );
