/*
 * Checks that the timeline and the report agree on which tasks are overdue, judged by the day in
 * the user's time zone and not by that of the machine.
 */
import { addDays } from '@shared/days/civil-day';
import { todayInZone } from '@shared/days/client-day';
import { render, renderHook, screen, waitFor } from '@testing-library/react';
import { expect, it, vi } from 'vitest';
import { i18n } from '@/i18n';
import { useLookupStore } from '@/stores/lookup-store';
import { ok, stubBridge } from '@/test/page-bridge';
import { ACCOUNT, signedIn } from '@/test/signed-in';
import { withCache } from '@/test/with-cache';
import { useTaskReport } from '../hooks/use-task-report';
import { TaskTimelinePage } from './task-timeline-page';

signedIn();

// These zones lie at UTC+14 and UTC-11, 25 hours apart, so their calendar days differ at any
// moment. Code that used the machine's day would therefore fail in at least one of them.
it.each(['Pacific/Kiritimati', 'Pacific/Pago_Pago'])(
  'shows the same as overdue in the timeline and in reports when the calendar is that of %s',
  async (timezone) => {
    useLookupStore.getState().updateProfile({ id: ACCOUNT.userId, timezone });
    // Due yesterday, today and tomorrow in that zone. Only the first is overdue, as a task due
    // today still has its day.
    const items = [-1, 0, 1].map((days) => {
      const due_date = addDays(todayInZone(timezone), days);
      return { id: due_date, title: `Due ${days}`, status: 'todo', due_date };
    });
    stubBridge();
    const getPageAdvanced = async () => ok({ items, total: items.length });
    vi.stubGlobal('api', {
      entity: (name: string) => ({
        getPageAdvanced:
          name === 'tasks' ? getPageAdvanced : async () => ok({ items: [], total: 0 }),
      }),
    });
    render(<TaskTimelinePage />, withCache());
    await screen.findAllByText('Due 1');
    const marks = screen.queryAllByLabelText(i18n.t('tasks.daily.overdue'));
    // Comparing the whole list also rules out a mark on the other two tasks.
    expect(marks.map((mark) => mark.parentElement?.textContent)).toEqual([
      expect.stringContaining('Due -1'),
    ]);
    const { result } = renderHook(() => useTaskReport('all').data?.summary, withCache());
    await waitFor(() => expect(result.current).toMatchObject({ overdueTasks: 1 }));
  },
);
