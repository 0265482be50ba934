/*
 * Tests what happens to a note draft when the stored notes change underneath it or another button
 * is pressed. Each test calls edit, which renders the panel over a fake entity API and types a
 * draft into the second note. A test then replaces notes.rows to play the colleague, and calls
 * refresh if the panel is to learn of it. The update mock records what would have been written.
 */
import { act, render, screen } from '@testing-library/react';
import userEvent from '@testing-library/user-event';
import { expect, it, vi } from 'vitest';
import { i18n } from '@/i18n';
import { saveAllWindowEditors } from '@/lib/editors/save-editors';
import { stubBridge } from '@/test/page-bridge';
import { signedIn } from '@/test/signed-in';
import { withCache } from '@/test/with-cache';
import type { ClientNote } from '../components/notes/note-card';
import { ClientNotesPanel } from './client-notes-panel';

signedIn();

/**
 * getByRole throws when several buttons match, so this also relies on just one card offering the
 * action while the other note is a form.
 */
const button = (name: string) => screen.getByRole('button', { name });
const text = () => screen.getByRole('textbox', { name: i18n.t('clients.notes.content') });

/** The panel over two notes, the second one being edited. */
async function edit(draft: string) {
  stubBridge();
  const notes = {
    rows: [
      { id: 'a', content: 'First' },
      { id: 'b', content: 'Second', category: 'Goal', is_pinned: true },
    ] as ClientNote[],
    update: vi.fn(async () => ({ success: true, data: null })),
  };
  // Both readers look at notes.rows when called, so a test changes the stored state by assigning a
  // new array.
  const getPageAdvanced = async () => ({
    success: true,
    data: { items: notes.rows, total: notes.rows.length },
  });
  // A missing row is reported as a success with null, which is how a deleted note looks to the
  // panel.
  const get = async (id: string) => ({
    success: true,
    data: notes.rows.find((row) => row.id === id) ?? null,
  });
  vi.stubGlobal('api', { entity: () => ({ get, getPageAdvanced, update: notes.update }) });
  const { cache, wrapper } = withCache();
  render(<ClientNotesPanel clientId="client" />, { wrapper });
  // Note 'b' is second in the data but pinned, so the panel lists it first and the first edit
  // button belongs to it.
  const [pinned] = await screen.findAllByRole('button', { name: i18n.t('clients.notes.editNote') });
  if (pinned) await userEvent.click(pinned);
  await userEvent.clear(text());
  if (draft) await userEvent.type(text(), draft);
  return { notes, refresh: () => act(() => cache.invalidateQueries()) };
}

it.each([
  ['keepOwn', 'Better', [['b', { content: 'Better' }]]],
  ['takeStored', 'Changed elsewhere', []],
] as const)(
  'shows what a colleague saved meanwhile, and writes only what was changed after "%s"',
  async (choice, left, written) => {
    const { notes, refresh } = await edit('Better');
    // The colleague also unpins the note. The expected write holds just the content, which proves
    // that an untouched field does not overwrite the newer pin.
    notes.rows = notes.rows.map((row) =>
      row.id === 'b' ? { ...row, content: 'Changed elsewhere', is_pinned: false } : row,
    );
    await refresh();
    await screen.findByText('Changed elsewhere');
    expect(text()).toHaveValue('Better');
    await userEvent.click(button(i18n.t('common.save')));
    // The first save must stop at the conflict; a write follows only after a choice has been made.
    expect(notes.update).not.toHaveBeenCalled();
    await userEvent.click(button(i18n.t(`overtaken.${choice}`)));
    expect(text()).toHaveValue(left);
    expect(text()).toHaveFocus();
    await userEvent.click(button(i18n.t('common.save')));
    // After 'takeStored' the form equals the stored note, so saving closes it without any write.
    expect(notes.update.mock.calls).toEqual(written);
    expect(screen.queryByRole('textbox')).toBeNull();
  },
);

it("puts a colleague's text, which a hidden tab has not seen, before its own", async () => {
  const { notes } = await edit('Better');
  notes.rows = notes.rows.map((row) => ({ ...row, content: 'Changed elsewhere' }));
  // No refresh comes first, so the conflict has to be found during saving. The update then carries
  // no changed fields, and the draft goes along as its third argument.
  await act(async () => expect(await saveAllWindowEditors()).toBe(true));
  expect(notes.update.mock.calls).toEqual([['b', {}, { content: 'Better' }]]);
});

it.each(['add', 'editNote', 'deleteNote'] as const)(
  'keeps a draft when "%s" is pressed beside it',
  async (action) => {
    await edit('Half a thought');
    const draft = text();
    await userEvent.click(button(i18n.t(`clients.notes.${action}`)));
    expect(draft).toBeInTheDocument();
    expect(draft).toHaveValue('Half a thought');
  },
);

it('keeps a draft whose note was deleted elsewhere, and saves no invalid one', async () => {
  const { notes, refresh } = await edit('Still needed');
  notes.rows = [];
  await refresh();
  await screen.findByText(i18n.t('clients.notes.editUnavailable'));
  expect(text()).toHaveValue('Still needed');
  // With the note gone the save reports false, so whoever asked for it knows that a draft is still
  // unsaved.
  await act(async () => expect(await saveAllWindowEditors()).toBe(false));
  expect(notes.update).not.toHaveBeenCalled();
});
