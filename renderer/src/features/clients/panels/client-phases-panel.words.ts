/*
 * Holds the client phases panel's texts, each as a pair with English first and German second. Code
 * reaches a text by its dotted path, such as `clients.phases.rollover.question`, and fills the
 * double-brace placeholders from the options passed to the translation call. Keys ending in `_one`
 * and `_other` are the plural forms of one text: callers name it without the suffix and pass
 * `count`, which picks the form. So a text can inflect for one number only, which is why the
 * rollover sentences exist separately for habits and for plans.
 */
import type { Words } from '@/i18n/catalogue';

/**
 * Both languages of a pair must use the same placeholders, and both plural forms must exist, or a
 * text shows a gap in one language. The noun follows `count`, so in `weeksDone` that is the total:
 * `elapsed` 1 with `count` 6 gives “1 of 6 weeks”, and 1 with 1 gives “1 of 1 week”. `weekOf`
 * needs no plural, since “Week 1 of 6” reads the same for any total. `expiredMore` refers back
 * with “So does”, so it makes sense only after `expiredNotice`. `satisfies` checks the shape yet
 * keeps the exact keys in the inferred type.
 */
export const words = {
  clients: {
    phases: {
      newPhase: ['New phase', 'Neue Phase'],
      start: ['Start phase', 'Phase starten'],
      endOfTemplate: ['If empty: as long as the template', 'Wenn leer: so lang wie die Vorlage'],
      editPhase: ['Edit phase', 'Phase bearbeiten'],
      deletePhase: ['Delete phase', 'Phase löschen'],
      deleteMessage: [
        '“{{name}}” is deleted for good. Its plans and habits stay.',
        '„{{name}}“ wird endgültig gelöscht. Pläne und Gewohnheiten der Phase bleiben.',
      ],
      editUnavailable: [
        'This phase was deleted or can’t be loaded, so it can’t be saved.',
        'Diese Phase wurde gelöscht oder lässt sich nicht laden und kann nicht gespeichert werden.',
      ],
      phaseCreated: ['“{{name}}” created', '„{{name}}“ erstellt'],
      phaseUpdated: [
        '“{{name}}” saved. Plans keep their own start and end.',
        '„{{name}}“ gespeichert. Pläne behalten ihren eigenen Zeitraum.',
      ],
      createFailed: ['The phase could not be created.', 'Die Phase ließ sich nicht erstellen.'],
      updateFailed: ['The phase could not be saved.', 'Die Phase ließ sich nicht speichern.'],
      empty: ['No phases yet', 'Noch keine Phasen'],
      emptyHint: [
        'A phase holds the plans, habits and goals of one block together.',
        'Eine Phase hält Pläne, Gewohnheiten und Ziele eines Blocks zusammen.',
      ],
      dateRangeOngoing: ['From {{date}}, open-ended', 'Ab {{date}}, ohne Ende'],
      week: ['Week {{elapsed}}', 'Woche {{elapsed}}'],
      weekOf: ['Week {{elapsed}} of {{total}}', 'Woche {{elapsed}} von {{total}}'],
      weeksDone_one: ['{{elapsed}} of {{count}} week', '{{elapsed}} von {{count}} Woche'],
      weeksDone_other: ['{{elapsed}} of {{count}} weeks', '{{elapsed}} von {{count}} Wochen'],
      section: {
        active: ['Active', 'Aktiv'],
        upcoming: ['Upcoming', 'Geplant'],
        past: ['Past', 'Vergangen'],
      },
      rollover: {
        eyebrow: ['A phase has ended', 'Eine Phase ist zu Ende'],
        isOver: ['A colleague has already done this.', 'Jemand aus dem Team hat das schon getan.'],
        question: ['Move from “{{from}}” to “{{to}}”?', 'Von „{{from}}“ zu „{{to}}“ wechseln?'],
        body_one: [
          '{{count}} habit still belongs to the phase that ended on {{date}}.',
          '{{count}} Gewohnheit gehört noch zur Phase, die am {{date}} endete.',
        ],
        body_other: [
          '{{count}} habits still belong to the phase that ended on {{date}}.',
          '{{count}} Gewohnheiten gehören noch zur Phase, die am {{date}} endete.',
        ],
        bodyPlans_one: [
          '{{count}} plan still belongs to the phase that ended on {{date}}.',
          '{{count}} Plan gehört noch zur Phase, die am {{date}} endete.',
        ],
        bodyPlans_other: [
          '{{count}} plans still belong to the phase that ended on {{date}}.',
          '{{count}} Pläne gehören noch zur Phase, die am {{date}} endete.',
        ],
        strandedBody_one: [
          '“{{phase}}” ended on {{date}} and still holds {{count}} habit.',
          '„{{phase}}“ endete am {{date}} und enthält noch {{count}} Gewohnheit.',
        ],
        strandedBody_other: [
          '“{{phase}}” ended on {{date}} and still holds {{count}} habits.',
          '„{{phase}}“ endete am {{date}} und enthält noch {{count}} Gewohnheiten.',
        ],
        strandedPlans_one: [
          '“{{phase}}” ended on {{date}} and still holds {{count}} plan.',
          '„{{phase}}“ endete am {{date}} und enthält noch {{count}} Plan.',
        ],
        strandedPlans_other: [
          '“{{phase}}” ended on {{date}} and still holds {{count}} plans.',
          '„{{phase}}“ endete am {{date}} und enthält noch {{count}} Pläne.',
        ],
        strandedHint: [
          'Plan the next phase to carry them over.',
          'Plane die nächste Phase, um sie zu übernehmen.',
        ],
        review: ['Review', 'Prüfen'],
        dialogHint: [
          'Everything is carried over unless you switch it off.',
          'Alles wird übernommen, was du nicht ausschaltest.',
        ],
        plans: ['Plans', 'Pläne'],
        kind: {
          workout_plan: ['Workout', 'Training'],
          nutrition_plan: ['Nutrition', 'Ernährung'],
          supplement_plan: ['Supplements', 'Supplemente'],
        },
        willArchive_one: [
          '{{count}} habit will be archived.',
          '{{count}} Gewohnheit wird archiviert.',
        ],
        willArchive_other: [
          '{{count}} habits will be archived.',
          '{{count}} Gewohnheiten werden archiviert.',
        ],
        willUnbind_one: [
          '{{count}} plan will keep running without a phase.',
          '{{count}} Plan läuft ohne Phase weiter.',
        ],
        willUnbind_other: [
          '{{count}} plans will keep running without a phase.',
          '{{count}} Pläne laufen ohne Phase weiter.',
        ],
        confirm: ['Move to the next phase', 'In die nächste Phase wechseln'],
        done: ['Moved to “{{to}}”', 'Zu „{{to}}“ gewechselt'],
        expiredNotice_one: [
          '“{{phase}}” ended on {{date}} and still holds {{count}} habit.',
          '„{{phase}}“ endete am {{date}} und enthält noch {{count}} Gewohnheit.',
        ],
        expiredNotice_other: [
          '“{{phase}}” ended on {{date}} and still holds {{count}} habits.',
          '„{{phase}}“ endete am {{date}} und enthält noch {{count}} Gewohnheiten.',
        ],
        expiredMore_one: ['So does {{count}} earlier phase.', 'Ebenso {{count}} frühere Phase.'],
        expiredMore_other: ['So do {{count}} earlier phases.', 'Ebenso {{count}} frühere Phasen.'],
        goToHabits: ['Go to habits', 'Zu den Gewohnheiten'],
      },
    },
  },
} satisfies Words;
