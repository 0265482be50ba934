/*
 * Runs `RecipeEditor` against an in-memory server that holds a single row and can store a write
 * yet lose its response. `open` returns the editor with handles that change or inspect that row
 * behind its back. The cases cover conflicts with other people's changes, retries, publishing,
 * queued saves and refusals.
 */
import type { CompanyRecipeRow } from '@shared/nutrition/recipes';
import { expect, it, vi } from 'vitest';
import { IpcError } from '@/lib/ipc';
import { RecipeEditor } from './recipe-editor';

const FIRST: CompanyRecipeRow = {
  id: 'r',
  company_id: 'c',
  name: 'Curry',
  description: 'Hot',
  category: 'dinner',
  difficulty: 'easy',
  data: {},
  is_published: false,
  updated_at: '2026-10-01T00:00:00.000Z',
};

function open(initial: CompanyRecipeRow | null = FIRST) {
  let row = initial;
  let cuts = 0;
  const store = (fields: Partial<CompanyRecipeRow>) => {
    const stored = { ...FIRST, ...row, ...fields };
    // Each write moves the timestamp on by a millisecond, since the editor tells versions apart by
    // `updated_at`.
    row = { ...stored, updated_at: new Date(Date.parse(stored.updated_at) + 1).toISOString() };
    // The row is already replaced when the error is thrown, as with a write that arrived but whose
    // reply did not.
    if (cuts === 0) return row;
    cuts -= 1;
    throw new IpcError('socket hang up');
  };
  const update = vi.fn(async (_: string, fields: Partial<CompanyRecipeRow>) => store(fields));
  const editor = new RecipeEditor(
    {
      isCurrent: () => true,
      read: async (id) => (row?.id === id ? row : undefined),
      create: async (fields) => store(fields),
      update,
      publish: async (_, is_published) => store({ is_published }),
      delete: async () => {},
    },
    row,
  );
  return {
    editor,
    store,
    update,
    rename: (name: string) => editor.edit(() => ({ name })),
    loseResponse: () => (cuts += 1),
    stored: () => row,
  };
}

it('refuses to save over a colleague’s change until it is reloaded', async () => {
  const { editor, store, update, rename } = open();
  rename('Mine');
  store({ name: 'Theirs' });
  await expect(editor.save()).rejects.toMatchObject({ reason: 'sourceChanged' });
  // The conflict is found by reading first, so nothing has been written.
  expect(update).not.toHaveBeenCalled();

  await editor.reload();
  // A blank description is trimmed to null and sent with its clear flag. The name "Theirs" shows
  // that the reload dropped "Mine".
  editor.edit(() => ({ description: ' ' }));
  await editor.save();
  expect(update.mock.lastCall?.[1]).toMatchObject({
    name: 'Theirs',
    description: null,
    clear_description: true,
  });
});

it.each([
  ['a new recipe', null],
  ['a stored recipe', FIRST],
])('builds on its own save of %s whose response was lost, twice', async (_name, initial) => {
  const { editor, stored, store, rename, loseResponse } = open(initial);
  // The second save meets the row that the first one left behind, and must recognise it by the
  // contents it sent.
  for (const name of ['Soup', 'Hot soup']) {
    rename(name);
    loseResponse();
    await expect(editor.save()).rejects.toThrow('socket hang up');
  }
  const first = stored();
  // The list now shows the second lost write, which must not count as somebody else's change.
  if (first) editor.receive(first);
  rename('Hot pea soup');
  expect(editor.getState().sourceChanged).toBe(false);
  await editor.save();
  // The same id shows that retrying a new recipe did not create another one.
  expect(stored()).toMatchObject({ id: first?.id, name: 'Hot pea soup' });

  rename('Mine');
  loseResponse();
  await expect(editor.save()).rejects.toThrow('socket hang up');
  // This row matches neither the baseline nor what was sent last, so a lost response doesn't
  // excuse overwriting it.
  store({ name: 'Theirs' });
  await expect(editor.save()).rejects.toMatchObject({ reason: 'sourceChanged' });
});

// Without edits the editor adopts the other change. With edits it keeps the old baseline, so the
// next save is refused.
it.each([
  [false, { values: { name: 'Theirs' }, sourceChanged: false }],
  [true, { values: { name: 'Mine' }, sourceChanged: true, baseline: FIRST }],
])(
  'publishing over a colleague’s change (unsaved edits: %s) hides nothing of it',
  async (isDirty, state) => {
    const { editor, store, rename } = open();
    if (isDirty) rename('Mine');
    store({ name: 'Theirs' });
    await editor.publish(true);
    expect(editor.getState()).toMatchObject(state);
  },
);

it('skips a superseded save, and takes neither its echo nor an older list for a foreign change', async () => {
  const { editor, update, rename } = open();
  rename('One');
  const first = editor.save();
  rename('Two');
  // The second rename comes before the queued write starts, so the first save finds its values
  // replaced and resolves to false.
  expect(await Promise.all([first, editor.save()])).toEqual([false, true]);
  rename('Three');
  // The echo has the baseline's timestamp and `FIRST` an older one, so both are ignored although
  // the editor is dirty.
  editor.receive(await update.mock.results[0]?.value);
  editor.receive(FIRST);
  expect(editor.getState()).toMatchObject({ sourceChanged: false, isDirty: true, saves: 0 });
});

it('names what keeps a recipe from being saved', async () => {
  const { editor, update, rename } = open();
  rename(' ');
  await expect(editor.save()).rejects.toMatchObject({ reason: 'nameRequired' });
  // Only a change of name lifts the refusal; editing another field leaves it.
  editor.edit(() => ({ description: 'Hot' }));
  expect(editor.getState().refused).toBe('nameRequired');
  rename('Soup');
  expect(editor.getState().refused).toBeNull();
  update.mockRejectedValueOnce(new IpcError('Name taken', { status: 409 }));
  await expect(editor.save()).rejects.toMatchObject({ reason: 'nameTaken' });
  editor.edit(({ data }) => ({ data: { ...data, macros: { calories: -5 } } }));
  await expect(editor.save()).rejects.toMatchObject({ reason: 'invalidNutrition' });
  // This upload never settles, so its action stays pending and the save is refused before any
  // other check.
  void editor.upload(() => new Promise(() => {}));
  await expect(editor.save()).rejects.toMatchObject({ reason: 'imageUploadPending' });
});
