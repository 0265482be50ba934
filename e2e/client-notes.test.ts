import { it } from 'vitest';
import { signedInAs } from './support/workstation';

const trainer = signedInAs('trainer');

it("shows a client's notes, in English and German", async () => {
  const notes = await trainer.openClientPanel('Aylin', 'notes');
  await notes.getByRole('article').filter({ hasText: 'Klimmzüge' }).waitFor();
  await trainer.pictures('client-notes');

  await trainer.setLanguage('de');
  await notes.getByRole('button', { name: 'Notiz hinzufügen' }).waitFor();
});
