/*
 * Takes the template editor through a save, a cancelled edit and a second save against a stubbed
 * entity that remembers its updates. The recorded writes show that each save sends only the fields
 * changed since the one before.
 */
import { fireEvent, render, screen, waitFor } from '@testing-library/react';
import { expect, it, vi } from 'vitest';
import { i18n } from '@/i18n';
import { allEditors } from '@/lib/editors/editor-registry';
import { ok, stubBridge } from '@/test/page-bridge';
import { signedIn } from '@/test/signed-in';
import { withCache } from '@/test/with-cache';
import { PhaseTemplateEditorPage } from './phase-template-editor-page';

signedIn();

it('writes only what was edited since the last save, and nothing that was cancelled', async () => {
  let row = { id: 'base', name: 'Base', start_date: '2026-09-01', notes: 'Slowly' };
  const writes: object[] = [];
  stubBridge();
  vi.stubGlobal('api', {
    entity: () => ({
      get: async () => ok(row),
      async update(_id: string, updates: object) {
        writes.push(updates);
        // Keeps the update, so that later reads return what was saved.
        row = { ...row, ...updates };
        return ok(row);
      },
    }),
  });
  render(<PhaseTemplateEditorPage params={{ templateId: 'base' }} />, withCache());
  const name = () => screen.findByRole('textbox', { name: i18n.t('phases.form.name') });
  const press = (label: string) => fireEvent.click(screen.getByRole('button', { name: label }));

  (await name()).focus();
  fireEvent.change(await name(), { target: { value: 'Build' } });
  press(i18n.t('common.save'));
  await waitFor(() => expect(writes).toHaveLength(1));
  // The save must have ended before the next edit, and the field must then still have the focus.
  await waitFor(async () => expect(await name()).toBeEnabled());
  expect(await name()).toHaveFocus();
  fireEvent.change(await name(), { target: { value: 'Peak' } });
  press(i18n.t('common.cancel'));
  // Cancelling goes back to the last saved name, not to 'Base', which the page opened with.
  expect(await name()).toHaveValue('Build');
  expect(allEditors().some((editor) => editor.isDirty())).toBe(false);

  fireEvent.change(screen.getByLabelText(i18n.t('phases.form.notes')), { target: { value: '' } });
  press(i18n.t('common.save'));
  // The second write holds the notes alone, with neither 'Build' again nor the cancelled 'Peak'.
  // The emptied field arrives as null.
  await waitFor(() => expect(writes).toEqual([{ name: 'Build' }, { notes: null }]));
});
