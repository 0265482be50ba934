/*
 * Turns the reason a local database will not open into a question for the user, and the pressed
 * button into one of three choices. The reason selects the wording and the set of buttons. The
 * button to recreate data only leads to a second dialog, and 'reset' comes from that confirmation
 * alone. Nothing here touches a key or a file; the result is a bare decision for the caller to
 * carry out.
 */
import type { MessageBox } from '@main/platform/desktop';
import type { DatabaseKeyAccess } from './database-key';

export type DatabaseKeyChoice = 'retry' | 'reset' | 'quit';

type ShowMessageBox = (box: MessageBox) => Promise<number>;

const DATABASE_KEY_HINT = 'Deine lokalen Daten lassen sich nicht öffnen';

/**
 * Platforms without an entry get the general hint about the desktop session's password store from
 * `refusedDetail`, so a new entry is needed only where the wording differs.
 */
const UNLOCK_HINT: Partial<Record<NodeJS.Platform, (appName: string) => string>> = {
  darwin: (appName) =>
    `Prüfe, ob der Schlüsselbund entsperrt ist, und erlaube ${appName} den Zugriff, falls macOS danach fragt.`,
  win32: () => 'Prüfe, ob du mit demselben Windows-Benutzerkonto wie zuvor angemeldet bist.',
};

const refusedDetail = (appName: string) =>
  [
    'Der gespeicherte Schlüssel konnte nicht gelesen werden.',
    UNLOCK_HINT[process.platform]?.(appName) ??
      'Prüfe, ob der Passwortspeicher deiner Desktop-Sitzung entsperrt ist.',
    'Versuche es danach erneut. Falls der Fehler bestehen bleibt, wende dich an den Support. Deine vorhandenen lokalen Daten bleiben erhalten.',
  ].join(' ');

/**
 * The keys match the access values 'missing' and 'unreadable', because `askDatabaseKeyChoice`
 * looks the text up by the value itself.
 */
const LOST_DETAIL = {
  missing:
    'Die lokale Datenbank ist vorhanden, ihr Schlüssel wurde im sicheren Passwortspeicher aber nicht gefunden. Es wird bewusst kein neuer Schlüssel erzeugt, solange die vorhandenen Daten dadurch unlesbar würden. Ist der Schlüssel endgültig verloren, kannst du die lokalen Daten neu anlegen.',
  unreadable:
    'Die lokale Datenbank ist beschädigt oder wurde mit einem anderen Schlüssel verschlüsselt. Bleibt der Fehler bestehen, kannst du die lokalen Daten neu anlegen.',
};

const UNSENT = {
  lost: 'Änderungen, die noch nicht an den Server gesendet wurden, sind danach nicht mehr in der App.',
  kept: 'Änderungen, die noch nicht an den Server gesendet wurden, bleiben erhalten, soweit sie lesbar sind, und werden nach der Anmeldung gesendet.',
};

/**
 * Asks what to do about a database that does not open, or that is `damaged` while it is in use. Data is only ever recreated when it is known
 * to be lost: a credential store that is unavailable offers no such button.
 */
export async function askDatabaseKeyChoice(
  access: Exclude<DatabaseKeyAccess, 'ok'> | 'damaged',
  appName: string,
  showMessageBox: ShowMessageBox,
): Promise<DatabaseKeyChoice> {
  // Shared by both variants of the first dialog. Index 0 is "Erneut versuchen" in each, so the
  // harmless button is the default; keep it first when changing the buttons.
  const box = {
    language: 'de',
    type: 'error',
    title: appName,
    message: DATABASE_KEY_HINT,
    defaultIndex: 0,
  } as const;
  // Leaves before the reset button comes into play: the key may still exist, so the data is not
  // known to be lost.
  if (access === 'refused') {
    const pressed = await showMessageBox({
      ...box,
      detail: refusedDetail(appName),
      buttons: ['Erneut versuchen', 'Beenden'],
      cancelIndex: 1,
    });
    return pressed === 0 ? 'retry' : 'quit';
  }
  const pressed = await showMessageBox({
    ...box,
    detail: LOST_DETAIL[access === 'damaged' ? 'unreadable' : access],
    buttons: ['Erneut versuchen', 'Lokale Daten neu anlegen', 'Beenden'],
    cancelIndex: 2,
  });
  // 'damaged' shares its explanation with 'unreadable' but not this sentence: only for damage
  // found while in use does the text promise that readable unsent changes are kept.
  const unsent = UNSENT[access === 'damaged' ? 'kept' : 'lost'];
  if (pressed === 1) return confirmReset(appName, unsent, showMessageBox);
  return pressed === 0 ? 'retry' : 'quit';
}

async function confirmReset(
  appName: string,
  unsent: string,
  showMessageBox: ShowMessageBox,
): Promise<DatabaseKeyChoice> {
  const pressed = await showMessageBox({
    language: 'de',
    type: 'warning',
    title: appName,
    message: 'Lokale Daten neu anlegen?',
    detail: `${unsent} Die bisherige Datenbank wird nicht gelöscht, sondern mit der Endung „.unreadable“ und Zeitstempel im Datenordner aufbewahrt, damit sie mit einem wiedergefundenen Schlüssel noch lesbar bleibt. Alles andere wird nach der Anmeldung neu vom Server geladen.`,
    buttons: ['Neu anlegen', 'Abbrechen'],
    defaultIndex: 1,
    cancelIndex: 1,
  });
  // Here index 0 confirms, while the default and cancel index are both 1. Backing out gives
  // 'retry', so it neither recreates data nor quits.
  return pressed === 0 ? 'reset' : 'retry';
}
