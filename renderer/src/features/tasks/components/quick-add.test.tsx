/*
 * Tests the quick-add form through its textbox and the create-request store, with the bridge's
 * `create` replaced by a spy where the saved rows matter. The cases cover Enter on an empty form,
 * a client that applies to one task only, and a request that arrives while a title is half typed.
 */
import { act, render, screen } from '@testing-library/react';
import userEvent from '@testing-library/user-event';
import { expect, it, onTestFinished, vi } from 'vitest';
import { useCreateRequestStore } from '@/stores/create-request-store';
import { ok, stubBridge } from '@/test/page-bridge';
import { signedIn } from '@/test/signed-in';
import { withCache } from '@/test/with-cache';
import { QuickAdd } from './quick-add';

signedIn();

it('leaves no error behind when Enter is pressed once more', async () => {
  stubBridge();
  render(<QuickAdd requestedFor="" epicId="" onAdded={vi.fn()} />, withCache());
  // Looks the input up afresh on each call, because the form replaces its elements when it starts
  // over.
  const title = () => screen.getByRole('textbox');
  await userEvent.type(title(), '{Enter}');
  expect(title()).toHaveFocus();
  expect(title()).toBeValid();
});

it('adds one task for the client on whose page it was asked for, and all others for nobody', async () => {
  stubBridge();
  // Echoes the row with an id, so that the form takes the save as successful and starts its next
  // round.
  const create = vi.fn(async (row: object) => ok({ ...row, id: 'task' }));
  vi.stubGlobal('api', { entity: () => ({ create }) });
  onTestFinished(() => void vi.unstubAllGlobals());
  render(<QuickAdd requestedFor="felix" epicId="" onAdded={vi.fn()} />, withCache());
  const add = (title: string) => userEvent.type(screen.getByRole('textbox'), `${title}{Enter}`);
  await add('Before the click, or after a restart');
  // An empty title shows that the next round has begun. Typing earlier could still reach the form
  // that is being saved.
  await vi.waitFor(() => expect(screen.getByRole('textbox')).toHaveValue(''));
  act(() => useCreateRequestStore.getState().requestCreate('task-manual'));
  await add('For Felix');
  await vi.waitFor(() => expect(screen.getByRole('textbox')).toHaveValue(''));
  await add('The next one');
  await vi.waitFor(() => expect(create).toHaveBeenCalledTimes(3));
  const clients = create.mock.calls.map(([row]) => ('client_id' in row ? row.client_id : null));
  // `requestedFor` is "felix" throughout, yet only the task after the request carries him: the
  // prop alone selects nobody, and the choice ends with the round.
  expect(clients).toEqual([null, 'felix', null]);
});

it('leaves a half typed task to the client for whom it was begun, and asks for the next one after it', async () => {
  stubBridge();
  const create = vi.fn(async (row: object) => ok({ ...row, id: 'task' }));
  vi.stubGlobal('api', { entity: () => ({ create }) });
  onTestFinished(() => void vi.unstubAllGlobals());
  const view = (client: string) => <QuickAdd requestedFor={client} epicId="" onAdded={vi.fn()} />;
  const { rerender } = render(view('aylin'), withCache());
  // The prop has to change before the request is made, because the form reads `requestedFor` at
  // the moment it answers.
  const askedFor = (client: string) => {
    rerender(view(client));
    act(() => useCreateRequestStore.getState().requestCreate('task-manual'));
  };
  askedFor('aylin');
  await userEvent.type(screen.getByRole('textbox'), 'Her offer');
  // The title is dirty by now, so this request has to wait and "Her offer" stays with Aylin.
  askedFor('felix');
  await userEvent.type(screen.getByRole('textbox'), '{Enter}');
  await vi.waitFor(() => expect(screen.getByRole('textbox')).toHaveValue(''));
  // Types into whatever has the focus, without clicking, and so also checks that the new round
  // focused its title.
  await userEvent.keyboard('His call{Enter}');
  await vi.waitFor(() => expect(create).toHaveBeenCalledTimes(2));
  expect(create.mock.calls).toMatchObject([
    [{ title: 'Her offer', client_id: 'aylin' }],
    [{ title: 'His call', client_id: 'felix' }],
  ]);
});
