import { readPageAdvanced } from '@main/services/ipc/entity-pages';
import { sdkStorage } from '@main/services/persistence/sdk-storage';
import { mainSdkService } from '@main/services/sdk/main-sdk-service';
import { latestNotesOf, notesByHand } from '../measuring/notes';

const table = 'client_notes';

/** A page of notes as the entity channel of the running application reads it. */
export const readNotes = (client: string) =>
  readPageAdvanced(
    { entity: 'clientNotes', table, repo: mainSdkService.getOfflineRepo(table) },
    latestNotesOf(client),
  );

/** The bare statements on the same database, which has the table since its first synchronisation. */
export const notesReaderByHand = () => notesByHand(sdkStorage.connection);
