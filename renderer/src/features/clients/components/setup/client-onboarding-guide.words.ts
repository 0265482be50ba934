/*
 * Holds the setup guide's texts as pairs, English first and German second, nested under the key
 * paths that the components pass to `t`.
 */
import type { Words } from '@/i18n/catalogue';

/**
 * Several keys are put together at run time, so searching for the full path won't find their use:
 * `steps` is read by step id, `state` by the result of `setupStepState`, and `firstApp`, `watch`
 * and `connectionUnknown` from a list in the guide. A new step id or state needs its entry here,
 * or the row has no text for it. `$t(...)` in `coachDecisionHint` is i18next nesting: it inserts
 * the text of another key, so renaming `clients.preparation.whoInvites` means changing both
 * languages here. `satisfies` checks the shape but keeps the exact keys in the type.
 */
export const words = {
  clients: {
    onboarding: {
      title: ['Setup guide', 'Einrichtung'],
      completed: ['Finished', 'Abgeschlossen'],
      steps: {
        access: ['Access', 'Zugang'],
        profile: ['Profile', 'Profil'],
        workoutPlan: ['Workout plan', 'Trainingsplan'],
        nutritionPlan: ['Nutrition plan', 'Ernährungsplan'],
        supplementPlan: ['Supplement plan', 'Supplementplan'],
        habits: ['Habits', 'Gewohnheiten'],
        surveys: ['Surveys', 'Fragebögen'],
        goals: ['Goals', 'Ziele'],
        knowledgeBase: ['Courses', 'Kurse'],
        firstWeek: ['First week', 'Erste Woche'],
        clientStart: ['Client start', 'Start des Klienten'],
      },
      state: {
        open: ['To do', 'Offen'],
        done: ['Set up', 'Eingerichtet'],
        reviewed: ['Reviewed', 'Geprüft'],
        omitted: ['Left out', 'Ausgelassen'],
        failed: ['Could not be checked', 'Konnte nicht geprüft werden'],
      },
      open: ['Open', 'Öffnen'],
      markReviewed: ['Mark as reviewed', 'Als geprüft markieren'],
      reviewAgain: ['Review again', 'Erneut prüfen'],
      omit: ['Leave out', 'Auslassen'],
      include: ['Include', 'Aufnehmen'],
      firstDay: ['New plans start on', 'Neue Pläne beginnen am'],
      firstDayInvalid: ['Choose a day', 'Wähle einen Tag'],
      phaseHint: [
        'A phase ties plans, habits and goals into one block.',
        'Eine Phase fasst Pläne, Gewohnheiten und Ziele zu einem Block zusammen.',
      ],
      optionalPhase: ['Plan a phase', 'Phase planen'],
      connectData: ['Connecting the client’s data', 'Daten des Klienten verbinden'],
      firstApp: [
        'The client first signs in to the app and chooses which health data to share.',
        'Der Klient meldet sich zuerst in der App an und wählt, welche Gesundheitsdaten er teilt.',
      ],
      watch: [
        'A watch delivers its data through the health app on the client’s phone.',
        'Eine Uhr liefert ihre Daten über die Gesundheits-App auf dem Telefon des Klienten.',
      ],
      connectionUnknown: [
        'You can’t see from here whether a device is connected, only whether data arrives.',
        'Ob ein Gerät verbunden ist, siehst du hier nicht, nur ob Daten ankommen.',
      ],
      coachDecisionHint: [
        'Finishing is your own note. It publishes nothing and invites nobody. $t(clients.preparation.whoInvites)',
        'Das Abschließen ist deine eigene Notiz. Es veröffentlicht nichts und lädt niemanden ein. $t(clients.preparation.whoInvites)',
      ],
      finish: ['Finish setup', 'Einrichtung abschließen'],
      reopen: ['Reopen setup', 'Einrichtung wieder öffnen'],
    },
  },
} satisfies Words;
