/*
 * Supplies the English and German texts of the wearable cards and their panel, English first in
 * each pair. The entries next to `reason` are headings, labels and notes; those inside it each say
 * which measurement a score still lacks. Only `estimate` has a placeholder, filled with the app's
 * name, which German joins to the noun with a hyphen.
 */
import type { Words } from '@/i18n/catalogue';

/**
 * Limits such as eight hours, 90% or four sleeps within five days are plain text in both
 * languages. Nothing ties them to a calculation, so a changed limit means editing both halves of
 * the pair by hand. The same goes for the 92.2 points in `sleepBasis`, which tell a reader why a
 * card that says "/ 100" never gets there; German writes the number with a decimal comma.
 * `coverage` has no colon because the card adds one, and `partial` is set in bold directly before
 * `partialNote`, so the two have to read well in sequence.
 */
export const words = {
  wearable: {
    today: ['Daily strain today', 'Tagesbelastung heute'],
    workout: ['Workout', 'Training'],
    workouts: ['Strain of single workouts', 'Belastung einzelner Trainings'],
    earlierDays: ['Earlier days', 'Frühere Tage'],
    sleepScore: ['Sleep score', 'Schlafscore'],
    withheldTitle: ['Not shared', 'Nicht freigegeben'],
    withheldDescription: [
      'These strain data have not been shared.',
      'Diese Belastungsdaten wurden nicht freigegeben.',
    ],
    partial: ['Partial day', 'Teilmessung'],
    partialNote: [
      'The watch measured only part of this day, so the figure is based on less time than usual.',
      'Die Uhr hat an diesem Tag nur einen Teil der Zeit gemessen. Der Wert beruht deshalb auf weniger Zeit als sonst.',
    ],
    coverage: ['Recorded coverage', 'Messabdeckung'],
    provisional: ['Provisional value for today', 'Vorläufiger Stand des heutigen Tages'],
    estimate: ['{{product}} estimate', '{{product}}-Schätzung'],
    sleepBasis: [
      'From sleep duration, efficiency and regular sleep times. The personal prototype reaches at most about 92.2 points. Times use the client profile time zone.',
      'Aus Schlafdauer, Effizienz und regelmäßigen Schlafzeiten. Der persönliche Prototyp erreicht maximal etwa 92,2 Punkte. Zeitbezug des Klientenprofils.',
    ],
    estimatedInBed: [
      'Time in bed estimated from the recorded sleep interval.',
      'Bettzeit aus dem aufgezeichneten Schlafrahmen geschätzt.',
    ],
    extrapolated: [
      'Duration outside the tested data range.',
      'Dauer außerhalb des geprüften Datenbereichs.',
    ],
    reason: {
      dayCoverage: [
        'Less than eight hours of heart rate were measured on this day.',
        'An diesem Tag wurde weniger als acht Stunden lang Puls gemessen.',
      ],
      workoutCoverage: [
        'Pulse measurements must cover at least 90% of the interval.',
        'Mindestens 90 % des Zeitraums müssen durch Pulsmessungen abgedeckt sein.',
      ],
      sleepHistory: [
        'Four previous main sleeps within five days are needed.',
        'Es fehlen vier vorherige Hauptschlafphasen innerhalb von fünf Tagen.',
      ],
      timezoneChange: [
        'After the time-zone change, four main sleeps with the same time offset are needed.',
        'Nach dem Zeitzonenwechsel fehlen vier Hauptschlafphasen mit gleichem Zeitbezug.',
      ],
      zones: [
        'This workout has no sufficiently complete heart-rate zones.',
        'Für dieses Training fehlen ausreichend vollständige Pulszonen.',
      ],
      sleep: [
        'The sleep recording is not sufficient for this score yet.',
        'Die Schlafaufzeichnung reicht für den Score noch nicht aus.',
      ],
      noPulse: [
        'No complete daily pulse recording yet. Sync the watch and health service.',
        'Noch kein vollständiger Tagespuls verfügbar. Uhr und Gesundheitsdienst synchronisieren.',
      ],
    },
  },
} satisfies Words;
