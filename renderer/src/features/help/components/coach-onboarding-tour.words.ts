/*
 * Holds the texts of the guided tour, each as a pair with English first and German second. The
 * launcher reads them under the key prefix coachTour, while the tour panel builds the keys of
 * title and text from the name of the current step. Doubled braces are filled in by the caller,
 * and $t(...) inserts another translation, so a quoted menu label follows that label when it is
 * reworded.
 */
import type { Words } from '@/i18n/catalogue';

/**
 * The keys under steps must equal the names in TOUR_STEPS: the step called tasks reads
 * coachTour.steps.tasks.title. Adding or removing a step also affects the launcher's description,
 * which spells out seven stops, whereas position gets its total from LAST_STEP + 1 and shows Step
 * 3 of 7 at index 2. A key inside $t(...) has to exist in the catalogue, or the test of the quoted
 * labels fails. satisfies checks the shape against Words but keeps the exact keys in the inferred
 * type.
 */
export const words = {
  coachTour: {
    launcher: {
      title: ['Guided tour', 'Geführte Tour'],
      description: [
        'Seven stops in your working day, in about three minutes. You can pause at any step.',
        'Sieben Stationen deines Arbeitstags in etwa drei Minuten. Du kannst jederzeit pausieren.',
      ],
    },
    start: ['Start the tour', 'Tour starten'],
    resume: ['Resume the tour', 'Tour fortsetzen'],
    restart: ['Start over', 'Neu beginnen'],
    pause: ['Pause', 'Pausieren'],
    finish: ['Finish', 'Abschließen'],
    position: ['Step {{step}} of {{total}}', 'Schritt {{step}} von {{total}}'],
    client: ['Show with this client', 'Mit diesem Klienten zeigen'],
    noClient: [
      'You will see this step once you have a client.',
      'Diesen Schritt siehst du, sobald du einen Klienten hast.',
    ],
    steps: {
      today: {
        title: ['Start your day', 'Starte in den Tag'],
        text: [
          '“$t(desktopNav.compact.overview)” shows who needs your attention and what is due.',
          '„$t(desktopNav.compact.overview)“ zeigt, wer deine Aufmerksamkeit braucht und was fällig ist.',
        ],
      },
      clients: {
        title: ['Find your clients', 'Finde deine Klienten'],
        text: [
          'Every client has a workspace with plans, history and profile. Choose one for the next steps; the tour changes nothing.',
          'Jeder Klient hat einen Arbeitsbereich mit Plänen, Verlauf und Profil. Wähle einen für die nächsten Schritte; die Tour ändert nichts.',
        ],
      },
      planning: {
        title: ['Plan the training', 'Plane das Training'],
        text: [
          'Under “$t(clients.workspace.sections.planning)” you assign and adjust plans for training, nutrition and habits.',
          'Unter „$t(clients.workspace.sections.planning)“ weist du Pläne für Training, Ernährung und Gewohnheiten zu und passt sie an.',
        ],
      },
      calendar: {
        title: ['Compare plan and reality', 'Vergleiche Plan und Wirklichkeit'],
        text: [
          'The calendar shows what was planned beside what was done. Open a day for its details.',
          'Der Kalender zeigt das Geplante neben dem Erledigten. Öffne einen Tag für die Einzelheiten.',
        ],
      },
      feedback: {
        title: ['Give feedback', 'Gib Rückmeldung'],
        text: [
          'Write to your client straight from the workspace. All conversations are under “$t(desktopNav.compact.chat)”.',
          'Schreib deinem Klienten direkt aus dem Arbeitsbereich. Alle Unterhaltungen stehen unter „$t(desktopNav.compact.chat)“.',
        ],
      },
      tasks: {
        title: ['Keep track', 'Behalte den Überblick'],
        text: [
          '“$t(nav.tasks)” holds what you, your team and your clients have to do.',
          '„$t(nav.tasks)“ sammelt, was du, dein Team und deine Klienten zu tun habt.',
        ],
      },
      more: {
        title: ['There is more', 'Es gibt noch mehr'],
        text: [
          'Templates are under “$t(desktopNav.compact.library)”, figures under “$t(desktopNav.compact.analytics)”. Answers and this tour are always here.',
          'Vorlagen findest du unter „$t(desktopNav.compact.library)“, Zahlen unter „$t(desktopNav.compact.analytics)“. Antworten und diese Tour gibt es immer hier.',
        ],
      },
    },
  },
} satisfies Words;
