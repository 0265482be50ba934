import type { Words } from '@/i18n/catalogue';

export const words = {
  tasks: {
    sidebar: { reports: ['Reports', 'Berichte'] },
    reports: {
      totalTasks: ['Tasks', 'Aufgaben'],
      completedTasks: ['Completed', 'Erledigt'],
      overdueTasks: ['Overdue', 'Überfällig'],
      completionRate: ['Rate in %', 'Quote in %'],
      avgCompletionDays: ['Days to complete', 'Tage bis erledigt'],
      created: ['Created', 'Erstellt'],
      remaining: ['Remaining', 'Verbleibend'],
      ideal: ['Ideal', 'Ideal'],
      teamMember: ['Team member', 'Teammitglied'],
    },
  },
} satisfies Words;

declare module '@/i18n/catalogue' {
  interface WordFiles {
    taskReportsPage: typeof words;
  }
}
