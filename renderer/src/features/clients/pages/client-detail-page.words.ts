/*
 * Holds the English and German wording for the client page and its workspace, each text as a pair
 * with English first. Code reaches a text by its path, as in `clients.gone`, so renaming a key or
 * moving it to another level breaks the lookups that use it. Names in double braces are filled in
 * at run time and must be spelled alike in both languages.
 */
import type { Words } from '@/i18n/catalogue';

/**
 * `satisfies` checks the shape and still keeps the exact keys in the type. The `strong` tags in
 * the banner are part of the text, so both languages need them in matching pairs. `notAssigned`
 * exists twice on purpose: directly under `clients` it speaks of the client, under `workspace` of
 * a single section.
 */
export const words = {
  clients: {
    gone: [
      'This client was removed, or is no longer assigned to you',
      'Dieser Klient wurde entfernt oder ist dir nicht mehr zugewiesen',
    ],
    // True of a client whom the trainer has lost and of one who never was theirs.
    notAssigned: ['This client is not assigned to you', 'Dieser Klient ist dir nicht zugewiesen'],
    notAssignedBody: [
      'You see their plans and records while you coach them or stand in for their trainer.',
      'Pläne und Aufzeichnungen siehst du, solange du ihn betreust oder seinen Trainer vertrittst.',
    ],
    lostDraft: [
      '{{whose}}: You could no longer change this client’s records, so this was not saved:',
      '{{whose}}: Du konntest die Daten dieses Klienten nicht mehr ändern, deshalb wurde das nicht gespeichert:',
    ],
    contract: { titleFallback: ['Untitled contract', 'Vertrag ohne Titel'] },
    detail: {
      disabledFeatureBanner: [
        'This feature is <strong>switched off</strong> for the client: their app doesn’t show what you set up here.',
        'Diese Funktion ist für den Klienten <strong>ausgeschaltet</strong>: Seine App zeigt nicht, was du hier einrichtest.',
      ],
    },
    workspace: {
      sectionsLabel: ['Sections', 'Bereiche'],
      sections: {
        overview: ['Overview', 'Übersicht'],
        planning: ['Planning', 'Planung'],
        history: ['History', 'Verlauf'],
        profile: ['Profile', 'Profil'],
      },
      phasesAndPrograms: ['Phases and programmes', 'Phasen und Programme'],
      expandWorkspace: ['Expand workspace', 'Arbeitsbereich vergrößern'],
      showClientList: ['Show client list', 'Klientenliste zeigen'],
      emptySection: ['Nothing to show here', 'Hier gibt es nichts zu sehen'],
      closed: [
        'This contract is {{status}}. Owners and managers can still open and end the client’s plans.',
        'Dieser Vertrag ist {{status}}. Inhaber und Manager können die Pläne des Klienten noch öffnen und beenden.',
      ],
      notAssigned: [
        'This section is for the trainers assigned to this client.',
        'Dieser Bereich ist für die Trainer, die diesem Klienten zugewiesen sind.',
      ],
    },
  },
} satisfies Words;
