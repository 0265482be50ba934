/*
 * Holds the wording of the training cards as data, each leaf being a pair with English first and
 * German second. The nesting of the object is the path a text is looked up by. Cards ask for short
 * keys such as e1rm.title through useTranslate, which adds a shared prefix, while the muscle
 * volume card asks for its title by the full path analytics.trainingVolume.setsByMuscleGroup. The
 * declaration at the end adds the shape of this object to the catalogue's types, so moving or
 * renaming a key also affects the components that spell it out.
 */
import type { Words } from '@/i18n/catalogue';

/**
 * Callers name a plural text without its suffix and pass count; i18next then picks _one or _other,
 * so both halves must exist. For e1rm.seriesLabel, 1 gives "Estimated maximum on 1 day" and 3
 * gives "Estimated maximum on 3 days". Names in double braces must match the options passed by the
 * card, in both languages: skips.detail with completed 9 and scheduled 12 reads "9 of 12 planned".
 * The keys inside e1rm.reason and pr.q are codes that arrive in the payload and go through
 * codeName, so they follow the payload's spelling. The satisfies check keeps the exact keys in the
 * type.
 */
export const words = {
  analytics: {
    trainingVolume: { setsByMuscleGroup: ['Sets per muscle group', 'Sätze je Muskelgruppe'] },
  },
  clients: {
    insightsPack: {
      needsSessions_one: [
        'Trends need {{count}} more session with logged sets in this period.',
        'Für Trends fehlt in diesem Zeitraum noch {{count}} Einheit mit eingetragenen Sätzen.',
      ],
      needsSessions_other: [
        'Trends need {{count}} more sessions with logged sets in this period.',
        'Für Trends fehlen in diesem Zeitraum noch {{count}} Einheiten mit eingetragenen Sätzen.',
      ],
      prescription: {
        title: ['Prescription and execution', 'Vorgabe und Ausführung'],
        bands: [
          'band: ±{{weight}}% of the weight, ±{{reps}} rep',
          'Band: ±{{weight}} % des Gewichts, ±{{reps}} Wdh.',
        ],
        weightGauge: ['Weight in band', 'Gewicht im Band'],
        repsGauge: ['Reps in band', 'Wiederholungen im Band'],
        basis_one: ['of {{count}} set', 'von {{count}} Satz'],
        basis_other: ['of {{count}} sets', 'von {{count}} Sätzen'],
        noBasis: ['No prescribed sets', 'Keine Sätze mit Vorgabe'],
        weightDrift: ['Weight drift', 'Abweichung Gewicht'],
        repsDrift: ['Rep drift', 'Abweichung Wiederholungen'],
        direction: ['Direction', 'Richtung'],
        dir: {
          over: ['above the plan', 'über der Vorgabe'],
          under: ['below the plan', 'unter der Vorgabe'],
          on_plan: ['as planned', 'wie vorgegeben'],
        },
        rowWeight: ['Weight', 'Gewicht'],
        rowReps: ['Repetitions', 'Wiederholungen'],
      },
      rest: {
        title: ['Rest between sets', 'Satzpausen'],
        withinSession: ['Within a session', 'Innerhalb einer Einheit'],
        acrossWindow: ['Across the period', 'Über den Zeitraum'],
        secPerSet: ['{{value}} s per set', '{{value}} s je Satz'],
        secPerDay: ['{{value}} s per day', '{{value}} s je Tag'],
        sessionsFitted_one: ['from {{count}} session', 'aus {{count}} Einheit'],
        sessionsFitted_other: ['from {{count}} sessions', 'aus {{count}} Einheiten'],
        daysFitted_one: ['from {{count}} day', 'aus {{count}} Tag'],
        daysFitted_other: ['from {{count}} days', 'aus {{count}} Tagen'],
        avg: ['Mean', 'Mittel'],
        median: ['Median', 'Median'],
        prescribed: ['Plan', 'Vorgabe'],
        empty: [
          'No rests were recorded in this period.',
          'In diesem Zeitraum wurden keine Pausen erfasst.',
        ],
      },
      rpe: {
        title: ['RPE gap', 'RPE-Lücke'],
        prescribed: ['Plan', 'Vorgabe'],
        reported: ['Reported', 'Gemeldet'],
        gap: ['Gap', 'Lücke'],
        perDay: ['Per day', 'Pro Tag'],
        daysFitted_one: ['from {{count}} day', 'aus {{count}} Tag'],
        daysFitted_other: ['from {{count}} days', 'aus {{count}} Tagen'],
        empty: [
          'No set in this period has both a prescribed and a reported effort.',
          'Kein Satz in diesem Zeitraum hat eine vorgegebene und eine gemeldete Anstrengung.',
        ],
      },
      e1rm: {
        title: ['Estimated maxima ({{unit}})', 'Geschätzte Maxima ({{unit}})'],
        series: ['Trend', 'Verlauf'],
        seriesLabel_one: [
          'Estimated maximum on {{count}} day',
          'Geschätztes Maximum an {{count}} Tag',
        ],
        seriesLabel_other: [
          'Estimated maximum on {{count}} days',
          'Geschätztes Maximum an {{count}} Tagen',
        ],
        first: ['First', 'Erstes'],
        last: ['Last', 'Letztes'],
        best: ['Top', 'Max.'],
        perWeek: ['Per week', 'Pro Woche'],
        plateau: ['Plateau', 'Plateau'],
        plateauFired: ['{{weeks}} weeks', '{{weeks}} Wochen'],
        reason: {
          too_short: ['too few weeks', 'zu wenige Wochen'],
          still_changing: ['still changing', 'noch in Bewegung'],
        },
        empty: ['No weighted sets in this period.', 'Keine Sätze mit Gewicht in diesem Zeitraum.'],
      },
      density: {
        title: ['Session density', 'Trainingsdichte'],
        activeMinutes: ['Active minutes per session', 'Aktive Minuten je Einheit'],
        durationDrift: ['Change in minutes per week', 'Änderung in Minuten je Woche'],
        basis: { duration: ['from the recorded duration', 'aus der erfassten Dauer'] },
      },
      skips: {
        title: ['Skip patterns', 'Ausgelassene Einheiten'],
        overall: ['Completed', 'Absolviert'],
        detail: [
          '{{completed}} of {{scheduled}} planned',
          '{{completed}} von {{scheduled}} geplanten',
        ],
        noPlan: ['Nothing was planned', 'Nichts war geplant'],
        byWeekday: ['By weekday', 'Nach Wochentag'],
        byPlanDay: ['By day of the plan', 'Nach Plantag'],
        scheduled: ['Planned', 'Geplant'],
        completed: ['Done', 'Erledigt'],
        missed: ['Missed', 'Verpasst'],
        excused: ['Excused', 'Entschuldigt'],
        missRate: ['Miss rate', 'Ausfall'],
      },
      volume: { empty: ['No sets in this period.', 'Keine Sätze in diesem Zeitraum.'] },
      pr: {
        title: ['Records', 'Rekorde'],
        weight: ['{{unit}}', '{{unit}}'],
        reps: ['Reps', 'Wdh.'],
        e1rm: ['e1RM ({{unit}})', 'e1RM ({{unit}})'],
        quality: ['Type', 'Art'],
        q: {
          grinder: ['at the limit', 'am Limit'],
          clean: ['with reserve', 'mit Reserve'],
        },
        empty: ['No records in this period.', 'Keine Rekorde in diesem Zeitraum.'],
      },
    },
  },
} satisfies Words;

/**
 * Because this file has a top-level import and export, it is a module, and this block extends the
 * existing catalogue module instead of declaring a new one. It exists for the type checker alone
 * and leaves nothing at run time, so it does not load or register the texts.
 */
declare module '@/i18n/catalogue' {
  interface WordFiles {
    /**
     * The property name must be unique among the files that extend this interface, since merged
     * declarations may not give one property two different types. Using typeof means a text added
     * above reaches the type without a second edit.
     */
    insightsTrainingDomain: typeof words;
  }
}
