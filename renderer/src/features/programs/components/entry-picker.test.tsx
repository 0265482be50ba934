/*
 * Checks that the exercise picker lists exercises under their own full names. Two exercises of the
 * same parent would look alike if the list showed the parent's name.
 */
import { enrichExerciseListItem, toExerciseListItem } from '@shared/exercises/list-item';
import { fireEvent, render, screen, waitFor } from '@testing-library/react';
import { expect, it } from 'vitest';
import { i18n } from '@/i18n';
import { ok, stubBridge } from '@/test/page-bridge';
import { signedIn } from '@/test/signed-in';
import { withCache } from '@/test/with-cache';
import { EntryPicker } from './entry-picker';

signedIn();

it('tells the exercises of two machines apart', async () => {
  const parent = { id: 'press', name: 'Leg press' };
  const items = ['Nord 12 Leg press', 'Stahl 7 Leg press'].map((name) => {
    // Both rows point to the same parent, and the items are built by the shared list helpers, so
    // they carry what a display name could be derived from.
    const row = { id: name, name, source_template_id: parent.id };
    return enrichExerciseListItem(toExerciseListItem(row), row, { parent });
  });
  stubBridge({ exerciseCatalogPage: async () => ok({ items, total: items.length }) });
  render(<EntryPicker companyContext={false} onAdd={() => {}} />, withCache());
  const entry = screen.getByRole('combobox', { name: i18n.t('programStudio.catalogEntry') });
  // The select stays disabled until the catalogue page has arrived with options.
  await waitFor(() => expect(entry).toBeEnabled());
  fireEvent.click(entry);
  // Compares the whole list in order, so an extra, missing or renamed option fails too.
  expect(screen.getAllByRole('option').map(({ textContent }) => textContent)).toEqual(
    items.map(({ name }) => name),
  );
});
