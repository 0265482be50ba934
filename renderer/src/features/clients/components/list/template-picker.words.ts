/*
 * Holds the English and German wording of the template picker: its controls, the notes on what an
 * assignment does to the chosen clients, and the message after it. Several keys are put together
 * at run time from a kind or an effect, so a search for the full key does not find their use.
 */
import type { Words } from '@/i18n/catalogue';

/**
 * `nutritionTemplate` is reached as kind plus "Template", and `holders` or `doubled` by the name
 * of the effect. i18next picks the ending _one or _other from `count`: 1 gives "Template assigned
 * to 1 client", 3 gives "clients". German reads the same in both but still needs both entries.
 */
export const words = {
  clients: {
    list: {
      assignTemplate: ['Assign a template', 'Vorlage zuweisen'],
      assign: ['Assign', 'Zuweisen'],
      templateKind: ['Kind of template', 'Art der Vorlage'],
      chooseTemplate: ['Choose a template', 'Vorlage wählen'],
      workoutTemplate: ['Workout', 'Training'],
      nutritionTemplate: ['Nutrition', 'Ernährung'],
      holders: [
        'Left out, on this template already ({{count}}): {{names}}',
        'Ausgelassen, Vorlage schon zugewiesen ({{count}}): {{names}}',
      ],
      ending: [
        'Current nutrition plan ends ({{count}}): {{names}}',
        'Aktueller Ernährungsplan endet ({{count}}): {{names}}',
      ],
      uncontracted: [
        'Left out, no active or pending contract ({{count}}): {{names}}',
        'Ausgelassen, kein Vertrag aktiv oder in Vorbereitung ({{count}}): {{names}}',
      ],
      doubled: [
        'Something would be taken twice ({{count}}): {{names}}',
        'Etwas würde doppelt genommen ({{count}}): {{names}}',
      ],
      hidden: [
        'Won’t see it, switched off in their app ({{count}}): {{names}}',
        'Sieht nichts davon, in der App ausgeschaltet ({{count}}): {{names}}',
      ],
      goingOn: [
        'Current workout plan goes on beside it ({{count}}): {{names}}',
        'Aktueller Trainingsplan läuft daneben weiter ({{count}}): {{names}}',
      ],
      supplementTemplate: ['Supplements', 'Supplemente'],
    },
    bulk: {
      templateAssigned_one: [
        'Template assigned to {{count}} client',
        'Vorlage {{count}} Klienten zugewiesen',
      ],
      templateAssigned_other: [
        'Template assigned to {{count}} clients',
        'Vorlage {{count}} Klienten zugewiesen',
      ],
    },
  },
} satisfies Words;
