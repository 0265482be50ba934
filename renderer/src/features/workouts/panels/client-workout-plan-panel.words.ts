/*
 * Holds the texts for assigning, copying, deleting and publishing a client's workout plans, each
 * as a pair of English and German. Names in double braces are filled in by i18next from the values
 * the caller passes, so both languages must use the same names as the caller. The messages about
 * failed copies and empty templates tell the user that nothing was created, so they fit only where
 * no plan is left behind.
 */
import type { Words } from '@/i18n/catalogue';

/**
 * `outsidePeriod_one` and `outsidePeriod_other` are one text to callers: they ask for
 * `outsidePeriod` with a `count`, and i18next adds the suffix by the language's plural rule. A
 * count of 1 gives the first form, while 3 gives “3 workouts on fixed dates …”; 0 also takes the
 * second form in English and German. The first form does not print the number, but the caller
 * still has to pass it, or the suffix cannot be chosen.
 */
export const words = {
  workouts: {
    plans: {
      assignTitle: ['Assign a workout plan', 'Trainingsplan zuweisen'],
      preparing: [
        'The contract is still being prepared. Plans can be made ready now.',
        'Der Vertrag wird noch vorbereitet. Pläne kannst du schon jetzt erstellen.',
      ],
      deleteMessage: [
        '“{{name}}” will be deleted for good. Any days on which it ran no longer count as planned. Recorded workouts stay.',
        '„{{name}}“ wird endgültig gelöscht. Tage, an denen der Plan schon lief, zählen nicht mehr als geplant. Aufgezeichnete Trainings bleiben erhalten.',
      ],
      planNamePlaceholder: ['For example: Strength block 1', 'Zum Beispiel: Kraftblock 1'],
      noStart: ['From assignment ({{day}})', 'Ab Zuweisung ({{day}})'],
      outsidePeriod_one: [
        'A workout on a fixed date is outside the plan’s new period. It takes place only if you extend that.',
        'Ein Training mit festem Datum liegt außerhalb des neuen Zeitraums. Es findet nur statt, wenn du ihn erweiterst.',
      ],
      outsidePeriod_other: [
        '{{count}} workouts on fixed dates are outside the plan’s new period. They take place only if you extend that.',
        '{{count}} Trainings mit festem Datum liegen außerhalb des neuen Zeitraums. Damit sie stattfinden, musst du ihn erweitern.',
      ],
      invalidDate: ['Enter a valid date.', 'Gib ein gültiges Datum ein.'],
      createBlankHelp: [
        'Starts an empty plan. You add its days afterwards.',
        'Erstellt einen leeren Plan. Die Tage fügst du danach hinzu.',
      ],
      copyHelp: [
        'The copy has all weights and progression rules, too. This client sees it at once.',
        'Die Kopie enthält auch alle Gewichte und Progressionsregeln. Dieser Klient sieht sie sofort.',
      ],
      copySuffix: ['{{name}} (copy)', '{{name}} (Kopie)'],
      loadSourceFailed: [
        'The plan to copy could not be loaded.',
        'Der zu kopierende Plan konnte nicht geladen werden.',
      ],
      sourceNotFound: [
        'The plan to copy no longer exists.',
        'Den zu kopierenden Plan gibt es nicht mehr.',
      ],
      createPlanFailed: [
        'The plan could not be created.',
        'Der Plan konnte nicht erstellt werden.',
      ],
      templateEmptyRemoved: [
        'That template has no workouts to assign yet — nothing was created. Add days to the template first.',
        'Diese Vorlage hat noch keine Trainings – es wurde nichts erstellt. Füge der Vorlage zuerst Tage hinzu.',
      ],
      copyFailedRemoved: [
        'Nothing was created: {{reason}}',
        'Es wurde nichts erstellt: {{reason}}',
      ],
      publication: {
        published: ['Published', 'Veröffentlicht'],
        hidden: ['Not published', 'Nicht veröffentlicht'],
        clientOwned: ['Client’s own', 'Vom Klienten'],
        publish: ['Publish', 'Veröffentlichen'],
        hide: ['Hide from client', 'Vor dem Klienten verbergen'],
        clientOwnedHint: [
          'The client made this plan and always sees it.',
          'Der Klient hat diesen Plan erstellt und sieht ihn immer.',
        ],
        unavailable: [
          'This plan is no longer available here.',
          'Dieser Plan ist hier nicht mehr verfügbar.',
        ],
        changed: [
          'Its publication was changed elsewhere. Check it and try again.',
          'Die Veröffentlichung wurde anderswo geändert. Prüfe sie und versuche es erneut.',
        ],
      },
    },
  },
} satisfies Words;
