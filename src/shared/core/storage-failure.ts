import { failureText } from './failure-text';
import { asRecord } from './guards';

/** Why the application can store nothing on this computer, in English and German. */
export const STORAGE_FAILURES = {
  storageFull: [
    'There is no storage left on this device. Free some space and try again.',
    'Auf diesem Gerät ist kein Speicherplatz mehr frei. Schaffe Platz und versuche es erneut.',
  ],
  storageReadOnly: [
    "The application can't save anything in its data folder. Check the rights of the folder and the disk.",
    'Die App kann in ihrem Datenordner nichts speichern. Prüfe die Rechte des Ordners und den Datenträger.',
  ],
} as const;

export type StorageFailure = keyof typeof STORAGE_FAILURES;

// By code where there is one: on a full disk, too, the database may only say "disk I/O error".
const FULL = /\b(ENOSPC|EDQUOT|SQLITE_FULL|SQLITE_IOERR_SHMSIZE)\b|disk is full|no space left/;
const UNWRITABLE =
  /\bSQLITE_(READONLY|CANTOPEN|IOERR)|readonly database|unable to open database|disk I\/O error/;
const NO_RIGHTS = /\b(EACCES|EPERM|EROFS)\b/;

const described = (error: unknown) => `${asRecord(error).code} ${failureText(error)}`;

export function storageFailure(error: unknown): StorageFailure | null {
  const text = described(error);
  if (FULL.test(text)) return 'storageFull';
  return UNWRITABLE.test(text) ? 'storageReadOnly' : null;
}

/** Where only the application's own files are written; elsewhere the user may have chosen one. */
export const dataFolderFailure = (error: unknown): StorageFailure | null =>
  storageFailure(error) ?? (NO_RIGHTS.test(described(error)) ? 'storageReadOnly' : null);
