import { render, screen } from '@testing-library/react';
import userEvent from '@testing-library/user-event';
import { expect, it } from 'vitest';
import { stubBridge } from '@/test/page-bridge';
import { signedIn } from '@/test/signed-in';
import { withCache } from '@/test/with-cache';
import { QuickAdd } from './quick-add';

signedIn();

it('leaves no error behind when Enter is pressed once more', async () => {
  stubBridge();
  const ignore = () => {};
  render(<QuickAdd clientId="" epicId="" onClearClient={ignore} onAdded={ignore} />, withCache());
  const title = () => screen.getByRole('textbox');
  await userEvent.type(title(), '{Enter}');
  expect(title()).toHaveFocus();
  expect(title()).toBeValid();
});
