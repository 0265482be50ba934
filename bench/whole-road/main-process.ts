import { readPageAdvanced } from '@main/services/ipc/entity-pages';
import { sdkStorage } from '@main/services/persistence/sdk-storage';
import { mainSdkService } from '@main/services/sdk/main-sdk-service';
import { latestNotesOf, notesByHand } from '../measuring/notes';

/** Two ways to read a page of notes in the main process of the running application. */
export function notesReaders() {
  const table = 'client_notes';
  const context = { entity: 'clientNotes', table, repo: mainSdkService.getOfflineRepo(table) };
  return {
    byHand: notesByHand(sdkStorage.connection),
    asHandler: (client: string) => readPageAdvanced(context, latestNotesOf(client)),
  };
}
