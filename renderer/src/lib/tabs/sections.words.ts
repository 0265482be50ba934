/*
 * Holds the words for navigation labels and section titles, each as an English and German pair in
 * that order. The nesting follows the dots of a title key: `nav.clients` is `clients` within
 * `nav`.
 */
import type { Words } from '@/i18n/catalogue';

/**
 * `satisfies` checks the shape but keeps the exact keys in the type, which a plain annotation
 * would lose.
 */
export const words = {
  nav: {
    clients: ['Clients', 'Klienten'],
    workouts: ['Workouts', 'Training'],
    nutrition: ['Nutrition', 'Ernährung'],
    supplements: ['Supplements', 'Supplemente'],
    phases: ['Phases', 'Phasen'],
    habits: ['Habits', 'Gewohnheiten'],
    surveys: ['Surveys', 'Fragebögen'],
    knowledgeBase: ['Courses', 'Kurse'],
    tasks: ['Tasks', 'Aufgaben'],
    chat: ['Messages', 'Nachrichten'],
    analytics: ['Analytics', 'Analysen'],
    team: ['Team', 'Team'],
    settings: ['Settings', 'Optionen'],
    administration: ['Company', 'Firma'],
    notifications: ['Notices', 'Meldungen'],
    help: ['Help', 'Hilfe'],
    profile: ['Profile', 'Profil'],
  },
  programStudio: { title: ['Programmes', 'Programme'] },
  tasks: { sidebar: { templatesTabTitle: ['Task templates', 'Aufgabenvorlagen'] } },
  contracts: { templates: { title: ['Contract templates', 'Vertragsvorlagen'] } },
} satisfies Words;
