import { asRecord } from '@shared/core/guards';
import { expect, it } from 'vitest';
import { button } from './support/controls';
import { signedInAs } from './support/workstation';

const manager = signedInAs('manager');

it('shows both versions of a set that a colleague has changed as well, in English and German', async () => {
  const { page, server } = manager;
  const [entry] = server.database.find(
    'workout_exercises',
    ({ user_id, kind }) => user_id === manager.idOf('Felix') && kind !== 'activity',
  );
  const id = String(entry?.id);
  const { sets } = asRecord(entry?.prescription) as { readonly sets: readonly object[] };
  const withWeight = (weight_kg: number) => ({
    prescription: { sets: sets.with(1, { ...sets[1], weight_kg }) },
  });
  // Before the hint of this write has brought it here.
  server.database.write('workout_exercises', { id, ...withWeight(61) });
  await page.evaluate(
    ([row, fields]) => window.api?.entity('workoutExercises').update(row, fields),
    [id, withWeight(62.5)] as const,
  );
  const banner = page.getByRole('status').filter({ hasText: /could not be sent|konnte nicht/ });
  await button(banner, 'Review').click();
  const dialog = page.getByRole('dialog');
  await dialog.getByRole('row', { name: 'Set 2 · Weight 62,5 61' }).waitFor();
  await manager.pictures('both-versions');
  await page.keyboard.press('Escape');
  await manager.setLanguage('de');
  await button(banner, 'Ansehen').click();
  await dialog.getByRole('row', { name: 'Satz 2 · Gewicht 62,5 61' }).waitFor();
  await manager.pictures('both-versions-de');
  await button(dialog, 'Meine Fassung übernehmen').click();
  await expect
    .poll(() => server.database.get('workout_exercises', id))
    .toMatchObject(withWeight(62.5));
});
