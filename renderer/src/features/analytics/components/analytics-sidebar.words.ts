/*
 * Holds the sidebar's English and German texts, English first in each pair. The sidebar builds
 * most of its paths at run time from section titles and link ids, so the keys here must match what
 * `sectionsFor` returns. The link `analytics-churn`, for example, reads
 * `analytics.sidebar.links.analytics-churn.label` and gets "Churn risk" or "Abwanderungsrisiko".
 * The offline guard and the scope picker put their texts under the same `analytics` root, each in
 * a branch of its own.
 */
import type { Words } from '@/i18n/catalogue';

/**
 * A new link needs both a `label` and a `description`: the label is the visible text, while the
 * description goes to the surrounding `LibraryDescription` and to assistive technology through
 * `aria-description`. The keys under `sections` are capitalised because they are the section
 * titles themselves, not separate ids. Hyphens in a link id are harmless in a path, but a dot
 * would be read by i18next as a further level. Words that are the same in both languages, such as
 * "Portfolio", still need both entries of the pair.
 */
export const words = {
  analytics: {
    sidebar: {
      footer: [
        'For one client, open Analytics in their workspace.',
        'Die Analysen eines Klienten findest du in seinem Arbeitsbereich.',
      ],
      sections: {
        Dashboard: ['Dashboard', 'Dashboard'],
        Portfolio: ['Portfolio', 'Portfolio'],
        Business: ['Business', 'Geschäft'],
        Goals: ['Goals', 'Ziele'],
        Training: ['Training', 'Training'],
        Engagement: ['Engagement', 'Engagement'],
      },
      links: {
        dashboard: {
          label: ['My dashboard', 'Mein Dashboard'],
          description: ['The key figures for your role', 'Die wichtigsten Zahlen für deine Rolle'],
        },
        'analytics-portfolio': {
          label: ['Portfolio overview', 'Portfolio-Übersicht'],
          description: ['All clients side by side', 'Alle Klienten nebeneinander'],
        },
        'analytics-churn': {
          label: ['Churn risk', 'Abwanderungsrisiko'],
          description: ['Clients who might leave', 'Klienten, die abspringen könnten'],
        },
        'analytics-revenue': {
          label: ['Revenue', 'Umsatz'],
          description: ['Income from contracts', 'Einnahmen aus Verträgen'],
        },
        'analytics-cohort': {
          label: ['Cohorts', 'Kohorten'],
          description: ['Retention by starting month', 'Klientenbindung nach Startmonat'],
        },
        'analytics-funnel': {
          label: ['Funnel', 'Funnel'],
          description: ['How far new clients get', 'Wie weit neue Klienten kommen'],
        },
        'analytics-staff': {
          label: ['Staff performance', 'Teamleistung'],
          description: ['Trainers and managers compared', 'Trainer und Manager im Vergleich'],
        },
        'analytics-team-activity': {
          label: ['Team activity', 'Teamaktivität'],
          description: ['Where the team spends its time', 'Womit das Team seine Zeit verbringt'],
        },
        'goals-rollup-manager': {
          label: ['Goals by manager', 'Ziele nach Manager'],
          description: ['Goal completion of each team', 'Zielerreichung jedes Teams'],
        },
        'goals-rollup-trainer': {
          label: ['Goals by trainer', 'Ziele nach Trainer'],
          description: ['Goal completion of each trainer', 'Zielerreichung jedes Trainers'],
        },
        'goals-timeline': {
          label: ['Goal timeline', 'Zielverlauf'],
          description: [
            'Goals in the order of their completion',
            'Ziele in der Reihenfolge ihres Abschlusses',
          ],
        },
        'analytics-exercise': {
          label: ['Exercise progression', 'Übungsfortschritt'],
          description: ['How single exercises develop', 'Wie sich einzelne Übungen entwickeln'],
        },
        'analytics-prs': {
          label: ['Personal records', 'Persönliche Rekorde'],
          description: [
            'The heaviest lifts of your clients',
            'Die schwersten Sätze deiner Klienten',
          ],
        },
        'analytics-volume': {
          label: ['Training volume', 'Trainingsvolumen'],
          description: [
            'Volume by week, client and muscle group',
            'Volumen nach Woche, Klient und Muskelgruppe',
          ],
        },
        'analytics-engagement': {
          label: ['Engagement', 'Engagement'],
          description: ['Scores of the last 30 days', 'Werte der letzten 30 Tage'],
        },
        'analytics-communication': {
          label: ['Communication', 'Kommunikation'],
          description: [
            'Messages between staff and clients',
            'Nachrichten zwischen Team und Klienten',
          ],
        },
        'analytics-surveys': {
          label: ['Survey insights', 'Fragebogen-Auswertung'],
          description: [
            'What clients report in their check-ins',
            'Was Klienten in ihren Check-ins angeben',
          ],
        },
      },
    },
  },
} satisfies Words;
