/*
 * Checks that a client can be picked as the source of a copy for themselves. The roster holds one
 * client, whose ID is also the current client's, so the option would be missing if the picker left
 * that client out.
 */
import { fireEvent, render, screen } from '@testing-library/react';
import { expect, it, vi } from 'vitest';
import { ok, stubBridge } from '@/test/page-bridge';
import { signedIn } from '@/test/signed-in';
import { withCache } from '@/test/with-cache';
import { CopyFromClientTab } from './copy-from-client-tab';

signedIn();

it("copies the client's own plans, too, so that a race programme can be moved", async () => {
  const items = [{ id: 'kim', firstName: 'Kim', lastName: 'Berg', email: '' }];
  stubBridge({ getClientRoster: async () => ok({ items, total: 1 }) });
  const onChange = vi.fn();
  const source = { clientId: null, planId: null };
  render(
    <CopyFromClientTab currentClientId="kim" source={source} onChange={onChange} />,
    withCache(),
  );
  fireEvent.focus(screen.getByRole('combobox'));
  fireEvent.click(screen.getByRole('combobox'));
  fireEvent.click(await screen.findByRole('option', { name: /Kim/ }));
  // The plan is null because picking a client only settles whose plans are listed next.
  expect(onChange).toHaveBeenCalledWith({ clientId: 'kim', planId: null });
});
