/*
 * Supplies the English and German wording for the view of a performed session: record badges,
 * summary, recording, set table, timeline and heart rate. It is plain nested data, with the
 * English text first in each pair and the German second. Several components build their keys from
 * values at run time, for example prKind from the kind of record, clientNote and trainerNote from
 * the author of a note, and distance and elevation from the name of a figure. Such keys don't turn
 * up in a search for the full path, so check for template strings before renaming or removing one.
 */
import type { Words } from '@/i18n/catalogue';

/**
 * Plural endings follow count: recording.note with 1 speaks of "the recording", with 3 of "the 3
 * recordings". The keys under flag and flagShort must match, as they name the same set types; the
 * short letters follow each language's own word, so a warm-up is W in English and A in German.
 * Rest and changeover times run from one completed set to the next, which is why restCaveat and
 * transitionCaveat say that a set's own duration is included. Keys with a hyphen, such as
 * 'no-sets', have to stay quoted. Both texts of a pair must keep the same placeholders.
 */
export const words = {
  clients: {
    cockpit: {
      prKind: {
        e1rm: ['1RM record', '1RM-Rekord'],
        weight: ['Weight record', 'Gewichtsrekord'],
        reps: ['Rep record', 'Wiederholungsrekord'],
      },
    },
    sessionDetail: {
      noDetail: [
        'Nothing was logged in this session',
        'In dieser Einheit wurde nichts eingetragen',
      ],
      sessionWindow: ['Start and end', 'Beginn und Ende'],
      rating: ['The client’s rating', 'Bewertung des Klienten'],
      clientNote: ['Client’s note', 'Notiz des Klienten'],
      trainerNote: ['Trainer’s note', 'Notiz des Trainers'],
      recording: {
        title: ['Recording', 'Aufzeichnung'],
        distance: ['distance', 'Strecke'],
        elevation: ['climb', 'Anstieg'],
        note_one: [
          'From the recording matched to this session',
          'Aus der Aufzeichnung zu dieser Einheit',
        ],
        note_other: [
          'Sum of the {{count}} recordings matched to this session',
          'Summe der {{count}} Aufzeichnungen zu dieser Einheit',
        ],
      },
      unnamedExercise: ['Unnamed exercise', 'Unbenannte Übung'],
      supersetBadge: ['Superset {{label}}', 'Supersatz {{label}}'],
      skipped: ['Skipped', 'Ausgelassen'],
      averageRpe: ['Average RPE', 'Mittlere RPE'],
      exerciseSpan: ['Duration of the exercise', 'Dauer der Übung'],
      noSets: ['No sets logged', 'Keine Sätze eingetragen'],
      col: {
        set: ['Set', 'Satz'],
        prescribed: ['Prescribed', 'Vorgabe'],
        actual: ['Actual', 'Ist'],
        delta: ['Delta', 'Delta'],
        rpe: ['RPE', 'RPE'],
        tempo: ['Tempo', 'Tempo'],
        rest: ['Set to set', 'Satz zu Satz'],
        time: ['Time', 'Zeit'],
      },
      flag: {
        warmup: ['Warm-up set', 'Aufwärmsatz'],
        dropset: ['Drop set', 'Dropsatz'],
        rest_pause: ['Rest-pause set', 'Rest-Pause-Satz'],
        failure: ['To failure', 'Bis zum Versagen'],
      },
      flagShort: {
        warmup: ['W', 'A'],
        dropset: ['D', 'D'],
        rest_pause: ['R', 'R'],
        failure: ['F', 'V'],
      },
      load: {
        plate: ['plates', 'Platten'],
        level: ['level', 'Stufe'],
        knownHint: ['The load that was moved', 'Die bewegte Last'],
        lowerBoundHint: ['At least this load was moved', 'Mindestens diese Last wurde bewegt'],
      },
      asPrescribed: ['As prescribed', 'Wie vorgegeben'],
      restDerivedTitle: [
        'Time since the previous set was completed',
        'Zeit seit dem Abschluss des vorigen Satzes',
      ],
      restPlannedTitle: [
        'Time since the previous set was completed; planned rest {{planned}}',
        'Zeit seit dem Abschluss des vorigen Satzes; geplante Pause {{planned}}',
      ],
      video: ['Video', 'Video'],
      timeline: {
        title: ['Timeline', 'Zeitverlauf'],
        legend: {
          set: ['Set', 'Satz'],
          rest: ['Rest', 'Pause'],
          transition: ['Changeover', 'Wechsel'],
        },
        legendTitle: {
          set: ['When a set was completed', 'Wann ein Satz abgeschlossen wurde'],
          rest: ['Between two sets of one exercise', 'Zwischen zwei Sätzen einer Übung'],
          transition: ['Between two exercises', 'Zwischen zwei Übungen'],
        },
        leadIn: ['{{duration}} before the first set', '{{duration}} vor dem ersten Satz'],
        trailOut: ['{{duration}} after the last', '{{duration}} nach dem letzten'],
        headTailNote: [
          'Between the session’s start or end and the nearest completed set',
          'Zwischen Beginn oder Ende der Einheit und dem nächsten abgeschlossenen Satz',
        ],
        unplaced_one: ['{{count}} set without a time', '{{count}} Satz ohne Uhrzeit'],
        unplaced_other: ['{{count}} sets without a time', '{{count}} Sätze ohne Uhrzeit'],
        hiddenLanes_one: [
          '{{count}} more exercise not shown',
          '{{count}} weitere Übung nicht gezeigt',
        ],
        hiddenLanes_other: [
          '{{count}} more exercises not shown',
          '{{count}} weitere Übungen nicht gezeigt',
        ],
        expand: ['Show in full', 'Ganz zeigen'],
        expandTitle: ['Show the whole timeline', 'Den ganzen Zeitverlauf zeigen'],
        collapse: ['Show less', 'Weniger anzeigen'],
        collapseTitle: [
          'Fit the timeline to the available space',
          'Den Zeitverlauf an den Platz anpassen',
        ],
        unavailable: {
          noRoom: ['No room for the timeline', 'Kein Platz für den Zeitverlauf'],
          'no-sets': [
            'No timeline: no sets were logged',
            'Kein Zeitverlauf: keine Sätze eingetragen',
          ],
          'no-timestamps': [
            'No timeline: the sets have no times',
            'Kein Zeitverlauf: die Sätze haben keine Uhrzeit',
          ],
          'no-span': [
            'No timeline: all sets have the same time',
            'Kein Zeitverlauf: alle Sätze haben dieselbe Uhrzeit',
          ],
        },
        setInspect: ['Set {{number}}', 'Satz {{number}}'],
        restInspect: [
          'Rest before set {{number}}: {{duration}}',
          'Pause vor Satz {{number}}: {{duration}}',
        ],
        transitionInspect: ['{{from}} → {{to}}: {{duration}}', '{{from}} → {{to}}: {{duration}}'],
        prescribedShort: ['Plan', 'Plan'],
        restCaveat: ['includes the set itself', 'enthält den Satz selbst'],
        transitionCaveat: [
          'includes the next exercise’s first set',
          'enthält den ersten Satz der nächsten Übung',
        ],
        inspectHint: [
          'Point at a set, rest or changeover for its figures',
          'Zeige auf einen Satz, eine Pause oder einen Wechsel für die Zahlen',
        ],
        hr: {
          label: ['Heart rate', 'Herzfrequenz'],
          atSet: ['{{bpm}} bpm', '{{bpm}} bpm'],
          peak: ['Peak {{bpm}} bpm', 'Spitze {{bpm}} bpm'],
          range: ['{{min}}–{{max}} bpm', '{{min}}–{{max}} bpm'],
          average: ['Ø {{bpm}} bpm', 'Ø {{bpm}} bpm'],
          reduced: ['reduced view', 'vereinfachte Ansicht'],
          truncated: ['cut short', 'gekürzt'],
          smoothed: ['smoothed', 'geglättet'],
          breaks_one: ['{{count}} gap', '{{count}} Lücke'],
          breaks_other: ['{{count}} gaps', '{{count}} Lücken'],
          coverage: ['covers {{percent}}% of the session', 'deckt {{percent}} % der Einheit ab'],
          notDrawn: ['curve not drawn', 'Kurve nicht gezeichnet'],
          failed: [
            'The heart rate could not be loaded',
            'Die Herzfrequenz konnte nicht geladen werden',
          ],
          attribution: {
            exact: ['recorded with this session', 'mit dieser Einheit aufgezeichnet'],
            windowed: ['matched by time', 'nach Uhrzeit zugeordnet'],
            mixed: [
              '{{exact}} of {{total}} readings recorded with this session',
              '{{exact}} von {{total}} Werten mit dieser Einheit aufgezeichnet',
            ],
          },
          state: {
            withheld: [
              'The client doesn’t share their heart rate',
              'Der Klient teilt seine Herzfrequenz nicht',
            ],
            noWindow: [
              'No time span to match a heart rate to',
              'Keine Zeitspanne, der sich eine Herzfrequenz zuordnen ließe',
            ],
            none: ['No heart rate was recorded', 'Keine Herzfrequenz aufgezeichnet'],
            unknown: [
              'It isn’t known whether a heart rate was recorded',
              'Ob eine Herzfrequenz aufgezeichnet wurde, ist nicht bekannt',
            ],
          },
        },
      },
    },
  },
} satisfies Words;
