/*
 * Holds the texts of the workout sidebar and the template list, each as a pair of English and
 * German. The page reads them by their full path, such as `workouts.templateList.title`, so a
 * renamed key must change at its callers too.
 */
import type { Words } from '@/i18n/catalogue';

/**
 * In `deleteMessage`, i18next replaces `$t(common.recycled)` with the text under that key, which
 * therefore has to exist in the catalogue. `satisfies` checks the shape but keeps the exact keys
 * in the type.
 */
export const words = {
  workouts: {
    sidebar: {
      new: ['New', 'Neu'],
      exerciseLibrary: ['Exercise library', 'Übungsbibliothek'],
      sessionHistory: ['Session history', 'Trainingsverlauf'],
      whoseHistory: ['Whose session history?', 'Wessen Trainingsverlauf?'],
    },
    templateList: {
      title: ['Workout templates', 'Trainingsvorlagen'],
      newTemplateTitle: ['New template', 'Neue Vorlage'],
      createTemplate: ['Create template', 'Vorlage erstellen'],
      name: ['Name', 'Name'],
      namePlaceholder: [
        'For example: Upper/lower, 4 days',
        'Zum Beispiel: Ober-/Unterkörper, 4 Tage',
      ],
      description: ['Description', 'Beschreibung'],
      descriptionPlaceholder: [
        'Whom it suits, and what it aims at',
        'Für wen sie passt und worauf sie zielt',
      ],
      templateBadge: ['Template', 'Vorlage'],
      emptyHelp: [
        'A template is a training week that you can assign to any client.',
        'Eine Vorlage ist eine Trainingswoche, die du jedem Klienten zuweisen kannst.',
      ],
      deleteTemplate: ['Delete template', 'Vorlage löschen'],
      deleteMessage: [
        '$t(common.recycled) Plans made from it stay.',
        '$t(common.recycled) Daraus erstellte Pläne bleiben erhalten.',
      ],
    },
  },
} satisfies Words;
