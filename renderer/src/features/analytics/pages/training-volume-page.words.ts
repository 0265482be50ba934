/*
 * Supplies the wording of the training volume page in two languages. Each leaf is a pair, English
 * first and German second, and the path of keys down to it from "analytics" is what a lookup
 * names. Text in double braces is filled in by the caller, so both halves of a pair need the same
 * placeholder names.
 */
import type { Words } from '@/i18n/catalogue';

/**
 * With "satisfies" the compiler checks the shape against Words yet keeps the exact keys in the
 * type. An annotation would widen the object to Words.
 */
export const words = {
  analytics: {
    trainingVolume: {
      title: ['Training volume', 'Trainingsvolumen'],
      subtitle: [
        'The weight your clients have moved since {{day}}, in whole weeks',
        'Das Gewicht, das deine Klienten seit {{day}} bewegt haben, in ganzen Wochen',
      ],
      volume: ['Volume', 'Volumen'],
      sessions: ['Sessions', 'Einheiten'],
      activeClients: ['Clients with volume', 'Klienten mit Volumen'],
      perClient: ['Per client', 'Pro Klient'],
      weekly: ['Volume per week ({{unit}})', 'Volumen pro Woche ({{unit}})'],
      finishedWeeks: ['without the current week', 'ohne die laufende Woche'],
      byClient: ['By client', 'Nach Klient'],
      onlySharing: [
        'without clients who don’t share all their health data',
        'ohne Klienten, die nicht alle Gesundheitsdaten teilen',
      ],
      client: ['Client', 'Klient'],
      muscleBalance: ['Muscle balance: share of the volume', 'Muskelbalance: Anteil am Volumen'],
      otherMuscles: ['Not assigned', 'Nicht zugeordnet'],
      noMuscles: [
        'No volume by muscle group in this period.',
        'Kein Volumen nach Muskelgruppe in diesem Zeitraum.',
      ],
      empty: ['No weekly totals in this period', 'Keine Wochensummen in diesem Zeitraum'],
      emptyHint: [
        'Completed sessions are added up here, week by week, if the client shares all their health data.',
        'Abgeschlossene Einheiten werden hier wochenweise summiert, wenn der Klient alle Gesundheitsdaten teilt.',
      ],
    },
  },
} satisfies Words;
