import type { Words } from '../catalogue';

/** Words that stand on buttons and in menus everywhere. */
export const common = {
  save: ['Save', 'Speichern'],
  cancel: ['Cancel', 'Abbrechen'],
  confirm: ['Confirm', 'Bestätigen'],
  close: ['Close', 'Schließen'],
  delete: ['Delete', 'Löschen'],
  edit: ['Edit', 'Bearbeiten'],
  add: ['Add', 'Hinzufügen'],
  search: ['Search', 'Suchen'],
  clear: ['Clear', 'Leeren'],
  retry: ['Try again', 'Erneut versuchen'],
  nothingFound: ['Nothing found', 'Nichts gefunden'],
  loading: ['Loading …', 'Lädt …'],
} satisfies Words;
