/*
 * Supplies the English and German texts from which `insight-text.ts` makes its titles and
 * descriptions. Each entry is a pair, English first. The nesting mirrors the paths that the
 * formatters put together at run time: a correlation's key selects its group, and its variant
 * selects `desc_positive` or `desc_negative`. The endings `_one` and `_other` are different:
 * i18next picks them from `count`. Because the paths are assembled from data, renaming a group or
 * an ending here has to go together with the keys and variants in the results.
 */
import type { Words } from '@/i18n/catalogue';

/**
 * A placeholder is filled only if the formatter passes a value of exactly that name, so both
 * languages must use the same names. For `generic` with the variant `positive`, r 0.62, 30 points
 * and a lag of 2, the description reads "Both move in the same direction: r=0.62 over 30 data
 * points. The effect shows up 2 days later." Goals and milestones have only a title, because their
 * description comes from the achievement itself. The streak types sit under `clientPage`, where
 * `formatAchievement` looks them up. `satisfies` checks the shape while keeping the exact keys in
 * the type.
 */
export const words = {
  analytics: {
    insights: {
      lagNote_one: [
        'The effect shows up one day later.',
        'Die Wirkung zeigt sich einen Tag später.',
      ],
      lagNote_other: [
        'The effect shows up {{count}} days later.',
        'Die Wirkung zeigt sich {{count}} Tage später.',
      ],
      correlation: {
        generic: {
          title: ['{{metricA}} ↔ {{metricB}}', '{{metricA}} ↔ {{metricB}}'],
          desc_positive: [
            'Both move in the same direction: r={{r}} over {{points}} data points.',
            'Beide bewegen sich in dieselbe Richtung: r={{r}} bei {{points}} Datenpunkten.',
          ],
          desc_negative: [
            'They move in opposite directions: r={{r}} over {{points}} data points.',
            'Beide bewegen sich in entgegengesetzte Richtungen: r={{r}} bei {{points}} Datenpunkten.',
          ],
        },
        surveyVolume: {
          title: [
            '{{metric}} correlates with workout volume',
            '{{metric}} korreliert mit dem Trainingsvolumen',
          ],
          desc_positive: [
            'Higher values for {{metric}} go together with {{pct}}% more workout volume.',
            'Höhere Werte bei {{metric}} gehen mit {{pct}} % mehr Trainingsvolumen einher.',
          ],
          desc_negative: [
            'Higher values for {{metric}} go together with {{pct}}% less workout volume.',
            'Höhere Werte bei {{metric}} gehen mit {{pct}} % weniger Trainingsvolumen einher.',
          ],
        },
        sleepRpe: {
          title: ['Sleep affects training effort', 'Schlaf wirkt auf die Trainingsanstrengung'],
          desc_positive: [
            'More sleep goes together with a higher perceived effort (r={{r}}).',
            'Mehr Schlaf geht mit höherer wahrgenommener Anstrengung einher (r={{r}}).',
          ],
          desc_negative: [
            'More sleep goes together with a lower perceived effort (r={{r}}).',
            'Mehr Schlaf geht mit geringerer wahrgenommener Anstrengung einher (r={{r}}).',
          ],
        },
        restingHrLoad: {
          title: [
            'Resting heart rate follows training activity',
            'Der Ruhepuls folgt der Trainingsaktivität',
          ],
          desc_positive: [
            'Resting heart rate rises with more training activity (r={{r}}).',
            'Der Ruhepuls steigt bei mehr Trainingsaktivität (r={{r}}).',
          ],
          desc_negative: [
            'Resting heart rate drops with more training activity (r={{r}}).',
            'Der Ruhepuls sinkt bei mehr Trainingsaktivität (r={{r}}).',
          ],
        },
        hrvVolume: {
          title: [
            'Heart rate variability follows training volume',
            'Die Herzratenvariabilität folgt dem Trainingsvolumen',
          ],
          desc_positive: [
            'Heart rate variability rises with a higher training volume (r={{r}}).',
            'Die Herzratenvariabilität steigt bei höherem Trainingsvolumen (r={{r}}).',
          ],
          desc_negative: [
            'Heart rate variability drops with a higher training volume (r={{r}}).',
            'Die Herzratenvariabilität sinkt bei höherem Trainingsvolumen (r={{r}}).',
          ],
        },
        stepsCalories: {
          title: [
            'Steps and calorie intake are related',
            'Schritte und Kalorienzufuhr hängen zusammen',
          ],
          desc_positive: [
            'More daily steps go together with a higher calorie intake (r={{r}}).',
            'Mehr Schritte pro Tag gehen mit höherer Kalorienzufuhr einher (r={{r}}).',
          ],
          desc_negative: [
            'More daily steps go together with a lower calorie intake (r={{r}}).',
            'Mehr Schritte pro Tag gehen mit niedrigerer Kalorienzufuhr einher (r={{r}}).',
          ],
        },
      },
      achievement: {
        personalRecord: {
          title: ['Best lift', 'Bestwert'],
          desc: ['{{exercise}}: {{weight}} × {{reps}}', '{{exercise}}: {{weight}} × {{reps}}'],
        },
        goalCompleted: {
          title: ['Goal completed', 'Ziel erreicht'],
        },
        milestoneReached: {
          title: ['Milestone reached', 'Meilenstein erreicht'],
        },
        streak: {
          title: ['Streak', 'Serie'],
          desc: ['{{type}}: {{days}} days in a row', '{{type}}: {{days}} Tage in Folge'],
        },
        metricImproved: {
          title: ['Closer to the goal', 'Näher am Ziel'],
          desc_positive: [
            '{{metric}} rose by {{percent}}%',
            '{{metric}} um {{percent}} % gestiegen',
          ],
          desc_negative: [
            '{{metric}} fell by {{percent}}%',
            '{{metric}} um {{percent}} % gesunken',
          ],
        },
      },
    },
    clientPage: {
      streakType: {
        workout: ['Workout streak', 'Serie Training'],
        'progress-tracking': ['Tracking streak', 'Serie Messungen'],
        'plan-adherence': ['Meal or dose streak', 'Serie Mahlzeiten/Einnahmen'],
      },
    },
  },
} satisfies Words;
