/*
 * Supplies the English and German wording for two training reports: the progression of exercises
 * across clients and the list of personal records. It is plain nested data whose paths serve as
 * translation keys, each entry holding the English text first and the German second. The periods
 * of 30 and 90 days are written into the texts, so they have to be changed here, in both
 * languages, whenever the figures beside them cover another period.
 */
import type { Words } from '@/i18n/catalogue';

/**
 * A key can take its plural from one count only. exerciseMeta and trackedBy therefore choose their
 * form by the number of clients and receive the sessions as a finished phrase: a count of 2 with
 * "5 sessions" gives "2 clients · 5 sessions". sessionsCount has the wording for such a phrase.
 * showMore uses {{n}} and not {{count}}, as its text has no plural forms. In trackedBy both German
 * forms read "Klienten", since the dative is the same in singular and plural; exerciseMeta does
 * need "Klient" for one.
 */
export const words = {
  analytics: {
    exerciseProgression: {
      title: ['Exercise progression', 'Übungsfortschritt'],
      subtitle: ['Your clients’ sessions and exercises', 'Einheiten und Übungen deiner Klienten'],
      clientsLabel: ['Clients', 'Klienten'],
      showMore: ['{{n}} more', '{{n}} weitere'],
      showLess: ['Show less', 'Weniger anzeigen'],
      summary: {
        totalSessions: ['Sessions in 90 days', 'Einheiten in 90 Tagen'],
        sessions30d: ['Sessions in 30 days', 'Einheiten in 30 Tagen'],
        avgAdherence: ['Started sessions completed, 90 days', 'Zu Ende trainiert, 90 Tage'],
        prs30d: ['Best lifts, 30 days', 'Bestwerte, 30 Tage'],
      },
      prLeaderboard: ['Best lifts by client, 30 days', 'Bestwerte je Klient, 30 Tage'],
      noClients: [
        'Each client’s sessions will appear here.',
        'Hier stehen die Einheiten jedes Klienten.',
      ],
      noPrs: ['No best lifts in 30 days.', 'Keine Bestwerte in 30 Tagen.'],
      workoutSessions30d: ['Workout sessions in 30 days', 'Einheiten in 30 Tagen'],
      sessionsCount_one: ['{{count}} session', '{{count}} Einheit'],
      sessionsCount_other: ['{{count}} sessions', '{{count}} Einheiten'],
      exercises: ['Exercises, 90 days', 'Übungen, 90 Tage'],
      noExercises: [
        'No exercise performed in 90 days.',
        'In 90 Tagen wurde keine Übung ausgeführt.',
      ],
      clickExercise: ['Choose one for its best figures', 'Wähle eine für ihre Bestwerte'],
      exerciseMeta_one: ['{{count}} client · {{sessions}}', '{{count}} Klient · {{sessions}}'],
      exerciseMeta_other: ['{{count}} clients · {{sessions}}', '{{count}} Klienten · {{sessions}}'],
      trackedBy_one: [
        'Performed by {{count}} client · {{sessions}}',
        'Von {{count}} Klienten ausgeführt · {{sessions}}',
      ],
      trackedBy_other: [
        'Performed by {{count}} clients · {{sessions}}',
        'Von {{count}} Klienten ausgeführt · {{sessions}}',
      ],
      detail: {
        est1RM: ['Estimated 1RM', 'Geschätztes 1RM'],
        bestSet: ['Best set', 'Bester Satz'],
      },
      perClientTip: [
        'A client’s own progression is in their workspace.',
        'Den Verlauf eines Klienten findest du in seinem Arbeitsbereich.',
      ],
    },
    prTracker: {
      title: ['Personal records', 'Persönliche Rekorde'],
      subtitle: [
        'The heaviest weight per client and exercise',
        'Das höchste Gewicht je Klient und Übung',
      ],
      records: ['Records', 'Rekorde'],
      clients: ['Clients with records', 'Klienten mit Rekorden'],
      machineRecords: ['Machine records', 'Rekorde an Geräten'],
      topExercise: ['Top exercise', 'Häufigste Übung'],
      recent: ['Recent records', 'Neueste Rekorde'],
      byExercise: ['Records by exercise', 'Rekorde nach Übung'],
      byClient: ['Records by client', 'Rekorde nach Klient'],
      noRecords: ['No records yet.', 'Noch keine Rekorde.'],
      noMachineRecords: ['No record was set on a machine yet.', 'Noch kein Rekord an einem Gerät.'],
    },
  },
} satisfies Words;
