/*
 * Holds the wording for the set table, the mini-sets, the video note and flexible cardio, with
 * each text as a pair of English and German. Components reach a text by its path, as in
 * `workouts.restPause.configure`, and pass values for the names in double braces. With the targets
 * "5 + 4 + 3" and 20 seconds, the summary becomes "5 + 4 + 3 reps · 20 s between".
 */
import type { Words } from '@/i18n/catalogue';

/**
 * Some paths are put together at run time, so a search for the full key does not find their use.
 * `set` and `interval` must keep the same keys, because the row semantics choose between them, and
 * the mini-set form looks up its error by name under `restPause`. A placeholder has to be spelled
 * alike in both languages. The limits in the messages, such as 600 seconds or 1000 reps, are plain
 * text and do not follow a change of the constants. `satisfies` checks the shape without widening
 * the type of the keys.
 */
export const words = {
  workouts: {
    setEditor: {
      set: {
        head: ['Set', 'Satz'],
        numbered: ['Set {{number}}', 'Satz {{number}}'],
        add: ['Add set', 'Satz hinzufügen'],
        remove: ['Remove set {{number}}', 'Satz {{number}} entfernen'],
      },
      interval: {
        head: ['Interval', 'Intervall'],
        numbered: ['Interval {{number}}', 'Intervall {{number}}'],
        add: ['Add interval', 'Intervall hinzufügen'],
        remove: ['Remove interval {{number}}', 'Intervall {{number}} entfernen'],
      },
      trainerNotes: ['Note for row {{number}}', 'Notiz zu Zeile {{number}}'],
      bounds: ['From {{min}} to {{max}}', 'Von {{min}} bis {{max}}'],
      refused: [
        '“{{text}}” was not saved. The cell keeps its earlier value.',
        '„{{text}}“ wurde nicht gespeichert. Die Zelle behält ihren bisherigen Wert.',
      ],
      uncommitted: [
        'Prescription field has an uncommitted typing draft',
        'In einem Feld der Vorgabe steht noch eine unfertige Eingabe',
      ],
      numberHint: ['A number, such as 12 or 82,5', 'Eine Zahl, etwa 12 oder 82,5'],
      repsHint: ['A number or a range, such as 8–12', 'Eine Zahl oder ein Bereich, etwa 8–12'],
      paceHint: ['Minutes and seconds, such as 5:30', 'Minuten und Sekunden, etwa 5:30'],
      tempoHint: [
        'Seconds for lowering, pause, lifting and pause',
        'Sekunden für Absenken, Pause, Heben und Pause',
      ],
      markAsWarmupLap: ['Mark as warm-up or cool-down', 'Als Auf- oder Abwärmen markieren'],
    },
    session: {
      videoRequested: [
        'A video of this set is requested',
        'Zu diesem Satz ist ein Video gewünscht',
      ],
    },
    restPause: {
      title: ['Mini-sets of set {{number}}', 'Minisätze von Satz {{number}}'],
      configure: ['Set up mini-sets', 'Minisätze festlegen'],
      notApplied: ['Mini-sets not applied yet', 'Minisätze noch nicht übernommen'],
      summary: [
        '{{targets}} reps · {{seconds}} s between',
        '{{targets}} Wdh. · {{seconds}} s dazwischen',
      ],
      total: [
        'The mini-sets add up to these reps. Change them there.',
        'So viele Wiederholungen ergeben die Minisätze. Ändere sie dort.',
      ],
      miniSets: ['Mini-sets', 'Minisätze'],
      target: ['Reps of mini-set {{number}}', 'Wiederholungen in Minisatz {{number}}'],
      more: ['Add a mini-set', 'Minisatz hinzufügen'],
      fewer: ['Remove the last mini-set', 'Letzten Minisatz entfernen'],
      rest: ['Seconds between', 'Sekunden dazwischen'],
      invalidRest: [
        'Enter a rest of 1 to 600 whole seconds.',
        'Gib eine Pause von 1 bis 600 ganzen Sekunden ein.',
      ],
      invalidTarget: [
        'A mini-set takes 1 to 1000 reps, or stays empty.',
        'Ein Minisatz hat 1 bis 1000 Wiederholungen oder bleibt leer.',
      ],
      totalLimit: [
        'Together the mini-sets may have at most 1000 reps.',
        'Zusammen dürfen die Minisätze höchstens 1000 Wiederholungen haben.',
      ],
      sourceChanged: [
        'The sets have changed in the meantime. Check them and apply again.',
        'Die Sätze wurden inzwischen geändert. Prüfe sie und übernimm erneut.',
      ],
    },
  },
  flexibleCardio: {
    title: ['Flexible cardio', 'Flexibles Cardio'],
    hint: [
      'The client chooses one of the allowed activities.',
      'Der Klient wählt eine der erlaubten Aktivitäten.',
    ],
    allowed: ['Allowed activities', 'Erlaubte Aktivitäten'],
    weekly: ['Weekly goal', 'Wochenziel'],
    noGoal: ['No goal', 'Kein Ziel'],
  },
} satisfies Words;
