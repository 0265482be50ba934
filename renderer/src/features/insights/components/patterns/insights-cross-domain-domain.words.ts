/*
 * Holds the texts of the cross-domain cards under `clients.insightsPack.cross`, each as a pair
 * with English first and German second. Some keys are put together at run time: the reply table
 * asks for `cross.${side}Side`, and the codes in the payload are looked up below `cross.metric`
 * and `cross.basis`. Those keys must therefore stay equal to the side names and codes, whatever
 * their wording.
 */
import type { Words } from '@/i18n/catalogue';

/**
 * Names in double braces are filled by the caller and must be the same in both languages:
 * `nightsSplit` with short 3 and normal 11 reads "nights: 3 short, 11 others". `arm` is a column
 * heading that the row names complete, as in "After" and "Short nights", which is why the German
 * names are in the dative after "Nach".
 */
export const words = {
  clients: {
    insightsPack: {
      cross: {
        sleepTitle: ['Sleep and training', 'Schlaf und Training'],
        noSleep: [
          'No sleep was recorded in this period.',
          'In diesem Zeitraum wurde kein Schlaf erfasst.',
        ],
        metric: {
          sleep_asleep_min: ['by time asleep', 'nach Schlafzeit'],
          sleep_hours: ['by reported sleep', 'nach gemeldeter Schlafdauer'],
        },
        medianSleep: ['Median sleep', 'Schlaf im Median'],
        shortThreshold: ['Short night: under', 'Kurze Nacht: unter'],
        nightsSplit: [
          'nights: {{short}} short, {{normal}} others',
          'Nächte: {{short}} kurze, {{normal}} übrige',
        ],
        thinArms: [
          'Too few days yet for a comparison.',
          'Noch zu wenige Tage für einen Vergleich.',
        ],
        arm: ['After', 'Nach'],
        nights: ['Nights', 'Nächte'],
        paired: ['With training', 'Mit Training'],
        rpeGap: ['RPE gap', 'RPE-Lücke'],
        shortArm: ['Short nights', 'Kurzen Nächten'],
        normalArm: ['Other nights', 'Übrigen Nächten'],
        armDelta: ['Difference', 'Unterschied'],
        responseTitle: ['Reply times', 'Antwortzeiten'],
        responseHint: ['in the chat, in both directions', 'im Chat, in beide Richtungen'],
        side: ['Reply by', 'Antwort von'],
        median: ['Median', 'Median'],
        mean: ['Mean', 'Mittel'],
        perDay: ['Min per day', 'Min. je Tag'],
        staffSide: ['Trainer', 'Trainer'],
        clientSide: ['Client', 'Klient'],
        dayTitle: ['Weekday profile', 'Profil der Wochentage'],
        bestDay: ['Closest to the plan', 'Am nächsten am Plan'],
        worstDay: ['Furthest from the plan', 'Am weitesten vom Plan'],
        basis: {
          training: ['by training', 'nach Training'],
          nutrition: ['by nutrition', 'nach Ernährung'],
          supplements: ['by supplements', 'nach Supplementen'],
          insufficient_data: ['not enough data', 'zu wenige Daten'],
        },
        sessions: ['Sessions', 'Einheiten'],
        nutritionHit: ['Hits / days', 'Treffer / Tage'],
        doses: ['Doses', 'Dosen'],
        sleep: ['Sleep', 'Schlaf'],
        noDays: ['No days in this period.', 'Keine Tage in diesem Zeitraum.'],
      },
    },
  },
} satisfies Words;
