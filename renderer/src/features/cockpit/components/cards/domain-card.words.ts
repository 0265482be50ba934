/*
 * Supplies the texts of the cockpit's domain cards in English and German, with one branch per card
 * under `clients.domains` and a single session label under `workouts`. Beside titles and column
 * heads there are three kinds of sentence: what a rate is measured against, how much data is still
 * missing before it is reliable, and what to show when a period is empty. Texts with `_one` and
 * `_other` are requested without the suffix, and `count` picks the form.
 */
import type { Words } from '@/i18n/catalogue';

/**
 * In the `needs…` texts `count` is the number still missing, not the number required: with 2
 * missing, it reads “Reliable means need 2 more logged days”. German changes the verb too
 * (“fehlt”, “fehlen”), so whole sentences are stored per form. In `trainingDaysOf` the noun
 * follows the total: `done` 1 with `count` 5 gives “1 of 5 days”. The goals card builds paths from
 * field names, so `startValue`, `currentValue` and `targetValue` under `goals.col` must match its
 * row fields. The `…ColTitle` texts spell out what the short column heads leave open.
 */
export const words = {
  workouts: {
    session: {
      workoutSession: ['Workout session', 'Trainingseinheit'],
    },
  },
  clients: {
    domains: {
      open: ['Open', 'Öffnen'],
      inactive: ['Inactive', 'Inaktiv'],
      periodCol: ['Period', 'Zeitraum'],
      nutrition: {
        title: ['Nutrition', 'Ernährung'],
        perLoggedDay: ['per logged day', 'pro eingetragenem Tag'],
        remaining: ['left', 'übrig'],
        over: ['over', 'darüber'],
        daysLogged: ['Days logged', 'Tage eingetragen'],
        observed: [
          'Observed intake per logged day, {{done}} of {{total}} days',
          'Beobachtete Zufuhr pro eingetragenem Tag, {{done}} von {{total}} Tagen',
        ],
        band: ['Within ±3% of the target', 'Innerhalb von ±3 % des Ziels'],
        needsDays_one: [
          'Reliable means need {{count}} more logged day',
          'Für verlässliche Mittelwerte fehlt noch {{count}} eingetragener Tag',
        ],
        needsDays_other: [
          'Reliable means need {{count}} more logged days',
          'Für verlässliche Mittelwerte fehlen noch {{count}} eingetragene Tage',
        ],
        col: {
          meal: ['Meal', 'Mahlzeit'],
          entryCount: ['Entries', 'Einträge'],
          loggedDays: ['Days', 'Tage'],
          avgCaloriesPerLoggedDay: ['Ø kcal', 'Ø kcal'],
          sharePct: ['Share', 'Anteil'],
        },
      },
      workout: {
        title: ['Workouts', 'Training'],
        completedSessionsCount_one: [
          '{{count}} completed session',
          '{{count}} abgeschlossene Einheit',
        ],
        completedSessionsCount_other: [
          '{{count}} completed sessions',
          '{{count}} abgeschlossene Einheiten',
        ],
        // Without the running day, which isn't over.
        plannedTrainingDaysCount_one: [
          '{{count}} training day was due',
          '{{count}} Trainingstag war fällig',
        ],
        plannedTrainingDaysCount_other: [
          '{{count}} training days were due',
          '{{count}} Trainingstage waren fällig',
        ],
        trainingDaysOf_one: ['{{done}} of {{count}} day', '{{done}} von {{count}} Tag'],
        trainingDaysOf_other: ['{{done}} of {{count}} days', '{{done}} von {{count}} Tagen'],
        unplannedCount: [
          'Sessions on unplanned days count as well.',
          'Auch Einheiten an ungeplanten Tagen zählen mit.',
        ],
        noPlannedDays: ['No planned days', 'Nichts geplant'],
        volume: ['Volume', 'Volumen'],
        plannedCol: ['Days due', 'Fällige Tage'],
        skippedSessions: ['Skipped', 'Ausgelassen'],
        abandonedSessions: ['Abandoned or cancelled', 'Abgebrochen oder abgesagt'],
        inProgressSessions: ['In progress', 'Laufend'],
        notStartedSessions: ['Not started', 'Nicht begonnen'],
        noCompleted: [
          'No completed sessions in this period',
          'Keine abgeschlossenen Einheiten in diesem Zeitraum',
        ],
        recentCompleted: ['Recently completed', 'Zuletzt abgeschlossen'],
        durationMinutes: ['{{value}} min', '{{value}} Min.'],
        openSession: ['Open session', 'Einheit öffnen'],
      },
      supplements: {
        title: ['Supplements', 'Supplemente'],
        needsDoses_one: [
          'A reliable rate needs {{count}} more scheduled dose',
          'Für eine verlässliche Quote fehlt noch {{count}} geplante Einnahme',
        ],
        needsDoses_other: [
          'A reliable rate needs {{count}} more scheduled doses',
          'Für eine verlässliche Quote fehlen noch {{count}} geplante Einnahmen',
        ],
        denominatorNote: [
          'Doses taken against the doses that the plan schedules',
          'Einnahmen gegenüber denen, die der Plan vorsieht',
        ],
        noPeriods: ['No days in this period', 'Keine Tage in diesem Zeitraum'],
        takenCol: ['Taken', 'Genommen'],
        scheduledCol: ['Scheduled', 'Geplant'],
        rateCol: ['Rate', 'Quote'],
      },
      habits: {
        title: ['Habits', 'Gewohnheiten'],
        needsDoses_one: [
          'A reliable rate needs {{count}} more due check-off',
          'Für eine verlässliche Quote fehlt noch {{count}} fälliger Termin',
        ],
        needsDoses_other: [
          'A reliable rate needs {{count}} more due check-offs',
          'Für eine verlässliche Quote fehlen noch {{count}} fällige Termine',
        ],
        dosesOf: ['{{done}} of {{total}} done', '{{done}} von {{total}} erledigt'],
        denominatorNote: [
          'Measured against what each habit’s schedule makes due',
          'Gemessen an dem, was laut Zeitplan fällig war',
        ],
        noHabits: ['No habits in this period', 'Keine Gewohnheiten in diesem Zeitraum'],
        habitCol: ['Habit', 'Gewohnheit'],
        paused: ['Paused', 'Pausiert'],
        kindCol: ['Type', 'Art'],
        dosesCol: ['Done', 'Erledigt'],
        dosesColTitle: ['Done of those due', 'Erledigt von den fälligen'],
        rateCol: ['Rate', 'Quote'],
        streakCol: ['Streak', 'Serie'],
      },
      surveys: {
        title: ['Check-ins', 'Check-ins'],
        needsScheduled_one: [
          'A reliable rate needs {{count}} more scheduled check-in',
          'Für eine verlässliche Quote fehlt noch {{count}} geplanter Check-in',
        ],
        needsScheduled_other: [
          'A reliable rate needs {{count}} more scheduled check-ins',
          'Für eine verlässliche Quote fehlen noch {{count}} geplante Check-ins',
        ],
        rateLabel: ['Answered', 'Beantwortet'],
        completedOf: ['{{done}} of {{total}}', '{{done}} von {{total}}'],
        denominatorNote: [
          'Answers against the check-ins that were scheduled',
          'Antworten gegenüber den geplanten Check-ins',
        ],
        undatedNote_one: [
          '{{count}} answer has no scheduled day and isn’t counted',
          '{{count}} Antwort hat keinen geplanten Tag und zählt nicht mit',
        ],
        undatedNote_other: [
          '{{count}} answers have no scheduled day and aren’t counted',
          '{{count}} Antworten haben keinen geplanten Tag und zählen nicht mit',
        ],
        noneScheduled: [
          'No check-ins scheduled in this period',
          'Keine Check-ins in diesem Zeitraum geplant',
        ],
        surveyCol: ['Survey', 'Fragebogen'],
        completedCol: ['Done', 'Erledigt'],
        completedColTitle: ['Answered of those scheduled', 'Beantwortet von den geplanten'],
        pendingCol: ['Open', 'Offen'],
        skippedCol: ['Skipped', 'Ausgel.'],
        rateCol: ['Rate', 'Quote'],
        lastCol: ['Last', 'Zuletzt'],
      },
      goals: {
        title: ['Goals', 'Ziele'],
        counts: [
          '{{active}} active · {{completed}} completed · {{due}} due in this period · {{overdue}} overdue',
          '{{active}} aktiv · {{completed}} erreicht · {{due}} im Zeitraum fällig · {{overdue}} überfällig',
        ],
        noGoals: ['No goals yet', 'Noch keine Ziele'],
        overshoot: ['Target surpassed', 'Ziel übertroffen'],
        locked: ['The client doesn’t share this data', 'Der Klient teilt diese Daten nicht'],
        noRange: ['No range to measure', 'Keine messbare Spanne'],
        col: {
          goal: ['Goal', 'Ziel'],
          startValue: ['Start', 'Start'],
          currentValue: ['Now', 'Jetzt'],
          targetValue: ['Target', 'Soll'],
          deadline: ['Due', 'Fällig'],
        },
      },
      metrics: {
        title: ['Body metrics', 'Körperwerte'],
        meanCol: ['Mean', 'Mittel'],
        changeCol: ['Change', 'Änderung'],
        samplesCol: ['Days', 'Tage'],
        samplesColTitle: [
          'Days with data of the days in the period',
          'Tage mit Daten von den Tagen im Zeitraum',
        ],
      },
    },
  },
} satisfies Words;
