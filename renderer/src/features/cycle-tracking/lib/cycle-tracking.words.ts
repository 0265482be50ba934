/*
 * Holds the texts of the cycle tracking feature as one nested object in which every leaf is a
 * pair, English first and German second. Components reach a text by its path, as the client panel
 * does with `cycleTracking.empty.title`, so the nesting is itself the lookup key, and moving or
 * renaming a branch breaks each `t()` call that spells it. The four phase names recur unchanged
 * under the headings, the descriptions and both advice topics. The panel compares `current.phase`
 * with one of them, `menstrual`, so a phase renamed here has to be renamed in the code that
 * handles phases as well.
 */
import type { Words } from '@/i18n/catalogue';

/**
 * `satisfies` checks the object against `Words` but keeps its own precise type, so the exact keys
 * stay known to the compiler. Position alone tells the languages of a pair apart. Placeholders
 * such as `{{day}}` and `{{total}}` must be spelled alike in both texts, since i18next fills them
 * by name. The endings `_one` and `_other` are its plural forms: a caller asks for `periodLength`
 * with a `count`, where 1 gives "1 day" and "1 Tag", while 5 gives "5 days" and "5 Tage". Zero
 * takes `_other` in both languages, so the two forms have to exist side by side.
 */
export const words = {
  cycleTracking: {
    phaseHeading: {
      menstrual: ['Menstruation', 'Menstruation'],
      follicular: ['Follicular phase', 'Follikelphase'],
      ovulation: ['Ovulation', 'Eisprung'],
      luteal: ['Luteal phase', 'Lutealphase'],
    },
    phaseDescription: {
      menstrual: [
        'The days of the period. Energy may be lower.',
        'Die Tage der Periode. Die Energie kann geringer sein.',
      ],
      follicular: [
        'Between period and ovulation. Energy often rises.',
        'Zwischen Periode und Eisprung. Die Energie steigt oft.',
      ],
      ovulation: [
        'Calculated from the cycle length, not measured.',
        'Aus der Zykluslänge berechnet, nicht gemessen.',
      ],
      luteal: [
        'Between ovulation and the next period. Appetite and temperature may rise.',
        'Zwischen Eisprung und nächster Periode. Appetit und Temperatur können steigen.',
      ],
    },
    overview: {
      phaseUnknown: ['Phase unknown', 'Phase unbekannt'],
      phaseUnknownBody: [
        'The cycle length is unknown or has passed without a new period being recorded.',
        'Die Zykluslänge ist unbekannt oder verstrichen, ohne dass eine neue Periode eingetragen wurde.',
      ],
    },
    estimated: ['Estimated', 'Geschätzt'],
    dayOfCycle: ['Day {{day}} of {{total}}', 'Tag {{day}} von {{total}}'],
    daySinceStart: [
      'Day {{day}} since the last period began',
      'Tag {{day}} seit Beginn der letzten Periode',
    ],
    advice: {
      training: {
        title: ['Training', 'Training'],
        always: [
          'How the client feels counts for more than the phase.',
          'Das Befinden zählt mehr als die Phase.',
        ],
        menstrual: [
          'Offer lighter options if there is pain or fatigue.',
          'Biete bei Schmerzen oder Müdigkeit leichtere Varianten an.',
        ],
        follicular: [
          'Often a good time to raise the load.',
          'Oft ein guter Zeitpunkt, die Belastung zu steigern.',
        ],
        ovulation: [
          'Train as planned and warm up thoroughly.',
          'Bleib beim Plan und achte auf gründliches Aufwärmen.',
        ],
        luteal: [
          'Allow more recovery if sessions feel harder.',
          'Plane mehr Erholung ein, wenn Einheiten schwerer fallen.',
        ],
      },
      nutrition: {
        title: ['Nutrition', 'Ernährung'],
        always: [
          'Compare body weight with the same phase of the last cycle.',
          'Vergleiche das Gewicht mit derselben Phase des letzten Zyklus.',
        ],
        menstrual: [
          'Keep an eye on iron-rich food and fluids.',
          'Achte auf eisenreiche Lebensmittel und genug Flüssigkeit.',
        ],
        follicular: [
          'Fuel hard sessions with enough carbohydrates.',
          'Plane genug Kohlenhydrate für harte Einheiten ein.',
        ],
        ovulation: [
          'Keep protein and meals regular.',
          'Achte auf regelmäßige Mahlzeiten mit Protein.',
        ],
        luteal: [
          'More appetite and water retention are common.',
          'Mehr Appetit und Wassereinlagerungen sind häufig.',
        ],
      },
    },
    periodHistory: ['Periods', 'Perioden'],
    showAll: ['Show all periods', 'Alle Perioden zeigen'],
    ongoing: ['ongoing', 'laufend'],
    noEnd: ['no end entered', 'kein Ende eingetragen'],
    predicted: ['Predicted', 'Vorhergesagt'],
    periodLength_one: ['{{count}} day', '{{count}} Tag'],
    periodLength_other: ['{{count}} days', '{{count}} Tage'],
    cycleLength_one: ['cycle of {{count}} day', 'Zyklus von {{count}} Tag'],
    cycleLength_other: ['cycle of {{count}} days', 'Zyklus von {{count}} Tagen'],
    recentLogs: ['Daily logs', 'Tageseinträge'],
    empty: {
      title: ['No cycle data', 'Keine Zyklusdaten'],
      description: [
        'It appears when the client records it in the app and shares it.',
        'Die Daten erscheinen, wenn sie in der App eingetragen und freigegeben werden.',
      ],
      noPeriod: [
        'No period has been recorded yet, so today has no phase.',
        'Es ist noch keine Periode eingetragen, daher hat der heutige Tag keine Phase.',
      ],
    },
  },
} satisfies Words;
