/*
 * Describes text files of the first two clients in two halves: addFiles writes the list entries as
 * rows, and demoFiles returns the contents as media files. Neither calls the other; they meet
 * through the same FILES table, the same slice of clients and the same derived id.
 */
import type { MediaFile } from '../media/media-files';
import type { DataContext, People } from './demo-data';
import type { Seed } from './seed';

const FILES = [
  ['Anamnese.txt', 'Keine Vorerkrankungen. Schulter links nach Sportunfall 2019 wieder belastbar.'],
  ['Laufplan Herbst.txt', 'Montag locker, Mittwoch Intervalle, Sonntag langer Lauf.'],
] as const;

/**
 * Both halves have to take their id from here, or an entry would point to a file that doesn't
 * exist.
 */
const fileId = (seed: Seed, clientId: string, name: string) => seed.id('file', clientId, name);

/** Entries of the clients' file lists. */
export function addFiles({ seed, add, people }: DataContext): void {
  for (const client of people.clients.slice(0, 2)) {
    for (const [name, content] of FILES) {
      const media_id = fileId(seed, client.id, name);
      const uploaded_at = seed.instant(-45, 11);
      const names = { filename: name, original_filename: name, mime_type: 'text/plain' };
      const row = { user_id: client.id, media_id, uploaded_by: client.trainerId, is_public: false };
      // Counted in UTF-8 bytes, as Buffer.from encodes the same text in demoFiles.
      const size = { file_size: Buffer.byteLength(content), uploaded_at };
      add(
        'file_uploads',
        { id: seed.id('upload', media_id), ...row, ...names, ...size },
        uploaded_at,
      );
    }
  }
}

/** What stands in those files. */
export const demoFiles = (seed: Seed, { clients, companyId }: People): readonly MediaFile[] =>
  clients.slice(0, 2).flatMap((client) =>
    FILES.map(([name, content]) => ({
      id: fileId(seed, client.id, name),
      companyId,
      ownerId: client.trainerId,
      name,
      type: 'text/plain',
      bytes: Buffer.from(content),
    })),
  );
