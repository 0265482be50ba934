/*
 * Holds the texts of the folder tree, its menus, forms and notices, each as a pair of English
 * first and German second. Components look them up through the translation function by their path,
 * such as 'templateFolders.root'. `satisfies` checks the shape against `Words` while keeping the
 * exact keys in the type of the object. The groups `actions` and `submit` are keyed by the names
 * of the folder actions, so the two have to cover the same set.
 */
import type { Words } from '@/i18n/catalogue';

/**
 * Some keys are put together in code and won't turn up in a search for the full path: the context
 * menu reads `actions.${action}`, and the button of a row reads `${type}Actions`, which gives
 * `templateActions` or `folderActions`. A new action therefore needs its entry here under the same
 * name. Placeholders such as {{name}} are filled in by i18next and must be spelled alike in both
 * languages. Tests find elements by the German texts, so rewording one can break them.
 */
export const words = {
  templateFolders: {
    root: ['Library', 'Bibliothek'],
    all: ['All templates', 'Alle Vorlagen'],
    templates: ['Templates', 'Vorlagen'],
    search: ['Search templates', 'Vorlagen suchen'],
    none: ['No templates', 'Keine Vorlagen'],
    noMatch: ['No name contains this text.', 'Kein Name enthält diesen Text.'],
    createFirst: [
      'Create one in the library, or begin without under “New”.',
      'Erstelle eine in der Bibliothek, oder beginne ohne unter „Neu“.',
    ],
    folders: ['Folders', 'Ordner'],
    path: ['Folder path', 'Ordnerpfad'],
    empty: ['Empty', 'Leer'],
    emptyHere: ['No templates here', 'Hier liegen keine Vorlagen'],
    emptyHereHint: [
      'There may be some elsewhere in this library.',
      'Vielleicht liegen welche woanders in dieser Bibliothek.',
    ],
    expand: ['Expand {{name}}', '{{name}} aufklappen'],
    collapse: ['Collapse {{name}}', '{{name}} zuklappen'],
    templateActions: ['Template actions', 'Aktionen der Vorlage'],
    folderActions: ['Folder actions', 'Aktionen des Ordners'],
    name: ['Name', 'Name'],
    target: ['In folder', 'Im Ordner'],
    copySuffix: ['copy', 'Kopie'],
    actions: {
      create_folder: ['New folder', 'Neuer Ordner'],
      rename_folder: ['Rename folder', 'Ordner umbenennen'],
      move_folder: ['Move folder', 'Ordner verschieben'],
      copy_folder: ['Copy folder', 'Ordner kopieren'],
      delete_folder: ['Delete folder', 'Ordner löschen'],
      move_template: ['Move template', 'Vorlage verschieben'],
      copy_template: ['Copy template', 'Vorlage kopieren'],
    },
    submit: {
      create_folder: ['Create', 'Erstellen'],
      rename_folder: ['Rename', 'Umbenennen'],
      move_folder: ['Move', 'Verschieben'],
      copy_folder: ['Copy', 'Kopieren'],
      delete_folder: ['Delete', 'Löschen'],
      move_template: ['Move', 'Verschieben'],
      copy_template: ['Copy', 'Kopieren'],
    },
    deleteMessage: [
      '“{{name}}” will be deleted. Its templates and folders are kept and move up one level.',
      '„{{name}}“ wird gelöscht. Die Vorlagen und Ordner darin bleiben erhalten und rücken eine Ebene nach oben.',
    ],
    unavailable: [
      'Folders can’t be reached right now. You can use all templates, but not move or copy them.',
      'Die Ordner sind gerade nicht erreichbar. Alle Vorlagen lassen sich nutzen, aber nicht verschieben oder kopieren.',
    ],
    offline: [
      'Changing folders needs a connection to the server. Please try again when you are online.',
      'Zum Ändern von Ordnern ist eine Verbindung zum Server nötig. Bitte versuche es erneut, sobald sie wieder besteht.',
    ],
    changed: [
      'The library has changed or is still syncing. Please check it and try again.',
      'Die Bibliothek wurde geändert oder wird noch synchronisiert. Bitte prüfe sie und versuche es erneut.',
    ],
    nameTaken: [
      'A template with this name already exists.',
      'Eine Vorlage mit diesem Namen gibt es schon.',
    ],
    loadTemplatesError: ['Templates could not be loaded', 'Vorlagen konnten nicht geladen werden'],
  },
} satisfies Words;
