/*
 * Tests the custom field editor against a stubbed bridge that keeps its value rows in memory. Each
 * test renders through `show`, which returns the spies and the mutable `mirror`, so a test can
 * make reads fail after the first render and then refresh the cache. The cases cover group
 * headings, failed reads and the ids of new rows.
 */
import { act, cleanup, fireEvent, render, screen, waitFor } from '@testing-library/react';
import { expect, it, vi } from 'vitest';
import { ok, stubBridge } from '@/test/page-bridge';
import { signedIn } from '@/test/signed-in';
import { withCache } from '@/test/with-cache';
import { CustomFieldEditor } from './custom-field-editor';

signedIn();

const JOB = {
  id: 'job',
  name: 'Job',
  field_group: 'Everyday life',
  field_type: 'text',
  applies_to: ['client'],
  is_visible: true,
};

function show({ isFailing = false } = {}) {
  // An object, not loose variables, because the stub reads `isFailing` at each call and a test
  // changes it later.
  const mirror = { isFailing, rows: [] as object[] };
  const write = async (fields: { readonly id?: string }) => {
    // The spread comes last, so an id sent by the editor replaces 'row'.
    mirror.rows = [{ id: 'row', field_definition_id: JOB.id, ...fields }];
    return ok(mirror.rows[0]);
  };
  const create = vi.fn(write);
  const update = vi.fn((_id: string, fields: object) => write(fields));
  stubBridge();
  vi.stubGlobal('api', {
    entity: (name: string) => ({
      create,
      update,
      async getPageAdvanced() {
        // Other entities get the definition and never fail, so `isFailing` affects the stored
        // values alone.
        if (name !== 'customFieldValues') return ok({ items: [JOB], total: 1 });
        if (mirror.isFailing) return { success: false, error: 'Unreadable', status: 400 };
        return ok({ items: mirror.rows, total: mirror.rows.length });
      },
    }),
  });
  const { cache, wrapper } = withCache();
  render(<CustomFieldEditor entityType="client" entityId="anna" />, { wrapper });
  return { mirror, create, update, refresh: () => act(() => cache.invalidateQueries()) };
}

function enter(field: HTMLElement, value: string): void {
  fireEvent.change(field, { target: { value } });
  fireEvent.blur(field);
}

it('names the group of a field', async () => {
  show();
  await screen.findByRole('heading', { name: 'Everyday life' });
});

it('shows no empty field for a value that it could not load', async () => {
  show({ isFailing: true });
  await screen.findByRole('alert');
  expect(screen.queryByLabelText('Job')).toBeNull();
});

it('keeps the input, unsaved, while a refresh fails', async () => {
  const { mirror, create, refresh } = show();
  const field = await screen.findByLabelText('Job');
  mirror.isFailing = true;
  await refresh();
  await screen.findByRole('alert');
  // The async `act` lets a refused save settle first; without it the check on `create` could pass
  // too early.
  await act(async () => enter(field, 'Baker'));
  expect(field).toHaveValue('Baker');
  expect(create).not.toHaveBeenCalled();
});

// Both quick saves go out as creates, because the second leaves before the first row has been read
// back. They are harmless if they carry one id.
it('makes one row of two quick saves, and the same one as a colleague who fills the field', async () => {
  const own = show();
  const field = await screen.findByLabelText('Job');
  enter(field, 'Bake');
  enter(field, 'Baker');
  await waitFor(() => expect(own.create).toHaveBeenCalledTimes(2));
  // Removes the first editor, or the next lookup would find two fields labelled "Job". The second
  // `show` starts with a new cache and no rows, like another user's computer.
  cleanup();
  const theirs = show();
  enter(await screen.findByLabelText('Job'), 'Cook');
  await waitFor(() => expect(theirs.create).toHaveBeenCalledOnce());
  const made = [...own.create.mock.calls, ...theirs.create.mock.calls];
  // Three creates, two from here and one from the colleague, must shrink to a set of one id.
  expect(new Set(made.map(([row]) => row.id))).toEqual(new Set([expect.any(String)]));
});
