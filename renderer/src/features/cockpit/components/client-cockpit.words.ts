/*
 * Holds the cockpit's texts as plain data, each leaf a pair with English first and German second.
 * Components reach a leaf by its dotted path, as in t('clients.cockpit.feed.title'), while the
 * status labels under enums are looked up through enumLabel with a group and a value, such as
 * 'doseStatus' and 'taken'. Double braces mark the places that the caller fills, so both halves of
 * a pair must use the same names. Some paths are put together at run time, such as the filter
 * labels from a group's key, so a search for the full path does not find every use.
 */
import type { Words } from '@/i18n/catalogue';

/**
 * The endings _zero, _one and _other are i18next's plural forms: callers ask for the bare name and
 * pass count. With daysLeft, a count of 0 gives "last day", 1 gives "1 day left" and 5 gives "5
 * days left". In doses and daysOf the count is the total, not the part done: done 1 and count 3
 * read "1 of 3 doses". The dose statuses taken and completed share one label, whereas a completed
 * habit has its own wording, hence two groups. The satisfies clause checks the shape but keeps the
 * exact keys in the type, which a plain annotation would widen.
 */
export const words = {
  enums: {
    doseStatus: {
      taken: ['Taken', 'Genommen'],
      completed: ['Taken', 'Genommen'],
      skipped: ['Skipped', 'Ausgelassen'],
      missed: ['Missed', 'Verpasst'],
      pending: ['Open', 'Offen'],
    },
    habitStatus: {
      completed: ['Completed', 'Erledigt'],
      skipped: ['Skipped', 'Ausgelassen'],
      missed: ['Missed', 'Verpasst'],
      frozen: ['Bridged by a freeze', 'Mit Joker überbrückt'],
    },
  },
  clients: {
    cockpit: {
      feed: {
        title: ['Activity feed', 'Aktivitätsverlauf'],
        failed: ['Could not load the activity', 'Die Aktivität konnte nicht geladen werden'],
        empty: ['Nothing in this period', 'Nichts in diesem Zeitraum'],
        emptyBody: [
          'What the client logs appears here. Try a longer period or another filter.',
          'Was der Klient einträgt, erscheint hier. Wähle einen längeren Zeitraum oder einen anderen Filter.',
        ],
      },
      filter: {
        all: ['All', 'Alles'],
        training: ['Training', 'Training'],
        activity: ['Activity', 'Aktivität'],
        nutrition: ['Nutrition', 'Ernährung'],
        supplements: ['Supplements', 'Supplemente'],
        tracking: ['Tracking', 'Erfassung'],
        coaching: ['Coaching', 'Betreuung'],
      },
      group: {
        week: ['Week {{week}}', 'KW {{week}}'],
        prs_one: ['{{count}} record beaten', '{{count}} Rekord gebrochen'],
        prs_other: ['{{count}} records beaten', '{{count}} Rekorde gebrochen'],
        kcal: ['{{avg}} kcal', '{{avg}} kcal'],
        kcalVsTarget: ['{{avg}} kcal of {{target}}', '{{avg}} kcal von {{target}}'],
        doses_one: ['{{done}} of {{count}} dose', '{{done}} von {{count}} Dosis'],
        doses_other: ['{{done}} of {{count}} doses', '{{done}} von {{count}} Dosen'],
        rollupSource: [
          'The average calories come from the server’s weekly summary',
          'Die mittleren Kalorien stammen aus der Wochenübersicht des Servers',
        ],
        inBand: ['Energy within ±3% of the target', 'Energie innerhalb von ±3 % des Ziels'],
      },
      noDetail: ['No further details', 'Keine weiteren Details'],
      onTime: ['On time', 'Pünktlich'],
      notOnTime: ['Not on time', 'Nicht pünktlich'],
      railError: ['Could not load the status', 'Der Status konnte nicht geladen werden'],
      adherenceTitle: ['Adherence', 'Plantreue'],
      trainingTitle: ['Training', 'Training'],
      nutritionTitle: ['Nutrition', 'Ernährung'],
      plansTitle: ['Plans', 'Pläne'],
      metricsTitle: ['Metrics', 'Messwerte'],
      openItemsTitle: ['Open items', 'Offene Punkte'],
      training: ['Training', 'Training'],
      nutrition: ['Nutrition', 'Ernährung'],
      // Its gauge counts the logged days, whatever was eaten.
      diary: ['Food diary', 'Tagebuch'],
      supplements: ['Supplements', 'Supplemente'],
      daysOf_one: ['{{done}} of {{count}} day', '{{done}} von {{count}} Tag'],
      daysOf_other: ['{{done}} of {{count}} days', '{{done}} von {{count}} Tagen'],
      dosesOf: ['{{done}} of {{count}}', '{{done}} von {{count}}'],
      nothingScheduled: ['Nothing due', 'Nichts geplant'],
      scheduledNotYetCountable: ['Counts tomorrow', 'Zählt ab morgen'],
      noActivePlans: ['No active plans', 'Keine aktiven Pläne'],
      plansOutlive: [
        'No contract is running. These plans go on in the client’s app until they are ended.',
        'Es läuft kein Vertrag. In der App des Klienten laufen diese Pläne weiter, bis sie beendet werden.',
      ],
      planKind: {
        phase: ['Phase', 'Phase'],
        workout: ['Workout plan', 'Trainingsplan'],
        nutrition: ['Nutrition plan', 'Ernährungsplan'],
        supplement: ['Supplement plan', 'Supplementplan'],
      },
      startsOn: ['from {{date}}', 'ab {{date}}'],
      daysLeft_zero: ['last day', 'letzter Tag'],
      daysLeft_one: ['{{count}} day left', 'noch {{count}} Tag'],
      daysLeft_other: ['{{count}} days left', 'noch {{count}} Tage'],
      ended: ['Ended', 'Beendet'],
      noMetrics: [
        'No measurements entered in this period',
        'Keine eingetragenen Messwerte in diesem Zeitraum',
      ],
      trend: {
        up: ['Last 7 days higher than the 7 before', 'Letzte 7 Tage höher als die 7 davor'],
        down: ['Last 7 days lower than the 7 before', 'Letzte 7 Tage niedriger als die 7 davor'],
        flat: ['Last 7 days like the 7 before', 'Letzte 7 Tage wie die 7 davor'],
      },
      pastTrend: {
        up: [
          'The period’s last 7 days higher than the 7 before',
          'Letzte 7 Tage des Zeitraums höher als die 7 davor',
        ],
        down: [
          'The period’s last 7 days lower than the 7 before',
          'Letzte 7 Tage des Zeitraums niedriger als die 7 davor',
        ],
        flat: [
          'The period’s last 7 days like the 7 before',
          'Letzte 7 Tage des Zeitraums wie die 7 davor',
        ],
      },
      unansweredSurveys_one: [
        '{{count}} unanswered check-in in 90 days',
        '{{count}} unbeantworteter Check-in in 90 Tagen',
      ],
      unansweredSurveys_other: [
        '{{count}} unanswered check-ins in 90 days',
        '{{count}} unbeantwortete Check-ins in 90 Tagen',
      ],
      overdueTasks_one: ['{{count}} overdue task', '{{count}} überfällige Aufgabe'],
      overdueTasks_other: ['{{count}} overdue tasks', '{{count}} überfällige Aufgaben'],
      overdueGoals_one: ['{{count}} overdue goal', '{{count}} überfälliges Ziel'],
      overdueGoals_other: ['{{count}} overdue goals', '{{count}} überfällige Ziele'],
      compare: {
        noBaseline: ['no comparison', 'kein Vergleich'],
        vs: ['{{current}} vs {{previous}}', '{{current}} gegenüber {{previous}}'],
        dayCounts: ['{{days}} vs {{prevDays}} days', '{{days}} gegenüber {{prevDays}} Tagen'],
        perDay: [
          '{{delta}} per day ({{days}} vs {{prevDays}} days)',
          '{{delta}} pro Tag ({{days}} gegenüber {{prevDays}} Tagen)',
        ],
        sparkline: ['{{label}} by day', '{{label}} pro Tag'],
        sessions: ['Sessions', 'Einheiten'],
        // The first time of an exercise beats nothing, though it is the client's best so far.
        prs: ['Records beaten', 'Gebrochene Rekorde'],
        noNutritionLogs: [
          'No whole day with meals in this period',
          'Kein ganzer Tag mit Mahlzeiten in diesem Zeitraum',
        ],
        noDataInPeriod: ['No data in this period', 'Keine Daten in diesem Zeitraum'],
        noTarget: ['kcal, no target', 'kcal, ohne Ziel'],
        ofTarget: ['of {{target}} kcal', 'von {{target}} kcal'],
        hitDays: ['Days on target', 'Tage im Ziel'],
        hitDaysOf: ['{{done}} of {{total}}', '{{done}} von {{total}}'],
        avgVsTarget: ['Average vs target', 'Schnitt zum Ziel'],
        targetUnresolved: [
          'The logged days have no target: no plan sets one, or they are days off',
          'Für die eingetragenen Tage gilt kein Ziel: Kein Plan gibt eines vor, oder sie sind frei',
        ],
        daysWithData: [
          'Data on {{days}} of {{total}} days',
          'Daten an {{days}} von {{total}} Tagen',
        ],
      },
    },
  },
} satisfies Words;
