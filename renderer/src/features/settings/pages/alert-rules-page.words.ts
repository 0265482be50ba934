/*
 * Holds the English and German texts of the alert rules page: its subtitle, the message for a
 * failed load, the units of the thresholds and a title and a sentence for each kind of rule. The
 * key focus_missing_entry and the unit days also occur in the page's test, as a rule_kind and as a
 * threshold.
 */
import type { Words } from '@/i18n/catalogue';

/**
 * No sentence contains the threshold itself, only "this many days" or "this share", so each needs
 * the number shown near it. The direction differs: workout_adherence speaks of less than the
 * share, weight_trend of more, and contract_expiring looks ahead where the other day counts look
 * back. Only focus_missing_entry names its range, 2 to 14; the page's test expects a typed 1 to be
 * sent as 2, so text and limit have to change together.
 */
export const words = {
  settings: {
    alertRules: {
      subtitle: [
        'When you are notified about a client. Owners and managers set this for the whole company.',
        'Wann du über einen Klienten benachrichtigt wirst. Inhaber und Manager legen das für das ganze Unternehmen fest.',
      ],
      loadFailed: [
        'The alert rules could not be loaded',
        'Die Hinweisregeln konnten nicht geladen werden',
      ],
      thresholds: { days: ['Days', 'Tage'], percent: ['Percent', 'Prozent'] },
      kinds: {
        no_workout: {
          title: ['No workout', 'Kein Training'],
          body: [
            'A client has logged no workout for this many days.',
            'Ein Klient hat so viele Tage lang kein Training erfasst.',
          ],
        },
        focus_missing_entry: {
          title: ['Focus metric not tracked', 'Fokuswert nicht erfasst'],
          body: [
            'A focus metric has had no entry for this many days (2 to 14).',
            'Ein Fokuswert hat so viele Tage lang keinen Eintrag (2 bis 14).',
          ],
        },
        contract_expiring: {
          title: ['Contract ends soon', 'Vertrag endet bald'],
          body: [
            'A contract ends within this many days.',
            'Ein Vertrag endet innerhalb so vieler Tage.',
          ],
        },
        missed_habit_checkins: {
          title: ['Habits missed', 'Gewohnheiten verpasst'],
          body: [
            'A client has ticked no habit for this many days.',
            'Ein Klient hat so viele Tage lang keine Gewohnheit abgehakt.',
          ],
        },
        workout_adherence: {
          title: ['Low workout adherence', 'Geringe Trainingstreue'],
          body: [
            'A client completes less than this share of the planned workouts.',
            'Ein Klient schafft weniger als diesen Anteil der geplanten Trainings.',
          ],
        },
        weight_trend: {
          title: ['Weight trend', 'Gewichtstrend'],
          body: [
            'A client’s weight has changed by more than this share.',
            'Das Gewicht eines Klienten hat sich um mehr als diesen Anteil verändert.',
          ],
        },
        overdue_tasks: {
          title: ['Overdue tasks', 'Überfällige Aufgaben'],
          body: [
            'A task about a client has been overdue for this many days.',
            'Eine Aufgabe zu einem Klienten ist seit so vielen Tagen überfällig.',
          ],
        },
        unanswered_survey: {
          title: ['Survey not answered', 'Fragebogen unbeantwortet'],
          body: [
            'A survey has gone unanswered for this many days.',
            'Ein Fragebogen ist seit so vielen Tagen unbeantwortet.',
          ],
        },
      },
    },
  },
} satisfies Words;
