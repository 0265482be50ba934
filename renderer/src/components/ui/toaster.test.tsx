import { render, screen, waitForElementToBeRemoved } from '@testing-library/react';
import userEvent from '@testing-library/user-event';
import { toast } from 'sonner';
import { expect, it, vi } from 'vitest';
import { Toaster } from './toaster';

it('lets somebody who puts a message away go on typing', async () => {
  // Messages can be swiped away, for which they capture the pointer; jsdom has none to capture.
  Element.prototype.setPointerCapture = vi.fn();
  render(
    <>
      <input />
      <Toaster />
    </>,
  );
  toast('Saved');
  const field = screen.getByRole('textbox');
  await userEvent.type(field, 'Warm');
  await userEvent.click(await screen.findByRole('button'));
  await userEvent.keyboard('-up');
  expect(field).toHaveValue('Warm-up');
  await waitForElementToBeRemoved(() => screen.queryByText('Saved'));
});
