/*
 * Holds the English and German texts of the onboarding tour, as pairs with English first. The
 * groups under steps carry the same keys as the STEPS list of the tour, which builds the paths to
 * title and description from them. Their order here has no effect, because the list decides the
 * sequence.
 */
import type { Words } from '@/i18n/catalogue';

/**
 * Some of these texts describe other parts of the explorer and have to change with them. The
 * createCustom step quotes the caption of the create button, which is defined as createPreset in
 * the explorer's texts, in both languages. The readCorrelations step promises an explanation on
 * hovering, which is the title attribute of the coefficient in correlation-row.tsx. The
 * placeholder in goToStep is called number rather than count, so no plural form is looked up; the
 * tour passes the index plus one, so the first dot reads “Go to step 1”.
 */
export const words = {
  analytics: {
    onboarding: {
      gettingStarted: ['Getting started', 'Erste Schritte'],
      skip: ['Skip', 'Überspringen'],
      dismissTour: ['Skip the tour', 'Einführung überspringen'],
      goToStep: ['Go to step {{number}}', 'Zu Schritt {{number}}'],
      gotIt: ['Got it', 'Verstanden'],
      steps: {
        choosePreset: {
          title: ['Choose a Preset', 'Vorlage wählen'],
          description: [
            'Start by selecting an analytics preset. System presets cover common analyses like training load and sleep impact. You can also create custom presets.',
            'Wähle zuerst eine Analysevorlage. Die Systemvorlagen decken häufige Analysen wie Trainingsbelastung und Schlaf ab. Du kannst auch eigene Vorlagen erstellen.',
          ],
        },
        serverComputation: {
          title: ['Server-Side Computation', 'Berechnung auf dem Server'],
          description: [
            'When you select a preset, a job is sent to the server for computation. Heavy analytics run in the background — results appear automatically when ready.',
            'Wenn du eine Vorlage wählst, geht ein Auftrag an den Server. Aufwendige Analysen laufen im Hintergrund – die Ergebnisse erscheinen von selbst, sobald sie fertig sind.',
          ],
        },
        readCorrelations: {
          title: ['Read Correlations', 'Korrelationen lesen'],
          description: [
            'Correlation coefficients range from −1 to +1. Positive values mean metrics increase together; negative values mean one increases as the other decreases. Hover over any coefficient for a plain-language explanation.',
            'Korrelationskoeffizienten reichen von −1 bis +1. Bei positiven Werten steigen beide Messwerte gemeinsam, bei negativen steigt der eine, während der andere sinkt. Zeige auf einen Koeffizienten, um eine Erklärung zu sehen.',
          ],
        },
        trackTrends: {
          title: ['Track Trends', 'Trends verfolgen'],
          description: [
            'Trend analysis shows metric changes over time with sparkline visualizations. Look for upward/downward patterns and consistency across time ranges.',
            'Die Trendanalyse zeigt den Verlauf von Messwerten als kleine Kurven. Achte auf Auf- und Abwärtsbewegungen und darauf, ob sie über verschiedene Zeiträume anhalten.',
          ],
        },
        createCustom: {
          title: ['Create Custom Presets', 'Eigene Vorlagen erstellen'],
          description: [
            'Click "Create Preset" to build your own analysis. Pick from workout, nutrition, health, supplement, cycle, and exercise-specific metrics — then set the time range and analysis type.',
            'Klicke auf „Vorlage erstellen“, um eine eigene Analyse zu bauen. Wähle Messwerte aus Training, Ernährung, Gesundheit, Supplementen, Zyklus und einzelnen Übungen – dann Zeitraum und Art der Analyse.',
          ],
        },
      },
    },
  },
} satisfies Words;
