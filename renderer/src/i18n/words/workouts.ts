/*
 * Labels for the progress of a workout, English before German. One list serves sessions, exercises
 * and sets, so a new wording for `failed` or `skipped` shows at all three levels.
 */
import type { Words } from '../catalogue';

export const workouts = {
  session: {
    /** Of sessions, and of the exercises and sets in them. */
    status: {
      planned: ['Planned', 'Geplant'],
      pending: ['Pending', 'Offen'],
      not_started: ['Not started', 'Nicht begonnen'],
      in_progress: ['In progress', 'Läuft'],
      completed: ['Completed', 'Erledigt'],
      not_done: ['Not done', 'Nicht gemacht'],
      skipped: ['Skipped', 'Ausgelassen'],
      failed: ['Failed', 'Nicht geschafft'],
      abandoned: ['Abandoned', 'Abgebrochen'],
      cancelled: ['Cancelled', 'Abgesagt'],
    },
  },
} satisfies Words;
