import { fireEvent, render, screen } from '@testing-library/react';
import { expect, it, vi } from 'vitest';
import { i18n } from '@/i18n';
import { ipc } from '@/lib/ipc';
import { signedIn } from '@/test/signed-in';
import { withCache } from '@/test/with-cache';
import { VacationModePanel } from './vacation-mode-panel';

signedIn();

it('names the days that failed, and keeps the form', async () => {
  await i18n.changeLanguage('en');
  vi.spyOn(ipc.dayOverrides, 'bulkSkip').mockResolvedValue({
    success: false,
    created: 7,
    errors: ['2031-01-02/survey: API 403'],
  });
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
});
