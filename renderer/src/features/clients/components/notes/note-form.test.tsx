/*
 * Tests what the note form does with unsaved text when all editors are saved at the end of a
 * session, and where the cursor stands when an existing note is opened.
 */
import { render, screen } from '@testing-library/react';
import userEvent from '@testing-library/user-event';
import { expect, it, onTestFinished, vi } from 'vitest';
import { allEditors } from '@/lib/editors/editor-registry';
import { saveAllWindowEditors } from '@/lib/editors/save-editors';
import { NoteForm } from './note-form';

it.each([
  ['saves a new note that was begun today', 0, true],
  ['leaves one that was begun on another day to its author', 2, false],
])('when the session ends, %s', async (_, days, isSaved) => {
  // Setting the system time mocks the date for the whole test file, so it is put back even if the
  // test fails.
  onTestFinished(() => void vi.useRealTimers());
  const onSubmit = vi.fn(async () => {});
  render(<NoteForm onSubmit={onSubmit} onCancel={() => {}} />);
  await userEvent.type(screen.getAllByRole('textbox')[0] as HTMLElement, 'OP am Knie ist für');
  // One day has 86,400,000 milliseconds. With 0 the day stays the same and the note is saved; with
  // 2 it was begun on another day and is not.
  vi.setSystemTime(Date.now() + days * 86_400_000);
  await saveAllWindowEditors();
  expect(onSubmit.mock.calls.length > 0).toBe(isSaved);
  const drafts = allEditors().map(({ recovery }) => recovery?.getDraft());
  // The text that was not saved must still be there as a draft that can be recovered.
  if (!isSaved) expect(drafts).toEqual(['OP am Knie ist für']);
});

it('goes on at the end of a note that is edited', async () => {
  const before = { content: 'Knie', category: '', is_pinned: false } as const;
  render(<NoteForm defaultValues={before} onSubmit={vi.fn()} onCancel={() => {}} />);
  // Types without clicking first, so the text can only arrive if the form has taken the focus
  // itself.
  await userEvent.keyboard(', links');
  expect(screen.getByDisplayValue('Knie, links')).toHaveFocus();
});
