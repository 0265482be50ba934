/*
 * Holds the texts of the reports page, English first and German second, under the same tasks
 * prefix that the board's words use. The page finds them by path, so a key must change together
 * with its callers.
 */
import type { Words } from '@/i18n/catalogue';

/**
 * The share takes its number from the call: with percent set to 40 it reads "40% of the tasks",
 * and in German a space stands before the sign. The sidebar entry also serves as the page title.
 * The word for an inactive generator is "Paused", not "Inactive".
 */
export const words = {
  tasks: {
    sidebar: { reports: ['Reports', 'Berichte'] },
    reports: {
      totalTasks: ['Tasks', 'Aufgaben'],
      counted: ['Created or completed in this period', 'In diesem Zeitraum erstellt oder erledigt'],
      completed: ['Completed', 'Erledigt'],
      overdue: ['Overdue', 'Überfällig'],
      assigned: ['Assigned', 'Zugewiesen'],
      rate: ['Rate', 'Quote'],
      share: ['{{percent}}% of the tasks', '{{percent}} % der Aufgaben'],
      byStatus: ['By status', 'Nach Status'],
      byPriority: ['By priority', 'Nach Priorität'],
      trend: ['Trend', 'Verlauf'],
      burndown: ['Burndown', 'Burndown'],
      team: ['Team', 'Team'],
      generator: ['Generator', 'Generator'],
      status: ['Status', 'Status'],
      generated: ['Generated', 'Erzeugt'],
      active: ['Active', 'Aktiv'],
      inactive: ['Paused', 'Pausiert'],
      noData: ['No tasks in this period', 'Keine Aufgaben in diesem Zeitraum'],
      noStaffData: ['Nobody has tasks in this period.', 'Niemand hat Aufgaben in diesem Zeitraum.'],
      noGenerators: ['There are no generators yet.', 'Es gibt noch keine Generatoren.'],
      avgCompletionDays: ['Days to complete', 'Tage bis erledigt'],
      created: ['Created', 'Erstellt'],
      remaining: ['Remaining', 'Verbleibend'],
      ideal: ['Ideal', 'Ideal'],
      teamMember: ['Team member', 'Teammitglied'],
    },
  },
} satisfies Words;
