/*
 * Holds the English and German texts for the feature switches and for the client's group, which is
 * chosen on the same panel.
 */
import type { Words } from '@/i18n/catalogue';

/**
 * Names in double braces are filled in by the caller: FeatureRow passes its translated label to
 * toggleFeature, which gives the switch a name like “Show” plus the feature for screen readers.
 * The $t(…) in the introduction pulls in another text by its key, so the quoted name follows that
 * text when it is reworded; the key itself must go on existing.
 */
export const words = {
  clients: {
    featureSettings: {
      loading: ['Loading the settings …', 'Einstellungen werden geladen …'],
      loadError: [
        'The settings could not be loaded',
        'Die Einstellungen konnten nicht geladen werden',
      ],
      saveError: [
        'The change could not be saved.',
        'Die Änderung konnte nicht gespeichert werden.',
      ],
      intro: [
        'What you switch off is hidden in the client’s app. No data is removed, and planned days still count as missed, unless “$t(workouts.vacation.title)” excuses them.',
        'Was du ausschaltest, ist in der App des Klienten ausgeblendet. Es werden keine Daten entfernt, und geplante Tage gelten weiter als verpasst, außer „$t(workouts.vacation.title)“ entschuldigt sie.',
      ],
      hidden: ['Hidden', 'Ausgeblendet'],
      toggleFeature: ['Show {{label}}', '{{label}} anzeigen'],
      clientGroup: ['Client group', 'Klientengruppe'],
      noGroup: ['No group', 'Keine Gruppe'],
      groupHint: [
        'The group’s app features apply too, and its abbreviation, if it has one, marks the client in the list.',
        'Auch die App-Funktionen der Gruppe gelten, und ihr Kürzel, falls sie eines hat, kennzeichnet den Klienten in der Liste.',
      ],
      groupLoadError: ['The group could not be loaded.', 'Die Gruppe konnte nicht geladen werden.'],
      groupSaveFailed: [
        'The group could not be changed: {{error}}',
        'Die Gruppe konnte nicht geändert werden: {{error}}',
      ],
    },
  },
} satisfies Words;
