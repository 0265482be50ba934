/*
 * Gives each of the first two clients two small text files, writing the list entry and the bytes
 * under one media id so that the entry leads to its content.
 */
import type { DataContext } from './demo-data';

const FILES = [
  ['Anamnese.txt', 'Keine Vorerkrankungen. Schulter links nach Sportunfall 2019 wieder belastbar.'],
  ['Laufplan Herbst.txt', 'Montag locker, Mittwoch Intervalle, Sonntag langer Lauf.'],
] as const;

/** The clients' file lists, and the files themselves. */
export function fill({ seed, add, addFile, people }: DataContext): void {
  for (const client of people.clients.slice(0, 2)) {
    for (const [name, content] of FILES) {
      const media_id = seed.id('file', client.id, name);
      const uploaded_at = seed.instant(-45, 11);
      const names = { filename: name, original_filename: name, mime_type: 'text/plain' };
      // The size is counted in UTF-8 bytes, not characters, and so matches the buffer handed to
      // addFile below. The trainer is both uploader and owner.
      add(
        'file_uploads',
        {
          id: seed.id('upload', media_id),
          user_id: client.id,
          media_id,
          uploaded_by: client.trainerId,
          is_public: false,
          ...names,
          file_size: Buffer.byteLength(content),
          uploaded_at,
        },
        uploaded_at,
      );
      addFile({
        id: media_id,
        ownerId: client.trainerId,
        name,
        type: names.mime_type,
        bytes: Buffer.from(content),
      });
    }
  }
}
