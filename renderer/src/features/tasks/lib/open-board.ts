import { screenTab } from '@/lib/tabs/tab-requests';
import { openTab } from '@/stores/layout-store';

/** Opens the board with a smart list, or with criteria as one stores them. */
export const openBoard = (shown: { smartListId: string } | { filterCriteria: string }) =>
  openTab(screenTab('task-board', 'tasks.sidebar.board', shown));
