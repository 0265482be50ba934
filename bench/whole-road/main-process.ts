import { readPageAdvanced } from '@main/services/ipc/entity-pages';
import { sdkStorage } from '@main/services/persistence/sdk-storage';
import { mainSdkService } from '@main/services/sdk/main-sdk-service';
import { latestNotesOf } from './query';

/** Both ways to read a page of notes in the main process of the running application. */
export function notesReaders() {
  const db = sdkStorage.connection;
  if (!db) throw new Error('The store should be open');
  const matches = `FROM client_notes WHERE deleted_at IS NULL AND json_extract(data, '$.user_id') = ?`;
  const count = db.prepare<[string], number>(`SELECT COUNT(1) ${matches}`).pluck();
  const page = db
    .prepare<[string], string>(
      `SELECT data ${matches} ORDER BY json_extract(data, '$.created_at') DESC LIMIT 50`,
    )
    .pluck();

  const table = 'client_notes';
  const context = { entity: 'clientNotes', table, repo: mainSdkService.getOfflineRepo(table) };
  return {
    byHand: (client: string) => ({
      total: count.get(client),
      items: page.all(client).map((text) => JSON.parse(text)),
    }),
    asHandler: (client: string) => readPageAdvanced(context, latestNotesOf(client)),
  };
}
