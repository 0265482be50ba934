/*
 * Checks what the holiday form says about days that could not be saved, about exceptions that it
 * is going to replace, and about a range that lies long in the past. Saving is stubbed at
 * `ipc.dayOverrides.bulkSkip`, and stored exceptions come from a stubbed global `api`. Expected
 * lines are spelled out in English, so those tests set the language first.
 */
import { addDays } from '@shared/days/civil-day';
import { todayLocalKey } from '@shared/text/format-date';
import { fireEvent, render, screen } from '@testing-library/react';
import { toast } from 'sonner';
import { expect, it, onTestFinished, vi } from 'vitest';
import { i18n } from '@/i18n';
import { ipc } from '@/lib/ipc';
import { signedIn } from '@/test/signed-in';
import { withCache } from '@/test/with-cache';
import { VacationModePanel } from './vacation-mode-panel';

signedIn();

it('names the days that failed, keeps the form, and tells what the others have replaced', async () => {
  await i18n.changeLanguage('en');
  // A partial failure: seven entries were made and one was refused. The error text carries day,
  // feature and reason, which the form takes apart to build its line.
  vi.spyOn(ipc.dayOverrides, 'bulkSkip').mockResolvedValue({
    success: false,
    created: 7,
    errors: ['2031-01-02/survey: API 403'],
    replacedOther: true,
  });
  const warning = vi.spyOn(toast, 'warning');
  const onClose = vi.fn();
  const { wrapper } = withCache();
  render(
    <VacationModePanel defaultStart="2031-01-01" defaultEnd="2031-01-02" onClose={onClose} />,
    {
      wrapper,
    },
  );
  fireEvent.submit(screen.getByRole('form'));
  expect((await screen.findByRole('listitem')).textContent).toBe(
    '02.01.2031 · Check-in: You are not allowed to do that.',
  );
  expect(onClose).not.toHaveBeenCalled();
  // The warning about a replaced entry is due even though the save as a whole has failed.
  expect(warning.mock.lastCall?.[0]).toBe(i18n.t('workouts.overrides.replacedOther'));
});

/**
 * Day and feature together make the id, so two exceptions in one list need to differ in at least
 * one of them.
 */
const exception = (day: string, feature: string, note: string, mode = 'skip') => ({
  ...{ id: day + feature, user_id: 'c', mode, override_date: day },
  ...{ feature, note },
});

/**
 * Serves the given rows in the given order for a list read, and takes the stubs and spies away
 * again when the calling test ends.
 */
function storeExceptions(items: readonly object[]): void {
  const getPageAdvanced = async () => ({ success: true, data: { items, total: items.length } });
  const get = async () => ({ success: true, data: { id: 'k', client_id: 'c' } });
  vi.stubGlobal('api', { entity: () => ({ getPageAdvanced, get }) });
  onTestFinished(() => void vi.unstubAllGlobals().restoreAllMocks());
}

it('does not call what it is writing an exception to be replaced', async () => {
  storeExceptions([exception('2031-01-02', 'workout', 'Holiday')]);
  // A promise that is never settled keeps the form in its saving state, in which the list must be
  // gone.
  vi.spyOn(ipc.dayOverrides, 'bulkSkip').mockReturnValue(new Promise(() => {}));
  const day = { defaultStart: '2031-01-02', defaultEnd: '2031-01-02' };
  render(<VacationModePanel clientContractId="k" {...day} onClose={vi.fn()} />, withCache());
  // The list has to be seen first, or its absence later would prove nothing.
  await screen.findByRole('listitem');
  fireEvent.submit(screen.getByRole('form'));
  await vi.waitFor(() => expect(screen.queryByRole('listitem')).toBeNull());
});

it('names the exceptions that a holiday would replace', async () => {
  await i18n.changeLanguage('en');
  // The rows come newest first and are expected oldest first. 9 January lies one day after the end
  // of the range and is left out.
  storeExceptions([
    exception('2031-01-09', 'workout', 'Later'),
    exception('2031-01-03', 'survey', 'Holiday'),
    exception('2031-01-02', 'nutrition', 'Birthday', 'replace'),
  ]);
  const days = { defaultStart: '2031-01-01', defaultEnd: '2031-01-08' };
  render(<VacationModePanel clientContractId="k" {...days} onClose={vi.fn()} />, withCache());
  const named = await screen.findAllByRole('listitem');
  expect(named.map(({ textContent }) => textContent)).toEqual([
    '02.01.2031 · Nutrition · Replaced · Birthday',
    '03.01.2031 · Check-in · Skipped · Holiday',
  ]);
});

// Both dates start as today, which gives no hint. Moving the first day back by 365 days brings it
// up.
it('asks about a holiday of the old year, which would excuse nobody', () => {
  render(<VacationModePanel onClose={vi.fn()} />, withCache());
  const firstDay = screen.getByLabelText(i18n.t('common.dateRange.from'));
  expect(firstDay).not.toHaveAccessibleDescription();
  fireEvent.change(firstDay, { target: { value: addDays(todayLocalKey(), -365) } });
  expect(firstDay).toHaveAccessibleDescription(i18n.t('clients.planList.longPast'));
});
